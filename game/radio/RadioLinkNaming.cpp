#include "game/radio/RadioLinkNaming.h"

#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <regex>
#include <set>
#include <vector>

using engine::ToLower;

namespace radio {

namespace {

const std::set<std::string> noiseWords = {
    "www",    "http",   "https",   "stream",    "streams", "streaming", "live",  "listen", "radio",
    "online", "web",    "icecast", "shoutcast", "ice",     "cast",      "audio", "media",  "edge",
    "cdn",    "server", "play",    "player",    "high",    "low",       "mid",   "hi",     "lo",
    "aac",    "aacp",   "mp3",     "ogg",       "opus",    "m3u",       "m3u8",  "pls",    "com",
    "net",    "org",    "co",      "fm",        "in",      "uk",        "de",    "fr",     "info",
    "io",     "app",    "tv",      "me",        "us",      "ch",        "sharp", "caster", "index",
    "main",   "autodj", "proxy",   "stations",  "station", "channel",   "api",   "embed"};

const std::set<std::string> defaultIcyNames = {"unspecified",
                                               "no name",
                                               "stream",
                                               "icecast",
                                               "shoutcast",
                                               "shoutcast server",
                                               "icecast server",
                                               "this is my server name",
                                               "radio",
                                               "live",
                                               "autodj",
                                               "untitled",
                                               "n/a",
                                               "-"};

std::vector<std::string> Split(const std::string& text, const char* separators) {
    std::vector<std::string> parts;
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find_first_of(separators, start), text.size());
        if (end > start) {
            parts.push_back(text.substr(start, end - start));
        }
        start = end + 1;
    }
    return parts;
}

bool Matches(const std::string& text, const char* pattern) {
    return std::regex_search(text, std::regex(pattern, std::regex::icase));
}

// Numbers and codes are no names.
bool IsName(const std::string& text) {
    const auto digits = std::ranges::count_if(text, [](char c) { return c >= '0' && c <= '9'; });
    return text.size() >= 3 && !noiseWords.contains(ToLower(text)) && !Matches(text, "^[a-z]?\\d+$") &&
           static_cast<std::size_t>(digits) * 2 <= text.size() && !Matches(text, "^[a-f0-9]{8,}$") &&
           (text.size() <= 7 || !Matches(text, "[a-z]\\d[a-z0-9]*\\d"));
}

std::string PickBetter(const std::string& current, const std::string& candidate) {
    std::string name;
    for (const std::string& piece : Split(candidate, "-_")) {
        if (!noiseWords.contains(ToLower(piece))) {
            name += (name.empty() ? "" : "-") + piece;
        }
    }
    return IsName(name) && name.size() > current.size() ? name : current;
}

std::string Prettify(const std::string& raw) {
    std::string name;
    for (std::string word : Split(std::regex_replace(std::regex_replace(raw, std::regex("[-_+.]+"), " "),
                                                     std::regex("([a-z]{2})fm\\b", std::regex::icase), "$1 fm"),
                                  " ")) {
        word = ToLower(word);
        const bool isBand = word == "fm" || word == "am";
        name += (name.empty() ? "" : " ") +
                (isBand ? engine::ToUpper(word) : engine::ToUpper(word.substr(0, 1)) + word.substr(1));
    }
    return name;
}

} // namespace

std::string RadioLinkNaming::ExtractUrl(const std::string& text) {
    static const std::regex urlInText(R"(https?://[^\s"'<>]+)", std::regex::icase);
    const std::string start = text.substr(0, 2000); // each character of a match takes stack
    std::smatch found;
    std::string url = std::regex_search(start, found, urlInText) ? found.str() : "";
    const std::size_t last = url.find_last_not_of(".,)]");
    return last == std::string::npos ? "" : url.substr(0, last + 1);
}

bool RadioLinkNaming::TryNormalizeTypedLink(const std::string& text, std::string& link) {
    link = ExtractUrl(text);
    if (!link.empty()) {
        return true;
    }
    const std::string typed(engine::Trim(text));
    const std::string host = ToLower(typed.substr(0, typed.find_first_of("/?#")));
    const std::size_t dot = host.find('.');
    const bool isNumber = engine::ParseNumber<double>(typed).has_value();
    const bool isHost = dot != std::string::npos && dot > 0 && !host.ends_with('.') &&
                        host.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789.-:") == std::string::npos;
    if (!isHost || isNumber || typed.find(' ') != std::string::npos) {
        return false;
    }
    link = "https://" + host + (typed.size() > host.size() ? typed.substr(host.size()) : "/");
    return true;
}

std::string RadioLinkNaming::NameFromUrl(const std::string& address) {
    const std::size_t start = address.find("://");
    if (start == std::string::npos) {
        return {};
    }
    const std::string page = address.substr(start + 3, address.find_first_of("?#", start) - start - 3);
    const std::size_t slash = std::min(page.find('/'), page.size());
    const std::vector<std::string> path = Split(page.substr(slash), "/");
    for (std::size_t i = 0; i + 1 < path.size(); ++i) {
        if (ToLower(path[i]) == "station") {
            return Prettify(path[i + 1]);
        }
    }
    std::string best;
    for (const std::string& label : Split(page.substr(0, page.find_first_of("/:")), ".")) {
        best = PickBetter(best, label);
    }
    for (const std::string& part : path) {
        best = PickBetter(best, part.substr(0, part.rfind('.')));
    }
    return Prettify(best);
}

std::string RadioLinkNaming::NameFromIcy(const std::string& name, const std::string& address) {
    const std::string trimmed(engine::Trim(name));
    return !trimmed.empty() && !defaultIcyNames.contains(ToLower(trimmed))
               ? trimmed
               : NameFromUrl(std::string(engine::Trim(address)));
}

} // namespace radio
