// The files that all databases compile from the package: made once, made again with the package,
// and never trusted blindly.
#include <thread>

#include "devmode/databases/media_type_db.h"
#include "devmode/databases/paper_db.h"
#include "devmode/wording/lang_db.h"
#include "driver_package_fixture.h"
#include "foundation/files/paths.h"
#include "foundation/system/binary_buffer.h"
#include "services/driver_archive.h"

namespace {

class CompiledFilesTest : public DriverPackageTest {
protected:
    // Every answer shows the number.
    void writeAnswers(const std::string& number, bool newer = true) {
        const auto paper = [&](const std::string& member) {
            return R"({"standard_papers": {"a4": {)" + member + "}}, \"default\": \"all\"}";
        };
        writePackage({{"metadata/paper/paper.json", paper("\"jobcmd\": \"" + number + "\"")},
                      {"metadata/paper/all.json", paper("\"mm\": {\"width\": " + number + "}")},
                      {"metadata/config/mediatype_information.json",
                       R"({"common": {"plain": {"jobcmd": ")" + number + "\"}}}"},
                      {"metadata/wording/wording.json", R"({"default": "english"})"},
                      {"metadata/wording/common/english.json",
                       R"({"a": ")" + number + R"(", "b*": ")" + number + "\"}"}},
                     newer);
    }
    std::string answers() {
        const auto papers = createPaperDB(environment_, &capsDB_);
        const auto mediaTypes = MediaTypeDB::create(environment_, false);
        const auto wordings = LangDB::create(environment_, &capsDB_);
        PaperExtent size;
        papers->getPaperSize(size, nullptr, u"a4", PaperUnit::Millimetre, 0, 0);
        std::string list = std::to_string(size.width);
        for (const WCHAR* text : {papers->getJobCommand(u"a4"), mediaTypes->getJobCommand(u"plain"),
                                  wordings->getWording(u"a", 0), wordings->getWording(u"bc", 0)})
            list += " " + (text ? wideToUtf8(text) : "none");
        return list;
    }
    WideStrings compiledFiles() {
        WideStrings files = listFilesLocked(commonFolder_);
        std::erase_if(files, [](const auto& file) { return file.ends_with(u"_index.dat"); });
        for (std::u16string& file : files)
            file = unifyPathSeparators(file, u'\\');
        return files;
    }
};

TEST_F(CompiledFilesTest, ServeUntilThePackageChanges) {
    writeAnswers("1");
    EXPECT_EQ(answers(), "1 1 1 1 1");
    writeAnswers("2", false);
    EXPECT_EQ(answers(), "1 1 1 1 1");
    writeAnswers("3");
    EXPECT_EQ(answers(), "3 3 3 3 3");
}

TEST_F(CompiledFilesTest, MayBeLostOrDamagedAtAnyTime) {
    writeAnswers("1");
    ASSERT_EQ(answers(), "1 1 1 1 1");
    const WideStrings files = compiledFiles();
    // Papers, their sizes, media types, two tables of wordings and the index of patterns.
    ASSERT_EQ(files.size(), 6u);
    BinaryBuffer lying;
    const DWORD words[] = {0xFFFFFFFF, 0xFFFFFFFF};
    lying.writeWords(words, 2);
    for (const std::u16string& file : files) {
        SCOPED_TRACE(wideToUtf8(file));
        Bytes whole;
        ASSERT_TRUE(readFileLocked(file, whole));
        Bytes changed = whole;
        changed[whole.size() / 2] ^= 1;
        for (const Bytes& image :
             {Bytes(), Bytes(whole.begin(), whole.end() - 5), changed, lying.finish()}) {
            ASSERT_TRUE(writeFileLocked(file, image));
            ASSERT_TRUE(setFileTimeLocked(file, packageTime_));
            EXPECT_EQ(answers(), "1 1 1 1 1");
            Bytes repaired;
            EXPECT_TRUE(readFileLocked(file, repaired) && repaired == whole);
        }
        ASSERT_TRUE(deleteFileLocked(file));
        EXPECT_EQ(answers(), "1 1 1 1 1");
        EXPECT_TRUE(fileExistsLocked(file));
    }
}

// While the package is replaced, processes compile the old one and the new one.
TEST_F(CompiledFilesTest, HaveTheTimeOfWhatTheyHold) {
    const std::u16string path = commonFolder_ + u"file.dat";
    const auto save = [&path](DWORD year) {
        BinaryBuffer buffer;
        buffer.writeWords(&year, 1);
        saveCompiledFile(path, DateTime{static_cast<WORD>(year)}, buffer);
    };
    for (int round = 0; round < 20; ++round) {
        std::thread other(save, 2001);
        save(2002);
        other.join();
        DateTime time;
        BinaryBuffer buffer;
        DWORD year = 0;
        ASSERT_TRUE(tryGetFileTimeLocked(path, time) && loadCompiledFile(path, time, buffer));
        ASSERT_TRUE(buffer.read(&year, 1));
        ASSERT_EQ(time.year, year);
    }
}

TEST_F(CompiledFilesTest, AreNotNeeded) {
    writeAnswers("1");
    // A file stands where the folders would be.
    for (const auto* folder : {u"paper", u"wording"})
        writeFile(commonFolder_ + folder, "");
    EXPECT_EQ(answers(), "1 1 1 1 1");
}

}  // namespace
