#include "game/weatherfx/lab/TunedMaterials.h"

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"

#include <algorithm>

using namespace engine;

namespace weatherfx {

void TunedMaterials::Find(std::initializer_list<std::string_view> properties) {
    if (!_materials.empty()) {
        return;
    }
    for (const Ref<MeshRenderer>& renderer : Scenes::FindAll<MeshRenderer>()) {
        for (const std::shared_ptr<Material>& material : renderer->materials) {
            const bool isWanted =
                material && std::ranges::any_of(properties, [&](auto name) { return material->HasProperty(name); });
            if (isWanted && std::ranges::find(_materials, material) == _materials.end()) {
                _materials.push_back(material);
            }
        }
    }
}

void TunedMaterials::Set(const std::string& property, float value) {
    for (const std::shared_ptr<Material>& material : _materials) {
        if (!material->HasProperty(property)) {
            continue;
        }
        const bool hadOne = material->values.Has(property);
        _before.try_emplace({material.get(), property},
                            hadOne ? std::optional(material->values.GetFloat(property)) : std::nullopt);
        material->values.SetFloat(property, value);
    }
}

float TunedMaterials::Read(const Material& material, std::string_view property) {
    if (material.values.Has(property)) {
        return material.values.GetFloat(property);
    }
    const std::vector<ShaderProperty>& all = material.GetShader()->GetProperties();
    const auto found = std::ranges::find(all, property, &ShaderProperty::name);
    const float* value = found != all.end() ? std::get_if<float>(&found->defaultValue) : nullptr;
    return value ? *value : 0.0f;
}

float TunedMaterials::Read(std::string_view property) const {
    const auto found = std::ranges::find_if(_materials, [&](const auto& each) { return each->HasProperty(property); });
    return found != _materials.end() ? Read(**found, property) : 0.0f;
}

void TunedMaterials::Release() {
    for (const auto& [where, value] : _before) {
        const auto& [material, property] = where;
        value ? material->values.SetFloat(property, *value) : material->values.Remove(property);
    }
    _before.clear();
    _materials.clear();
}

} // namespace weatherfx
