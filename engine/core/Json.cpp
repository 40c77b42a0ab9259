#include "engine/core/Json.h"

#include "engine/core/Format.h"
#include "engine/core/JsonText.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {

// --- Writing ---

static void PrintText(std::string_view text, std::string& output) {
    output += '"';
    for (;;) {
        const std::string_view plain = TakePlainText(text);
        output += plain;
        if (plain.size() == text.size()) {
            break;
        }
        const char c = text[plain.size()];
        constexpr std::string_view signs = "\"\\\b\f\n\r\t";
        if (const std::size_t sign = signs.find(c); sign != std::string_view::npos) {
            output += '\\';
            output += "\"\\bfnrt"[sign];
        } else {
            output += "\\u00";
            output += "01"[c >> 4];
            output += "0123456789abcdef"[c & 15];
        }
        text.remove_prefix(plain.size() + 1);
    }
    output += '"';
}

static void PrintReal(double value, std::string& output) {
    if (!std::isfinite(value)) { // the format has no number for it
        PrintText(ShortestText(value), output);
        return;
    }
    char digits[32];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    const std::string_view text(digits, static_cast<std::size_t>(end - digits));
    output += text;
    if (text.find_first_of(".e") == std::string_view::npos) {
        output += ".0"; // so that it is read as a real number again
    }
}

void Json::PrintTo(std::string& output, int indent, int depth) const {
    const auto breakLine = [&](int level) {
        if (indent > 0) {
            output += '\n';
            output.append(static_cast<std::size_t>(indent * level), ' ');
        }
    };
    if (IsNull()) {
        output += "null";
    } else if (const bool* truth = std::get_if<bool>(&_value)) {
        output += *truth ? "true" : "false";
    } else if (const std::int64_t* whole = std::get_if<std::int64_t>(&_value)) {
        output += std::to_string(*whole);
    } else if (const double* real = std::get_if<double>(&_value)) {
        PrintReal(*real, output);
    } else if (const std::string* text = std::get_if<std::string>(&_value)) {
        PrintText(*text, output);
    } else if (const List* list = std::get_if<List>(&_value)) {
        output += '[';
        for (const Json& item : *list) {
            output += &item == &list->front() ? "" : ",";
            breakLine(depth + 1);
            item.PrintTo(output, indent, depth + 1);
        }
        if (!list->empty()) {
            breakLine(depth);
        }
        output += ']';
    } else {
        const Members& members = std::get<Members>(_value);
        output += '{';
        for (const auto& member : members) {
            output += &member == &members.front() ? "" : ",";
            breakLine(depth + 1);
            PrintText(member.first, output);
            output += indent > 0 ? ": " : ":";
            member.second.PrintTo(output, indent, depth + 1);
        }
        if (!members.empty()) {
            breakLine(depth);
        }
        output += '}';
    }
}

std::string Json::Print(int indent) const {
    std::string output;
    PrintTo(output, indent, 0);
    return output;
}

// --- Asking and changing ---

Json::Json(float value) : _value(static_cast<double>(value)) {
    if (std::isfinite(value)) {
        char digits[32];
        const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
        std::from_chars(digits, end, std::get<double>(_value));
    }
}

bool Json::AsBool(bool otherwise) const { return IsBool() ? std::get<bool>(_value) : otherwise; }

std::int64_t Json::AsInteger(std::int64_t otherwise) const {
    if (const double* real = std::get_if<double>(&_value)) {
        constexpr double limit = 9.2e18; // beyond it no whole number can hold the value
        return std::abs(*real) < limit ? static_cast<std::int64_t>(*real) : otherwise;
    }
    return IsInteger() ? std::get<std::int64_t>(_value) : otherwise;
}

double Json::AsNumber(double otherwise) const {
    if (const double* real = std::get_if<double>(&_value)) {
        return *real;
    }
    return IsInteger() ? static_cast<double>(std::get<std::int64_t>(_value)) : otherwise;
}

std::string Json::AsText(std::string_view otherwise) const {
    return IsText() ? std::get<std::string>(_value) : std::string(otherwise);
}

const Json::List& Json::AsList() const {
    static const List none;
    return IsList() ? std::get<List>(_value) : none;
}

const Json::Members& Json::AsMembers() const {
    static const Members none;
    return IsObject() ? std::get<Members>(_value) : none;
}

const Json& Json::operator[](std::string_view name) const {
    static const Json missing;
    for (const auto& [memberName, value] : AsMembers()) {
        if (memberName == name) {
            return value;
        }
    }
    return missing;
}

bool Json::Has(std::string_view name) const {
    return std::ranges::any_of(AsMembers(), [name](const auto& member) { return member.first == name; });
}

void Json::Set(std::string_view name, Json value) {
    if (!IsObject()) {
        _value = Members();
    }
    Members& members = std::get<Members>(_value);
    const auto found = std::ranges::find(members, name, &std::pair<std::string, Json>::first);
    if (found != members.end()) {
        found->second = std::move(value);
    } else {
        members.emplace_back(std::string(name), std::move(value));
    }
}

void Json::Append(Json value) {
    if (!IsList()) {
        _value = List();
    }
    std::get<List>(_value).push_back(std::move(value));
}

} // namespace engine
