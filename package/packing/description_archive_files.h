// Archives of setting descriptions as plain files of this machine, for the packer and for programs
// that make descriptions of their own.
#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

// Names and contents, in the order of the archive.
using ArchiveEntries = std::vector<std::pair<std::string, std::string>>;

// Both throw when they fail. The same entries give the same bytes.
void writeArchive(const std::filesystem::path& path, const ArchiveEntries& entries);
ArchiveEntries readArchive(const std::filesystem::path& path);

// Certifies a description.
std::string makeCheckFile(const std::string& description);

// The path by which the driver knows a file of this machine.
std::u16string driverPath(const std::filesystem::path& path);

// Has a built module write the archive again with the finished models.
void addModels(const std::filesystem::path& module, const std::filesystem::path& source,
               const std::filesystem::path& target);

// Throws "can't <what>".
void require(bool success, const std::string& what);
