#include "game/world/dressing/Roof.h"

#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace world {

COMPONENT_CODE(Roof)

static std::vector<engine::Ref<Roof>>& GetRoofs() {
    static std::vector<engine::Ref<Roof>> roofs;
    return roofs;
}

const std::vector<engine::Ref<Roof>>& Roof::GetAll() { return GetRoofs(); }

static bool areHighHidden = false;

void Roof::WhenEnabled() {
    GetRoofs().emplace_back(this);
    Draw();
}

void Roof::WhenDisabled() { std::erase(GetRoofs(), engine::Ref<Roof>(this)); }

// Cameras ask many times a frame, and most roofs are far away.
bool Roof::Covers(engine::Vector3 place) const {
    const float reach = bounds.center.Length() + bounds.extents.Length();
    return Distance(GetObject().GetPosition(), place) < reach &&
           bounds.Contains(GetObject().InverseTransformPoint(place));
}

bool Roof::IsAbove(engine::Vector3 place) {
    return std::ranges::any_of(GetRoofs(), [place](const engine::Ref<Roof>& roof) { return roof->Covers(place); });
}

bool Roof::KeepsDry(engine::Vector3 place) {
    return std::ranges::any_of(GetRoofs(),
                               [place](const engine::Ref<Roof>& roof) { return !roof->isOpen && roof->Covers(place); });
}

bool Roof::LetsBusesPass() const {
    constexpr float lowest = 5.7f; // metres
    return bounds.GetMax().y > lowest;
}

engine::Ref<Roof> Roof::FindHigh(engine::Vector3 place, bool keepsCamerasLow) {
    const auto roof = std::ranges::find_if(GetRoofs(), [=](const engine::Ref<Roof>& each) {
        return each->LetsBusesPass() && (!keepsCamerasLow || !each->isOpen || each->isHigh) && each->Covers(place);
    });
    return roof != GetRoofs().end() ? *roof : nullptr;
}

void Roof::HideHigh(bool isHidden) {
    areHighHidden = isHidden;
    for (const engine::Ref<Roof>& roof : GetRoofs()) {
        roof->Draw();
    }
}

void Roof::Draw() {
    const bool isHidden = areHighHidden && LetsBusesPass() && !isOpen;
    for (const engine::Ref<engine::MeshRenderer>& renderer : GetObject().GetComponents<engine::MeshRenderer>()) {
        renderer->isForcedOff = isHidden;
    }
}

} // namespace world
