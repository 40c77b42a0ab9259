#include "game/liveops/reminders/EmojiConverter.h"

#include <map>
#include <string_view>

namespace liveops {

static const std::map<std::string_view, std::string_view> EmojiMap = {
    {"bus", "\U0001F68C"},
    {"busstop", "\U0001F68F"},
    {"trophy", "\U0001F3C6"},
    {"gift", "\U0001F381"},
    {"hourglass_flowing_sand", "\u23F3"},
    {"alarm_clock", "\u23F0"},
    {"articulated_lorry", "\U0001F69B"},
    {"clock3", "\U0001F552"},
    {"moneybag", "\U0001F4B0"},
    {"sunrise", "\U0001F305"},
    {"first_quarter_moon_with_face", "\U0001F31B"},
    {"sun_with_face", "\U0001F31E"},
    {"hammer_and_wrench", "\U0001F6E0\uFE0F"},
    {"briefcase", "\U0001F4BC"},
    {"truck", "\U0001F69A"},
    {"sunny", "\u2600\uFE0F"},
    {"money_with_wings", "\U0001F4B8"},
    {"city_sunrise", "\U0001F307"},
    {"city_sunset", "\U0001F306"},
    {"crescent_moon", "\U0001F319"},
    {"star2", "\U0001F31F"},
};

std::string EmojiConverter::ReplaceEmojiNamesWithUnicodeEscapes(const std::string& text) {
    std::string replaced;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = text[at] == ':' ? text.find(':', at + 1) : std::string::npos;
        const auto emoji = end == std::string::npos ? EmojiMap.end() : EmojiMap.find(text.substr(at + 1, end - at - 1));
        if (emoji == EmojiMap.end()) {
            replaced += text[at++];
        } else {
            replaced += emoji->second;
            at = end + 1;
        }
    }
    return replaced;
}

} // namespace liveops
