/*
 * Sets the sky to an hour, then switches the lamps under "Furniture", the low beams and the cabin
 * lights of the bus together, all by one threshold of darkness.
 */
#include "game/street/StreetNight.h"

#include "engine/render/Light.h"
#include "game/sky/Night.h"
#include "game/sky/WeatherBridge.h"

namespace street {

void LightStreet(engine::SceneObject& street, engine::VehicleLights& bus, float hour) {
    sky::WeatherBridge::SetTimeOfDay(hour);
    const bool isDark = sky::GetNight(hour) > 0.3f;
    for (const engine::Ref<engine::Light>& lamp :
         street.FindChild("Furniture")->GetComponentsInChildren<engine::Light>()) {
        lamp->SetEnabled(isDark);
    }
    bus.lowBeams.SetOn(isDark);
    bus.cabinLights.SetOn(isDark);
}

} // namespace street
