// The short texts of Utils.

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "game/foundation/AppVersion.h"
#include "game/foundation/helpers/SafeUrl.h"
#include "game/foundation/helpers/Utils.h"

#include <cctype>

#ifndef SUPPORT_ADDRESS
// A build may define its own address. It must be a string literal, as SendSupportEmail joins it to
// its neighbours at compile time.
#define SUPPORT_ADDRESS "support@marigold-travels.example"
#endif

using namespace engine;

namespace foundation {

// The largest unit that isn't zero chooses the form, and smaller ones may be dropped: 90061
// seconds give "1d 1h", 3605 give "1h", but 3660 give "1h 1m 0s". Less than a second gives "0"
// without a unit.
std::string Utils::TimeFormat(double seconds) {
    const TimeSpan span = TimeSpan::FromSeconds(seconds);
    const int days = span.GetDays();
    const int hours = span.GetHours();
    const int minutes = span.GetMinutes();
    const int wholeSeconds = span.GetSeconds();
    if (days >= 1) {
        return hours < 1 ? Format("{0}d", days) : Format("{0}d {1}h", days, hours);
    }
    if (hours >= 1) {
        return minutes < 1 ? Format("{0}h", hours) : Format("{0}h {1}m {2}s", hours, minutes, wholeSeconds);
    }
    if (minutes >= 1) {
        return wholeSeconds < 1 ? Format("{0}m", minutes) : Format("{0}m {1}s", minutes, wholeSeconds);
    }
    return wholeSeconds >= 1 ? Format("{0}s", wholeSeconds) : "0";
}

// Divisions cut off and never round up: 9999 stays whole, 10500 gives "10K", 999999 gives "999K".
// From a million on the unit is 100000, so 1234567 gives "12L".
std::string Utils::CurrencyFormat(std::int64_t count) {
    if (count >= 1'000'000) {
        return Format("{0}L", count / 100'000);
    }
    return count >= 10'000 ? Format("{0}K", count / 1'000) : std::to_string(count);
}

std::string Utils::ColorText(std::string_view text, bool condition, std::string_view color1, std::string_view color2) {
    return Format("<color={0}>{1}</color>", condition ? color1 : color2, text);
}

// A GUID without its hyphens has 32 hexadecimal digits, so a larger count gives no more than
// these. A negative count gives an empty text; cast as it is, it would become a huge length.
std::string Utils::RandomString(int count) {
    return ReplaceAll(NewGuid(), "-", "").substr(0, static_cast<std::size_t>(std::max(count, 0)));
}

// Works byte by byte, so a letter of several bytes becomes several escapes: a space gives "%20",
// an "é" in UTF-8 "%C3%A9".
std::string Utils::EscapeURL(std::string_view text) {
    constexpr std::string_view plain = "-_.~";
    std::string escaped;
    for (const char letter : text) {
        const auto byte = static_cast<unsigned char>(letter);
        // The test for ASCII comes first because isalnum follows the locale, which may count
        // higher bytes as letters.
        if ((byte < 0x80 && std::isalnum(byte)) || plain.find(letter) != std::string_view::npos) {
            escaped += letter;
        } else {
            escaped += '%';
            escaped += FormatNumber(static_cast<std::int64_t>(byte), "X2");
        }
    }
    return escaped;
}

bool Utils::SendSupportEmail() {
    const DeviceFacts& device = Device::Get();
    const std::string body = "Hi, I need help with the game. Here's my info below:\n"
                             "\n--- Device Info ---\n"
                             "Device Model: " +
                             device.model + "\nDevice Name: " + device.name + "\nOperating System: " + device.system +
                             "\nProcessor Type: " + device.processor + "\nGraphics Device: " + device.graphicsName +
                             "\nSystem Memory: " + std::to_string(device.memoryMegabytes) + " MB" +
                             "\nApp Version: " + std::string(appVersion) + "\n";
    // Both values are escaped, as a "&" in a device name would else end the body, and line breaks
    // can't stand in a link.
    return SafeUrl::Open("mailto:" SUPPORT_ADDRESS "?subject=" + EscapeURL("Game Support Request") +
                         "&body=" + EscapeURL(body));
}

} // namespace foundation
