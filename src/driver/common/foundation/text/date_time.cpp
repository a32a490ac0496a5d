#include "foundation/text/date_time.h"

#include <string_view>

#include "foundation/text/strings.h"

namespace {

std::u16string pad(WORD value, std::size_t width, WCHAR filler) {
    const std::u16string digits = toWideNumber(value);
    return std::u16string(digits.size() < width ? width - digits.size() : 0, filler) + digits;
}

std::u16string format(const DateTime& time, std::u16string_view inDate, std::u16string_view between,
                      std::u16string_view inTime) {
    std::u16string result = pad(time.year, 4, u' ');
    const auto add = [&](std::u16string_view separator, WORD value) {
        result += separator;
        result += pad(value, 2, u'0');
    };
    add(inDate, time.month);
    add(inDate, time.day);
    add(between, time.hour);
    add(inTime, time.minute);
    add(inTime, time.second);
    return result;
}

}  // namespace

DateTime DateTime::fromSystemTime(const SYSTEMTIME& time) {
    return {time.wYear, time.wMonth, time.wDay, time.wHour, time.wMinute, time.wSecond};
}

SYSTEMTIME DateTime::toSystemTime() const {
    SYSTEMTIME time{};
    time.wYear = year;
    time.wMonth = month;
    time.wDay = day;
    time.wHour = hour;
    time.wMinute = minute;
    time.wSecond = second;
    return time;
}

std::u16string DateTime::formatDateTime() const {
    return format(*this, u"-", u" ", u":");
}

std::u16string DateTime::formatDateTimeCompact() const {
    return format(*this, u"", u"", u"");
}
