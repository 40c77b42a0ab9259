#include "game/street/StreetNight.h"

#include "engine/maths/Maths.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/SceneLighting.h"

#include <algorithm>

namespace street {

namespace {

// 0 by day, 1 at night; lamps come on one after the other while it gets dark.
float GetNight(float hour) {
    const float evening = engine::SmoothStep(0, 1, (hour - 17.9f) / 0.7f);
    const float morning = engine::SmoothStep(0, 1, (6.3f - hour) / 0.7f);
    return std::max(evening, morning);
}

} // namespace

void LightStreet(engine::SceneObject& street, engine::VehicleLights& bus, float hour) {
    engine::SceneLighting::Get() = engine::SceneLighting::ForHour(hour);
    const float night = GetNight(hour);
    const bool isDark = night > 0.3f;
    engine::ShaderGlobals::Get().SetFloat("_Night", night);
    for (const engine::Ref<engine::Light>& lamp :
         street.FindChild("Furniture")->GetComponentsInChildren<engine::Light>()) {
        lamp->SetEnabled(isDark);
    }
    bus.lowBeams.SetOn(isDark);
    bus.cabinLights.SetOn(isDark);
}

} // namespace street
