#include "engine/core/Enum.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <stdexcept>
#include <string>

namespace engine {

std::string_view EnumInfo::Print(std::int64_t value) const {
    const auto found = std::ranges::find(members, value, &EnumMember::value);
    return found == members.end() ? std::string_view() : found->name;
}

std::optional<std::int64_t> EnumInfo::Parse(std::string_view text) const {
    const auto found = std::ranges::find(members, text, &EnumMember::name);
    return found == members.end() ? std::nullopt : std::optional(found->value);
}

namespace {

// Reads "Reverse = -1, Neutral, Top = 1 << 6" word by word.
class MemberListReader {
public:
    MemberListReader(EnumInfo& info, std::string_view text) : _info(info), _rest(text) {}

    void Read() {
        std::int64_t next = 0;
        for (SkipBlanks(); !_rest.empty(); SkipBlanks()) {
            const std::string_view name = TakeWord();
            if (name.empty()) {
                Fail(_rest);
            }
            if (Take("=")) {
                next = ReadValue();
            }
            _info.members.push_back({name, next++});
            if (!Take(",") && !_rest.empty()) {
                Fail(_rest);
            }
        }
    }

private:
    std::int64_t ReadValue() {
        std::int64_t value = ReadTerm();
        for (;;) {
            if (Take("<<")) {
                value <<= ReadTerm();
            } else if (Take("|")) {
                value |= ReadTerm();
            } else {
                return value;
            }
        }
    }

    std::int64_t ReadTerm() {
        const bool isNegative = Take("-");
        SkipBlanks();
        const std::string_view word = TakeWord();
        if (const auto member = _info.Parse(word)) {
            return isNegative ? -*member : *member;
        }
        const bool isHex = word.starts_with("0x");
        const std::string_view digits = isHex ? word.substr(2) : word;
        std::int64_t number = 0;
        const auto [end, error] = std::from_chars(digits.begin(), digits.end(), number, isHex ? 16 : 10);
        if (digits.empty() || error != std::errc() || end != digits.end()) {
            Fail(word);
        }
        return isNegative ? -number : number;
    }

    std::string_view TakeWord() {
        const auto isWordLetter = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
        const auto end = std::ranges::find_if_not(_rest, isWordLetter);
        const std::string_view word(_rest.begin(), end);
        _rest.remove_prefix(word.size());
        return word;
    }

    bool Take(std::string_view sign) {
        SkipBlanks();
        if (!_rest.starts_with(sign)) {
            return false;
        }
        _rest.remove_prefix(sign.size());
        return true;
    }

    void SkipBlanks() {
        while (!_rest.empty() && std::isspace(static_cast<unsigned char>(_rest.front()))) {
            _rest.remove_prefix(1);
        }
    }

    [[noreturn]] void Fail(std::string_view place) const {
        throw std::logic_error("enum " + std::string(_info.name) + ": can't read \"" +
                               std::string(place.substr(0, 30)) + "\" in its member list");
    }

    EnumInfo& _info;
    std::string_view _rest;
};

} // namespace

EnumInfo MakeEnumInfo(std::string_view name, std::string_view members) {
    EnumInfo info{name, {}};
    MemberListReader(info, members).Read();
    return info;
}

} // namespace engine
