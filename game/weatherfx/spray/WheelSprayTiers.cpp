#include "game/weatherfx/spray/WheelSprayTiers.h"

#include "engine/assets/Resources.h"
#include "engine/maths/Maths.h"

namespace weatherfx {

DATA_ASSET_CODE(WheelSprayTiers)

engine::Ref<WheelSprayTiers> WheelSprayTiers::GetActive() {
    return engine::Resources::Load<WheelSprayTiers>("WeatherFX/WheelSprayTiers");
}

WheelSprayTiers::Tier WheelSprayTiers::For(int qualityLevel) const {
    return tiers.empty()
               ? Tier()
               : tiers[static_cast<std::size_t>(engine::Clamp(qualityLevel, 0, static_cast<int>(tiers.size()) - 1))];
}

} // namespace weatherfx
