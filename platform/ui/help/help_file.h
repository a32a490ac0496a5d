// A compiled help file: pages and pictures under their names.
#pragma once

#include <QByteArray>
#include <memory>
#include <string>

struct chmFile;

namespace platform {

class HelpFile {
public:
    // Null when it can't be read.
    static std::unique_ptr<HelpFile> open(const std::string& hostPath);

    // Empty when there is none.
    QByteArray read(const std::string& name) const;

private:
    struct Closer {
        void operator()(chmFile* file) const;
    };
    explicit HelpFile(chmFile* file) : file_(file) {}

    std::unique_ptr<chmFile, Closer> file_;
};

}  // namespace platform
