#include <fstream>
#include <iostream>
#include <iterator>

#include "commands.h"
#include "errors.h"
#include "public_fields.h"
#include "text.h"

namespace {

Devmode readSettings(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::vector<BYTE> bytes{std::istreambuf_iterator<char>(file), {}};
    if (!file)
        throw std::runtime_error("can't read " + path);
    return Devmode(std::move(bytes));
}

void writeSettings(const std::string& path, const Devmode& settings) {
    std::ofstream file(path, std::ios::binary);
    const std::vector<BYTE>& bytes = settings.bytes();
    file.write(reinterpret_cast<const char*>(bytes.data()),
               static_cast<std::streamsize>(bytes.size()));
    file.close();
    if (!file)
        throw std::runtime_error("can't write " + path);
}

}  // namespace

void changeSettings(Arguments& arguments) {
    const auto input = arguments.takeOption("in");
    const auto output = arguments.takeOption("out");
    const PrinterDriver driver(arguments.take("PRINTER"));

    Devmode wish = input ? readSettings(toUtf8(*input)) : driver.defaultSettings();
    DWORD wishedFields = 0;
    for (const std::u16string& setting : arguments.takeRest())
        wishedFields |= setField(*wish.get(), setting, driver);
    const Devmode settings = driver.merge(wish);
    printFields(*settings, *wish, wishedFields, driver);
    if (output)
        writeSettings(toUtf8(*output), settings);
}
