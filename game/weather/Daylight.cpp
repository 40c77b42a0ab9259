#include "game/weather/Daylight.h"

#include "game/ai_vehicles/VehicleAiAmbient.h"
#include "game/world/lamps/Night.h"

namespace weather {

void ShowHour(float hour) {
    constexpr float dark = 0.3f;
    world::ShowHour(hour);
    ai_vehicles::VehicleAiAmbient::NightMode = world::GetNight(hour) > dark;
}

} // namespace weather
