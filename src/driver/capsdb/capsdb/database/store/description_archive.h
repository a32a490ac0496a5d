// Archives of setting descriptions together with their models, built beforehand.
#pragma once

#include <string>

// Writes a new archive from the extension archive when one is named, else from the driver's.
bool DescriptionArchiveUpdate(const std::u16string& driverArchivePath,
                              const std::u16string& extensionArchivePath,
                              const std::u16string& outputPath);

// Builds the extension archive of a driver from the raw one, or removes it when there is no raw
// one any more. False leaves the present one in place.
bool rebuildExtensionArchive(const std::u16string& driverArchivePath,
                             const std::u16string& rawArchivePath,
                             const std::u16string& driverName);
