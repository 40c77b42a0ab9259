#include "game/world/dressing/Roof.h"

#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace world {

COMPONENT_CODE(Roof)

static std::vector<engine::Ref<Roof>>& GetRoofs() {
    static std::vector<engine::Ref<Roof>> roofs;
    return roofs;
}

const std::vector<engine::Ref<Roof>>& Roof::GetAll() { return GetRoofs(); }

void Roof::WhenEnabled() { GetRoofs().emplace_back(this); }

void Roof::WhenDisabled() { std::erase(GetRoofs(), engine::Ref<Roof>(this)); }

bool Roof::IsAbove(engine::Vector3 place) {
    return std::ranges::any_of(GetRoofs(), [place](const engine::Ref<Roof>& roof) {
        return roof->bounds.Contains(roof->GetObject().InverseTransformPoint(place));
    });
}

} // namespace world
