#pragma once
// TunedMaterials: materials of a scene that somebody tunes. They are shared with all other scenes: when he goes they
// are as they were.

#include "engine/render/Material.h"

#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace weatherfx {

class TunedMaterials {
public:
    TunedMaterials() = default;
    TunedMaterials(const TunedMaterials&) = delete;
    TunedMaterials& operator=(const TunedMaterials&) = delete;
    ~TunedMaterials() { Release(); }

    // All that are seen in the scene and have one of these properties. Keeps those that it has.
    void Find(std::initializer_list<std::string_view> properties);
    bool IsEmpty() const { return _materials.empty(); }
    const std::vector<std::shared_ptr<engine::Material>>& Get() const { return _materials; }

    // On each that has the property.
    void Set(const std::string& property, float value);
    // Of the first that has it; 0 when none does.
    float Read(std::string_view property) const;
    static float Read(const engine::Material& material, std::string_view property);

    void Release();

private:
    std::vector<std::shared_ptr<engine::Material>> _materials;
    std::map<std::pair<engine::Material*, std::string>, std::optional<float>> _before;
};

} // namespace weatherfx
