#include "engine/render/Material.h"

#include "engine/core/Log.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderRehearsal.h"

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
    copy->_variants = _variants;
    copy->NoticeKeywords();
    return copy;
}

void Material::SetShader(std::shared_ptr<Shader> shader) {
    _shader = shader ? std::move(shader) : Shader::GetBroken();
    _variants = {};
    NoticeKeywords();
}

void Material::NoticeKeywords() {
    for (FoundVariant& found : _variants) {
        found.keywordsVersion = -1;
    }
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
    NoticeKeywords();
}

bool Material::Use(ShaderPass pass, const ShaderSources& values, DrawStyle style) const {
    FoundVariant& found = _variants[static_cast<std::size_t>(pass)];
    const int version = ShaderGlobals::GetKeywordsVersion() + ShaderProgram::edition; // both only grow
    if (found.keywordsVersion == version) {
        return ShaderRehearsal::Use(_shader, *found.variant, values, style);
    }
    ShaderVariant& wanted = _shader->FindVariant(_keywords, pass);
    if (ShaderRehearsal::Use(_shader, wanted, values, style)) {
        found = {&wanted, version};
        return true;
    }
    return found.variant && ShaderRehearsal::UseUntilReplaced(*found.variant, values, style);
}

} // namespace engine
