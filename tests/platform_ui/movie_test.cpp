/*
 * Plays a small film through MCI command strings and checks its progress by the colour of one
 * pixel in the window that contains it. The fixture makes that window, and open() writes the film
 * and opens it as "animation", the name the later commands use.
 */
#include <mmsystem.h>
#include <windows.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "platform_ui/support/window_fixture.h"
#include "support/film.h"
#include "support/platform_test.h"

using namespace platform;

namespace {

class MovieTest : public PlatformTest {
protected:
    MovieTest() {
        std::filesystem::create_directories(rootFolder() + "/c");
        window = CreateWindowExW(0, u"Static", nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 40, 40,
                                 nullptr, nullptr, nullptr, nullptr);
    }
    ~MovieTest() override { DestroyWindow(window); }

    MCIERROR open(const std::string& film) {
        std::ofstream(rootFolder() + "/c/a film.avi", std::ios::binary) << film;
        // The command takes the window as a decimal number. The path is in quotation marks because
        // it contains a space.
        const std::string handle = std::to_string(reinterpret_cast<std::uintptr_t>(window));
        return run(u"open \"C:\\a film.avi\" type AVIVideo alias animation style child parent " +
                   std::u16string(handle.begin(), handle.end()));
    }
    static MCIERROR run(const std::u16string& command) {
        return mciSendStringW(command.c_str(), nullptr, 0, nullptr);
    }
    // The point 15, 15 lies within the 20 by 20 area the film is put in.
    COLORREF shown() const { return pixelOf(window, {15, 15}); }

    HWND window;
};

TEST_F(MovieTest, PlaysToItsEnd) {
    ASSERT_EQ(0u, open(makeFilm()));
    EXPECT_EQ(0u, run(u"put animation destination at 0 0 20 20"));
    EXPECT_EQ(RGB(255, 0, 0), shown());
    EXPECT_EQ(0u, run(u"play animation"));
    // Waits at most 500 * 5 ms, about 2.5 seconds, and handles messages between looks.
    for (int i = 0; i < 500 && shown() != RGB(0, 0, 255); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        letWindowsWork();
    }
    EXPECT_EQ(RGB(0, 0, 255), shown());
    EXPECT_EQ(0u, run(u"close animation"));
    // Closing has released the name, so it is unknown now.
    EXPECT_NE(0u, run(u"play animation"));
}

TEST_F(MovieTest, DamagedFilmsAreRefused) {
    const std::string film = makeFilm();
    for (std::size_t size : {std::size_t{0}, std::size_t{11}, film.size() / 2, film.size() - 30})
        EXPECT_NE(0u, open(film.substr(0, size))) << size;
    std::string tooWide = film;
    // After "strf" come 4 bytes of length and 4 of header size, then the width.
    constexpr std::size_t widthOffset = 12;
    tooWide.replace(film.find("strf") + widthOffset, 4, number(3));
    EXPECT_NE(0u, open(tooWide));
}

}  // namespace
