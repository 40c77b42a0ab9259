#include "game/weatherfx/wet/WeatherManager.h"

#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"

#include <algorithm>

using engine::Clamp01;
using engine::ShaderGlobals;

namespace weatherfx {

COMPONENT_CODE(WeatherManager)

// Snow melts a little.
float WeatherManager::GetWetness() const { return std::max(Clamp01(rainAmount), 0.2f * Clamp01(snowAmount)); }

void WeatherManager::Publish() const {
    engine::ShaderValues& globals = ShaderGlobals::Get();
    globals.SetFloat("_RainAmount", Clamp01(rainAmount));
    globals.SetFloat("_Wetness", GetWetness());
    globals.SetFloat("_RippleStrength", std::max(rippleStrength, 0.0f));
    globals.SetFloat("_PuddleAmount", Clamp01(puddleAmount));
    globals.SetFloat("_SnowAmount", Clamp01(snowAmount));
    globals.SetFloat("_PuddleStyleRoad", static_cast<float>(roadPuddleStyle));
    globals.SetFloat("_PuddleStyleTerrain", static_cast<float>(terrainPuddleStyle));
    globals.SetVector("_VehicleRainFade",
                      engine::Vector4{vehicleBeadFadeNear, vehicleBeadFadeFar, vehicleStreakFadeFar, 0});
    globals.SetFloat("_BaseWetness", baseWetness ? baseWetnessLevel : 0.0f);
    globals.SetFloat("_WindshieldRainEnabled", 0.0f);
    globals.SetFloat("_ModTime", std::max(dropCycleTime, 0.1f));
    // Patches have a shader of their own: all the others together take too long for a ride.
    ShaderGlobals::SetKeyword("PUDDLE_STYLES",
                              roadPuddleStyle != PuddleStyle::Patchy || terrainPuddleStyle != PuddleStyle::Patchy);
}

void WeatherManager::SetRainImmediate(float amount) {
    rainAmount = Clamp01(amount);
    Publish();
}

void WeatherManager::WhenDisabled() {
    for (const char* name : {"_RainAmount", "_Wetness", "_SnowAmount"}) {
        ShaderGlobals::Get().Remove(name);
    }
}

} // namespace weatherfx
