#pragma once
// Shader: how a material looks, from content/shaders/NAME.glsl. The file holds both stages: the vertex stage sees
// VERTEX defined, the fragment stage FRAGMENT. content/shaders/include/ has what shaders share; surface.glsl there says
// how to write one for solid things in a few lines.
//
// Beside GLSL a file may have:
//   #include "surface.glsl"                          once each, from content/shaders/include/
//   #pragma default(_Color, 1, 1, 1, 1)              what a property is when nobody sets it; textures take
//   #pragma default(_MainTex, white)                 white, black or normal
//   #ifdef WET                                       a keyword: one program for each set of them that is in use

#include "engine/core/Object.h"
#include "engine/render/ShaderValues.h"

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class ShaderProgram;
struct ShaderSource;
struct ShaderVariant;

using KeywordSet = std::set<std::string, std::less<>>;

GAME_ENUM(ShaderPass, int, Color, Shadow)

struct ShaderProperty {
    std::string name;
    std::string type; // as in GLSL: "vec4", "sampler2D"
    ShaderValue defaultValue;
};

// A shader for one pass and one set of keywords.
struct ShaderVariant {
    std::string definitions;
    std::unique_ptr<ShaderProgram> program; // null until it is made
    // In which kinds of draws it has been rehearsed, and in which it will be: see ShaderRehearsal.
    std::vector<std::uint64_t> rehearsed;
    std::vector<std::uint64_t> asked;
};

class Shader final : public Object {
public:
    // None when there is no such file. The same name always gives the same shader.
    static std::shared_ptr<Shader> Find(std::string_view name);
    static std::shared_ptr<Shader> FromSource(std::string name, std::string source);
    // What things are drawn with whose shader is missing.
    static std::shared_ptr<Shader> GetBroken();
    ~Shader() override;

    const std::string& GetName() const { return _name; }

    // What materials can set: its uniforms, in the order of the file.
    const std::vector<ShaderProperty>& GetProperties() const;
    bool HasProperty(std::string_view name) const;
    // The names that its #ifdefs ask for.
    const KeywordSet& GetConditions() const;

    // For drawing code: the variant for these keywords and the global ones.
    ShaderVariant& FindVariant(const KeywordSet& materialKeywords, ShaderPass pass);
    ShaderVariant& FindVariant(const std::string& definitions);
    // Compiles it, unless that is done. When it fails, file and line are logged and the program is a plain magenta one.
    void Make(ShaderVariant& variant);
    // On any thread that can draw. Null with the compiler's words in `error` when it doesn't compile.
    std::unique_ptr<ShaderProgram> Compile(const std::string& definitions, std::string& error) const;

    // What has holes or moves its vertices casts a shadow of a shape of its own; all others share one program for it.
    bool HasOwnShadow(const KeywordSet& materialKeywords) const;

private:
    Shader() = default;
    void ForgetPrograms();

    std::string _name;
    std::unique_ptr<const ShaderSource> _source;
    std::map<std::string, ShaderVariant> _variants; // by their definitions
};

} // namespace engine
