#include "game/world/lamps/LightBeam.h"

#include "engine/render/Light.h"

namespace world {

using engine::Ref;

COMPONENT_CODE(LightBeam)

static std::vector<Ref<LightBeam>>& GetBeams() {
    static std::vector<Ref<LightBeam>> beams;
    return beams;
}

const std::vector<Ref<LightBeam>>& LightBeam::GetAll() { return GetBeams(); }

void LightBeam::WhenEnabled() { GetBeams().emplace_back(this); }

void LightBeam::WhenDisabled() { std::erase(GetBeams(), Ref<LightBeam>(this)); }

bool LightBeam::IsLit() const {
    const Ref<engine::Light> light = GetComponent<engine::Light>();
    return !light || (light->IsActiveAndEnabled() && light->intensity > 0.0f);
}

} // namespace world
