#include "engine/render/Shader.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/GraphicsCard.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderSource.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

// Nobody overlooks it, and it needs nothing that could be broken, too.
constexpr std::string_view brokenSource = R"(
layout(std140, binding = 0) uniform Frame { mat4 offsetToClip; };
#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 4) in vec4 instanceRow0;
layout(location = 5) in vec4 instanceRow1;
layout(location = 6) in vec4 instanceRow2;
void main() {
    vec4 place = vec4(vertexPosition, 1.0);
    gl_Position = offsetToClip * vec4(dot(instanceRow0, place), dot(instanceRow1, place), dot(instanceRow2, place), 1.0);
}
#else
layout(location = 0) out vec4 color;
void main() { color = vec4(1.0, 0.0, 1.0, 1.0); }
#endif
)";

std::map<std::string, std::shared_ptr<Shader>, std::less<>>& GetKnownShaders() {
    static std::map<std::string, std::shared_ptr<Shader>, std::less<>> shaders;
    return shaders;
}

} // namespace

Shader::~Shader() = default;

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
    auto& shaders = GetKnownShaders();
    if (const auto known = shaders.find(name); known != shaders.end()) {
        return known->second;
    }
    const std::filesystem::path path = Files::GetContentFolder() / "shaders" / (std::string(name) + ".glsl");
    const std::optional<std::string> text = Files::Read(path);
    std::shared_ptr<Shader> shader = text ? FromSource(std::string(name), *text) : nullptr;
    return shaders.emplace(name, std::move(shader)).first->second;
}

std::shared_ptr<Shader> Shader::FromSource(std::string name, std::string source) {
    std::shared_ptr<Shader> shader(new Shader);
    shader->_source = std::make_unique<const ShaderSource>(ShaderSource::Read(name + ".glsl", source));
    shader->_name = std::move(name);
    return shader;
}

std::shared_ptr<Shader> Shader::GetBroken() {
    static const std::shared_ptr<Shader> broken = FromSource("broken", std::string(brokenSource));
    return broken;
}

bool Shader::HasProperty(std::string_view name) const {
    return std::ranges::find(GetProperties(), name, &ShaderProperty::name) != GetProperties().end();
}

const std::vector<ShaderProperty>& Shader::GetProperties() const { return _source->properties; }
const KeywordSet& Shader::GetConditions() const { return _source->conditions; }

bool Shader::HasOwnShadow(const KeywordSet& materialKeywords) const {
    const KeywordSet& definitions = _source->definitions;
    return definitions.contains("CUTOUT") || definitions.contains("MOVES_VERTICES") ||
           definitions.contains("POSES_VERTICES") ||
           (materialKeywords.contains("CUTOUT") && _source->conditions.contains("CUTOUT"));
}

ShaderVariant& Shader::FindVariant(const KeywordSet& materialKeywords, ShaderPass pass) {
    static int edition = 0;
    if (std::exchange(edition, ShaderProgram::edition) != ShaderProgram::edition) {
        for (const auto& [name, shader] : GetKnownShaders()) {
            if (shader) {
                shader->ForgetPrograms(); // a ride's take up to a gigabyte
            }
        }
    }
    std::string definitions = pass == ShaderPass::Shadow ? "#define SHADOW_PASS\n" : "";
    const bool hasLight = pass == ShaderPass::Color; // neither weather nor lamps change the shape of a shadow
    for (const std::string& condition : _source->conditions) {
        if (materialKeywords.contains(condition) || (hasLight && ShaderGlobals::HasKeyword(condition))) {
            definitions += "#define " + condition + "\n";
        }
    }
    return FindVariant(definitions);
}

// Materials remember their variants.
void Shader::ForgetPrograms() {
    for (auto& [definitions, variant] : _variants) {
        variant.program = nullptr;
        variant.rehearsed.clear();
        variant.asked.clear();
    }
}

ShaderVariant& Shader::FindVariant(const std::string& definitions) {
    const auto [place, isNew] = _variants.try_emplace(definitions);
    if (isNew) {
        place->second.definitions = definitions;
    }
    return place->second;
}

std::unique_ptr<ShaderProgram> Shader::Compile(const std::string& definitions, std::string& error) const {
    return ShaderProgram::Compile(definitions, _source->text, error);
}

void Shader::Make(ShaderVariant& variant) {
    if (variant.program) {
        return;
    }
    std::string error;
    variant.program = Compile(variant.definitions, error);
    ++ShaderProgram::madeCount;
    ShaderProgram::lastMade = _name + "\n" + variant.definitions;
    if (variant.program) {
        variant.program->SetDefaults(_source->properties);
        return;
    }
    Log::Error("The shader " + _name + " doesn't compile: " + _source->ExplainLog(error));
    variant.program = ShaderProgram::Compile("", std::string(brokenSource), error);
    if (!variant.program) {
        throw std::runtime_error("this graphics card compiles no shaders: " + error);
    }
}

} // namespace engine
