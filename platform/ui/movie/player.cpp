// Plays a film in a window, steered by commands such as "play animation repeat".
#include <mmsystem.h>

#include <QPainter>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <map>

#include "files/whole_file.h"
#include "ui/controls/text.h"
#include "ui/movie/movie.h"
#include "ui/window/control.h"

namespace platform {
namespace {

// Shows the film over the window's own content; clicks go through it.
class Player : public QWidget {
public:
    Player(Movie movie, QWidget* parent) : QWidget(parent), movie_(std::move(movie)) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        timer_.setInterval(movie_.millisecondsPerFrame());
        connect(&timer_, &QTimer::timeout, this, [this] { showNext(); });
        // Movie::read has already decoded this picture, so it isn't null and gives the widget its
        // size.
        picture_ = movie_.frame(0);
        resize(picture_.size());
        show();
    }

    void play(bool repeats) {
        repeats_ = repeats;
        index_ = 0;
        timer_.start();
    }
    void stop() { timer_.stop(); }

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        // The film is stretched to the widget, so a "put" with another size scales it.
        painter.drawImage(rect(), picture_);
    }

private:
    void showNext() {
        // With 5 pictures, 5 goes back to 0 when repeating; otherwise it goes back to 4 and the
        // timer stops, which leaves the last picture on show.
        if (++index_ == movie_.frameCount()) {
            index_ = repeats_ ? 0 : index_ - 1;
            if (!repeats_)
                return stop();
        }
        // A damaged picture leaves the one before.
        if (QImage next = movie_.frame(index_); !next.isNull())
            picture_ = std::move(next);
        update();
    }

    const Movie movie_;
    QImage picture_;
    QTimer timer_;
    int index_ = 0;
    bool repeats_ = false;
};

// By the names that programs give them.
std::map<QString, QPointer<Player>> players;

// Words are parted by blanks; quotation marks keep a path together.
QStringList splitCommand(const QString& command) {
    // One empty word to begin with, as back() needs one.
    QStringList words(QString{});
    bool isQuoted = false;
    for (const QChar character : command) {
        if (character == u'"')
            isQuoted = !isQuoted;
        else if (character == u' ' && !isQuoted)
            words.append(QString());
        else
            words.back() += character;
    }
    // Blanks in a row leave empty words between them, which would shift the places that run and
    // openFilm count on.
    words.removeAll(QString());
    return words;
}

// Empty both when the name is missing and when nothing follows it.
QString wordAfter(const QStringList& words, const char* name) {
    const auto place = words.indexOf(QLatin1String(name));
    return place < 0 ? QString() : words.value(place + 1);
}

constexpr MCIERROR unknownCommand = 261;
constexpr MCIERROR unknownDevice = 263;
constexpr MCIERROR cannotOpen = 296;

MCIERROR openFilm(const QStringList& words) {
    const auto handle = reinterpret_cast<HWND>(wordAfter(words, "parent").toULongLong());
    Window* parent = handle ? Window::find(handle) : nullptr;
    std::optional<Movie> movie =
        Movie::read(readWholeFile(reinterpret_cast<LPCWSTR>(words.value(1).utf16())));
    const QString name = wordAfter(words, "alias");
    // The lookup makes an empty entry for a new name, so an empty name is sorted out before it. An
    // entry whose player is gone counts as free.
    if (!parent || !movie || name.isEmpty() || players[name])
        return cannotOpen;
    // The parent widget owns the player and deletes it with itself; the map only watches it.
    players[name] = new Player(std::move(*movie), &parent->control->widget());
    return 0;
}

MCIERROR run(const QStringList& words) {
    const QString verb = words.value(0);
    if (verb == "open")
        return openFilm(words);
    const auto found = players.find(words.value(1));
    // The entry outlives a player that went with its window, and is then null.
    if (found == players.end() || !found->second)
        return unknownDevice;
    Player& player = *found->second;
    if (verb == "play") {
        player.play(words.contains("repeat"));
    } else if (verb == "stop") {
        player.stop();
    } else if (verb == "close") {
        delete &player;
        players.erase(found);
    } else if (const auto place = words.indexOf("at"); verb == "put" && place > 0) {
        // Left, top, width and height: "put film at 0 0 320 240" makes it 320 by 240 in the
        // corner; a missing number counts as 0.
        player.setGeometry(words.value(place + 1).toInt(), words.value(place + 2).toInt(),
                           words.value(place + 3).toInt(), words.value(place + 4).toInt());
    } else {
        return unknownCommand;
    }
    return 0;
}

}  // namespace
}  // namespace platform

MCIERROR mciSendStringW(LPCWSTR command, LPWSTR answer, UINT answerLength, HWND) {
    // No command here gives an answer, so the caller gets an empty text rather than what its
    // buffer held.
    if (answer && answerLength)
        *answer = 0;
    return command ? platform::run(platform::splitCommand(QString::fromUtf16(command)))
                   : platform::unknownCommand;
}
