#pragma once
// ShaderSource: the text of a shader with all that it includes, and what can be read from it without a compiler.

#include "engine/render/Shader.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct ShaderSource {
    std::string text;               // #line directives name the file by its number and the line
    std::vector<std::string> files; // by these numbers
    std::vector<ShaderProperty> properties;
    KeywordSet conditions; // names that #if and its like ask for
    KeywordSet definitions;

    static ShaderSource Read(std::string fileName, std::string_view text);

    // The compiler's words with files instead of their numbers: "surface.glsl:12: ..."
    static std::string ExplainLog(std::string_view log, const std::vector<std::string>& files);
};

} // namespace engine
