#pragma once
// ShaderProgram: one compiled variant of a shader, and the values that it was last given.

#include "engine/render/Shader.h"
#include "engine/render/ShaderValues.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class ShaderProgram {
public:
    // Null with the compiler's words in `error` when it doesn't compile.
    static std::unique_ptr<ShaderProgram> Compile(const std::string& definitions, const std::string& source,
                                                  std::string& error);
    ~ShaderProgram();
    ShaderProgram(const ShaderProgram&) = delete;
    ShaderProgram& operator=(const ShaderProgram&) = delete;

    void SetDefaults(const std::vector<ShaderProperty>& properties);

    // From the first source that has it; null when none has.
    static const ShaderValue* FindValue(const ShaderSources& sources, ShaderName name);

    // Makes it the current program, with the values of all properties. Returns a number for the
    // kinds of textures that it reads: drivers compile it anew for other ones.
    std::uint64_t Use(const ShaderSources& sources);

    // Since the start. One that wasn't rehearsed before takes as long as several pictures (ShaderRehearsal.h).
    static inline int madeCount = 0;
    static inline std::string lastMade; // its shader and keywords
    // With another number all are made anew, as in a game that has just started.
    static inline int edition = 0;

    // Of the current picture: how often the graphics card was given another program or other values.
    static inline thread_local int changeCount = 0;
    // Other code has used the graphics card, so that nothing is known of what is bound.
    static void ForgetBound();

private:
    struct Uniform {
        ShaderName name;
        int location;
        unsigned type;
        int count; // of an array
        int unit;  // of a texture, else -1
        const ShaderValue* defaultValue;
    };

    ShaderProgram() = default;
    void ListUniforms();
    void SetValue(const Uniform& uniform, const ShaderValue* value) const;
    static const Texture& BindTexture(const Uniform& uniform, const ShaderValue* value);

    unsigned _handle = 0;
    std::vector<Uniform> _uniforms;
    std::array<std::uint64_t, 4> _versions{~0ull, ~0ull, ~0ull, ~0ull}; // of the sources that it was last given
    std::uint64_t _textureKinds = 0;
};

} // namespace engine
