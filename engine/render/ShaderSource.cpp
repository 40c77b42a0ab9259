#include "engine/render/ShaderSource.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <cctype>
#include <charconv>

namespace engine {

namespace {

bool IsWordCharacter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

std::vector<std::string> SplitWords(std::string_view line) {
    std::vector<std::string> words;
    bool isInWord = false;
    for (const char c : line) {
        if (IsWordCharacter(c)) {
            if (!isInWord) {
                words.emplace_back();
            }
            words.back() += c;
        }
        isInWord = IsWordCharacter(c);
    }
    return words;
}

class SourceReader {
public:
    explicit SourceReader(ShaderSource& source) : _source(source) {}

    void ReadFile(std::string name, std::string_view text) {
        const std::size_t number = _source.files.size();
        _source.files.push_back(std::move(name));
        int lineNumber = 0;
        for (const std::string& line : Split(text, '\n')) {
            ++lineNumber;
            const std::string_view trimmed = Trim(line);
            if (trimmed.starts_with("#include")) {
                Include(trimmed, number, lineNumber);
                continue;
            }
            Note(trimmed.substr(0, trimmed.find("//")));
            _source.text += line;
            _source.text += '\n';
            _source.origins.push_back({number, lineNumber});
        }
    }

    // Defaults may stand above their uniforms.
    void SetDefaults() {
        for (const auto& [name, value] : _defaults) {
            const auto property = std::ranges::find(_source.properties, name, &ShaderProperty::name);
            if (property != _source.properties.end()) {
                property->defaultValue = value;
            }
        }
    }

private:
    void Include(std::string_view directive, std::size_t fromFile, int fromLine) {
        const std::size_t begin = std::min(directive.find('"'), directive.size() - 1);
        const std::size_t end = std::max(directive.rfind('"'), begin + 1);
        const std::string name = "include/" + std::string(directive.substr(begin + 1, end - begin - 1));
        if (std::ranges::find(_source.files, name) != _source.files.end()) {
            return;
        }
        const std::optional<std::string> text = Files::Read(Files::GetContentFolder() / "shaders" / name);
        if (!text) {
            Log::Error(_source.files[fromFile] + ":" + std::to_string(fromLine) + ": there is no \"" + name +
                       "\" to include.");
            return;
        }
        ReadFile(name, *text);
    }

    void Note(std::string_view line) {
        const std::vector<std::string> words = SplitWords(line);
        if (words.size() < 2) {
            return;
        }
        if (line.starts_with("#if") || line.starts_with("#elif")) {
            _source.conditions.insert(words.begin() + 1, words.end());
        } else if (line.starts_with("#define")) {
            _source.definitions.insert(words[1]);
        } else if (line.starts_with("#pragma default")) {
            NoteDefault(line);
        } else if (words[0] == "uniform" && line.find('{') == std::string_view::npos) {
            NoteProperty(words);
        }
    }

    void NoteProperty(const std::vector<std::string>& words) {
        const bool hasPrecision = words[1] == "highp" || words[1] == "mediump" || words[1] == "lowp";
        const std::size_t type = hasPrecision ? 2 : 1;
        if (words.size() > type + 1) {
            _source.properties.push_back({words[type + 1], words[type], 0.0f});
        }
    }

    // #pragma default(_Color, 1, 1, 1, 1)
    void NoteDefault(std::string_view line) {
        const std::size_t begin = line.find('(');
        const std::size_t end = line.rfind(')');
        if (begin == std::string_view::npos || end == std::string_view::npos) {
            return;
        }
        const std::vector<std::string> parts = Split(line.substr(begin + 1, end - begin - 1), ',');
        const std::string_view first = parts.size() > 1 ? Trim(parts[1]) : "";
        ShaderValue value;
        if (first == "white" || first == "black" || first == "normal") {
            value = first == "white" ? Texture::White() : first == "black" ? Texture::Black() : Texture::FlatNormal();
        } else {
            float numbers[4] = {};
            for (std::size_t i = 1; i < parts.size() && i <= 4; ++i) {
                const std::string_view number = Trim(parts[i]);
                std::from_chars(number.data(), number.data() + number.size(), numbers[i - 1]);
            }
            value = parts.size() > 2 ? ShaderValue(Vector4{numbers[0], numbers[1], numbers[2], numbers[3]})
                                     : ShaderValue(numbers[0]);
        }
        _defaults.emplace_back(Trim(parts[0]), std::move(value));
    }

    ShaderSource& _source;
    std::vector<std::pair<std::string, ShaderValue>> _defaults;
};

} // namespace

ShaderSource ShaderSource::Read(std::string fileName, std::string_view text) {
    ShaderSource source;
    source.text = "#line 1\n";
    SourceReader reader(source);
    reader.ReadFile(std::move(fileName), text);
    reader.SetDefaults();
    return source;
}

std::string ShaderSource::ExplainLog(std::string_view log) const {
    std::string explained;
    for (const std::string& message : Split(log, '\n')) {
        // Compilers write "0:12(5): error" or "0(12) : error": always 0, as there is one text, and then the line.
        std::size_t line = 0;
        const char* const end = message.data() + message.size();
        const bool hasLine = message.starts_with("0:") || message.starts_with("0(");
        const char* const rest = hasLine ? std::from_chars(message.data() + 2, end, line).ptr : message.data();
        if (line > 0 && line <= origins.size()) {
            const Origin& origin = origins[line - 1];
            explained += files[origin.file] + ":" + std::to_string(origin.line);
        }
        explained.append(rest, end);
        explained += '\n';
    }
    return std::string(Trim(explained));
}

} // namespace engine
