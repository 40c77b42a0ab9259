#include "engine/render/Material.h"

#include "engine/core/Log.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderWarmUp.h"

namespace engine {

Material::Material(std::shared_ptr<Shader> shader, std::string name) : name(std::move(name)) {
    SetShader(std::move(shader));
}

std::shared_ptr<Material> Material::Create(std::string_view shaderName, std::string name) {
    std::shared_ptr<Shader> shader = Shader::Find(shaderName);
    if (!shader) {
        Log::Error("There is no shader \"" + std::string(shaderName) + "\" for the material \"" + name + "\".");
    }
    return std::make_shared<Material>(std::move(shader), std::move(name));
}

std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>(_shader, name);
    copy->values = values;
    copy->renderQueue = renderQueue;
    copy->isTwoSided = isTwoSided;
    copy->writesDepth = writesDepth;
    copy->castsShadow = castsShadow;
    copy->allowsInstancing = allowsInstancing;
    copy->_keywords = _keywords;
    copy->NoticeChanged();
    return copy;
}

void Material::SetShader(std::shared_ptr<Shader> shader) {
    _shader = shader ? std::move(shader) : Shader::GetBroken();
    NoticeChanged();
}

void Material::NoticeChanged() {
    _programs = {};
    ShaderWarmUp::Expect(_shader, _keywords);
    _hasOwnShadow = _shader->HasOwnShadow(_keywords);
}

bool Material::HasProperty(std::string_view property) const { return _shader->HasProperty(property); }

void Material::SetKeyword(std::string_view keyword, bool on) {
    if (HasKeyword(keyword) == on) {
        return;
    }
    if (on) {
        _keywords.emplace(keyword);
    } else {
        _keywords.erase(_keywords.find(keyword));
    }
    NoticeChanged();
}

ShaderProgram& Material::GetProgram(ShaderPass pass) const {
    FoundProgram& found = _programs[static_cast<std::size_t>(pass)];
    const int version = ShaderGlobals::GetKeywordsVersion() + ShaderProgram::edition; // both only grow
    if (!found.program || found.globalKeywordsVersion != version) {
        found = {&_shader->GetProgram(_keywords, pass), version};
    }
    return *found.program;
}

} // namespace engine
