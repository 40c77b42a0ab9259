#include "game/street/StreetNight.h"

#include "engine/render/Light.h"
#include "game/world/lamps/Night.h"

namespace street {

void LightStreet(engine::SceneObject& street, engine::VehicleLights& bus, float hour) {
    world::ShowHour(hour);
    const bool isDark = world::GetNight(hour) > 0.3f;
    for (const engine::Ref<engine::Light>& lamp :
         street.FindChild("Furniture")->GetComponentsInChildren<engine::Light>()) {
        lamp->SetEnabled(isDark);
    }
    bus.lowBeams.SetOn(isDark);
    bus.cabinLights.SetOn(isDark);
}

} // namespace street
