#include "engine/render/ShaderProgram.h"

#include "engine/render/GraphicsCard.h"

#include <epoxy/gl.h>

#include <algorithm>

namespace engine {

namespace {

// The last unit is where textures are changed.
constexpr int unitCount = 15;

constexpr std::string_view smallPrefix = R"(#version 310 es
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DArray;
precision highp sampler2DShadow;
precision highp samplerCube;
)";

// Of this thread's connection to the graphics card.
thread_local const ShaderProgram* currentProgram = nullptr;
thread_local std::array<unsigned, unitCount> boundTextures{};

unsigned CompileStage(GLenum stage, const std::string& definitions, const std::string& source, std::string& error) {
    std::string text(GraphicsCard::IsDesktop() ? "#version 430 core\n" : smallPrefix);
    text += stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n";
    text += definitions;
    text += source;
    const char* start = text.c_str();
    const unsigned shader = glCreateShader(stage);
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (isGood) {
        return shader;
    }
    char log[4096] = {};
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    error = log;
    glDeleteShader(shader);
    return 0;
}

unsigned Link(unsigned vertexStage, unsigned fragmentStage, std::string& error) {
    const unsigned program = glCreateProgram();
    glAttachShader(program, vertexStage);
    glAttachShader(program, fragmentStage);
    glLinkProgram(program);
    glDetachShader(program, vertexStage); // else it keeps both of them in memory
    glDetachShader(program, fragmentStage);
    GLint isGood = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isGood);
    if (isGood) {
        return program;
    }
    char log[4096] = {};
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    error = log;
    glDeleteProgram(program);
    return 0;
}

bool IsTexture(GLenum type) {
    return type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_ARRAY || type == GL_SAMPLER_CUBE ||
           type == GL_SAMPLER_2D_SHADOW;
}

// What a texture property reads that has none: black, and no shadow. Several threads draw with them.
struct MissingTextures {
    std::shared_ptr<Texture> plain = Make({});
    std::shared_ptr<Texture> array = Make({.layers = 2});
    std::shared_ptr<Texture> cube = Make({.isCube = true});
    std::shared_ptr<Texture> shadow = Texture::Create(1, 1, {.format = TextureFormat::Depth, .hasMips = false});

    MissingTextures() {
        const std::uint32_t farthest = ~0u;
        shadow->UploadRaw(std::as_bytes(std::span(&farthest, 1)));
        glActiveTexture(GL_TEXTURE15);
        glBindTexture(GL_TEXTURE_2D, shadow->GetHandle());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    }

    static std::shared_ptr<Texture> Make(TextureSettings settings) {
        settings.hasMips = false;
        std::shared_ptr<Texture> texture = Texture::Create(1, 1, settings);
        for (int layer = 0; layer < texture->GetLayerCount(); ++layer) {
            texture->Upload(Picture::Filled(1, 1, Color::Black()), layer);
        }
        texture->GetHandle();
        return texture;
    }
};

const Texture& GetMissingTexture(GLenum type) {
    static const MissingTextures missing;
    switch (type) {
    case GL_SAMPLER_2D_ARRAY:
        return *missing.array;
    case GL_SAMPLER_CUBE:
        return *missing.cube;
    case GL_SAMPLER_2D_SHADOW:
        return *missing.shadow;
    default:
        return *missing.plain;
    }
}

bool Fits(GLenum type, const Texture& texture) {
    switch (type) {
    case GL_SAMPLER_2D_ARRAY:
        return texture.GetTarget() == GL_TEXTURE_2D_ARRAY;
    case GL_SAMPLER_CUBE:
        return texture.GetTarget() == GL_TEXTURE_CUBE_MAP;
    case GL_SAMPLER_2D_SHADOW:
        return IsDepth(texture.GetSettings().format);
    default:
        return texture.GetTarget() == GL_TEXTURE_2D;
    }
}

struct NumberOf {
    Vector4 operator()(float value) const { return {value, 0, 0, 0}; }

    Vector4 operator()(int value) const { return {static_cast<float>(value), 0, 0, 0}; }

    Vector4 operator()(const Vector4& value) const { return value; }

    Vector4 operator()(const std::vector<Vector4>& values) const { return values.empty() ? Vector4{} : values[0]; }

    template <class T>
    Vector4 operator()(const T&) const {
        return {};
    }
};

} // namespace

std::unique_ptr<ShaderProgram> ShaderProgram::Compile(const std::string& definitions, const std::string& source,
                                                      std::string& error) {
    const unsigned vertexStage = CompileStage(GL_VERTEX_SHADER, definitions, source, error);
    const unsigned fragmentStage = vertexStage ? CompileStage(GL_FRAGMENT_SHADER, definitions, source, error) : 0;
    const unsigned program = fragmentStage ? Link(vertexStage, fragmentStage, error) : 0;
    glDeleteShader(vertexStage);
    glDeleteShader(fragmentStage);
    if (!program) {
        return nullptr;
    }
    std::unique_ptr<ShaderProgram> made(new ShaderProgram);
    made->_handle = program;
    made->ListUniforms();
    return made;
}

ShaderProgram::~ShaderProgram() {
    GraphicsCard::Drop(GraphicsCard::Kind::Program, _handle);
    currentProgram = currentProgram == this ? nullptr : currentProgram;
}

void ShaderProgram::ForgetBound() {
    currentProgram = nullptr;
    boundTextures.fill(0);
}

void ShaderProgram::ListUniforms() {
    GLint count = 0;
    glGetProgramiv(_handle, GL_ACTIVE_UNIFORMS, &count);
    int textureCount = 0;
    glUseProgram(_handle);
    currentProgram = nullptr;
    for (GLint i = 0; i < count; ++i) {
        char name[128];
        GLsizei length = 0;
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(_handle, static_cast<GLuint>(i), sizeof name, &length, &size, &type, name);
        const int location = glGetUniformLocation(_handle, name);
        if (location < 0) {
            continue; // part of a block
        }
        const std::string_view text(name, static_cast<std::size_t>(length));
        const int unit = IsTexture(type) && textureCount < unitCount ? textureCount++ : -1;
        if (unit >= 0) {
            glUniform1i(location, unit);
        }
        _uniforms.push_back({ShaderName(text.substr(0, text.find('['))), location, type, size, unit, nullptr});
    }
}

void ShaderProgram::SetDefaults(const std::vector<ShaderProperty>& properties) {
    for (Uniform& uniform : _uniforms) {
        const auto property = std::ranges::find(properties, uniform.name.GetText(), &ShaderProperty::name);
        uniform.defaultValue = property == properties.end() ? nullptr : &property->defaultValue;
    }
}

const ShaderValue* ShaderProgram::FindValue(const ShaderSources& sources, ShaderName name) {
    const ShaderValue* value = nullptr;
    for (std::size_t i = 0; i < sources.size() && !value; ++i) {
        value = sources[i] ? sources[i]->Find(name) : nullptr;
    }
    return value;
}

std::uint64_t ShaderProgram::Use(const ShaderSources& sources) {
    std::array<std::uint64_t, 4> versions{};
    for (std::size_t i = 0; i < sources.size(); ++i) {
        versions[i] = sources[i] ? sources[i]->GetVersion() : 0;
    }
    const bool hasSameValues = versions == _versions;
    if (currentProgram == this && hasSameValues) {
        return _textureKinds;
    }
    if (currentProgram != this) {
        glUseProgram(_handle);
        currentProgram = this;
    }
    _versions = versions;
    ++changeCount;
    _textureKinds = 0;
    for (const Uniform& uniform : _uniforms) {
        const bool isTexture = IsTexture(uniform.type);
        if (hasSameValues && !isTexture) {
            continue; // the program keeps them
        }
        const ShaderValue* value = FindValue(sources, uniform.name);
        value = value ? value : uniform.defaultValue;
        if (isTexture) {
            _textureKinds = _textureKinds * 0x100000001B3ull + BindTexture(uniform, value).GetKind();
        } else {
            SetValue(uniform, value);
        }
    }
    return _textureKinds;
}

const Texture& ShaderProgram::BindTexture(const Uniform& uniform, const ShaderValue* value) {
    const auto* held = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
    const bool isFitting = held && *held && Fits(uniform.type, **held);
    const Texture& texture = isFitting ? **held : GetMissingTexture(uniform.type);
    const unsigned handle = texture.GetHandle();
    if (uniform.unit < 0) {
        return texture;
    }
    unsigned& bound = boundTextures[static_cast<std::size_t>(uniform.unit)];
    if (bound != handle) {
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(uniform.unit));
        glBindTexture(texture.GetTarget(), handle);
        bound = handle;
    }
    return texture;
}

void ShaderProgram::SetValue(const Uniform& uniform, const ShaderValue* value) const {
    const auto* many = value ? std::get_if<std::vector<Vector4>>(value) : nullptr;
    if (uniform.type == GL_FLOAT_VEC4 && many && !many->empty()) {
        const int count = std::min(uniform.count, static_cast<int>(many->size()));
        glUniform4fv(uniform.location, count, &many->front().x);
        return;
    }
    if (uniform.type == GL_FLOAT_MAT4) {
        const auto* matrix = value ? std::get_if<Matrix4x4>(value) : nullptr;
        static constexpr std::array<float, 16> zeros{};
        glUniformMatrix4fv(uniform.location, 1, GL_FALSE, matrix ? matrix->m.data() : zeros.data());
        return;
    }
    const Vector4 number = value ? std::visit(NumberOf(), *value) : Vector4{};
    switch (uniform.type) {
    case GL_FLOAT:
        return glUniform1f(uniform.location, number.x);
    case GL_FLOAT_VEC2:
        return glUniform2f(uniform.location, number.x, number.y);
    case GL_FLOAT_VEC3:
        return glUniform3f(uniform.location, number.x, number.y, number.z);
    case GL_FLOAT_VEC4:
        return glUniform4f(uniform.location, number.x, number.y, number.z, number.w);
    case GL_INT:
    case GL_BOOL:
        return glUniform1i(uniform.location, TruncateToInt(number.x));
    case GL_UNSIGNED_INT:
        return glUniform1ui(uniform.location, static_cast<GLuint>(TruncateToInt(number.x)));
    default:
        return;
    }
}

} // namespace engine
