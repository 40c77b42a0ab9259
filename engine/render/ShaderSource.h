#pragma once
// ShaderSource: the text of a shader with all that it includes, and what can be read from it without a compiler.

#include "engine/render/Shader.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct ShaderSource {
    // Where a line of the whole text was written.
    struct Origin {
        std::size_t file;
        int line; // from 1 on
    };

    std::string text; // begins at the compiler's line 1
    std::vector<std::string> files;
    std::vector<Origin> origins; // of the lines of the text
    std::vector<ShaderProperty> properties;
    KeywordSet conditions; // names that #if and its like ask for
    KeywordSet definitions;

    static ShaderSource Read(std::string fileName, std::string_view text);

    // The compiler's words with file and line in place of its own count: "include/surface.glsl:12: ..."
    std::string ExplainLog(std::string_view log) const;
};

} // namespace engine
