/*
 * Rumbles only while the vibration setting is on, with the amplitude held to 1..255 and scaled:
 * 255 gives 1.0, and 0 counts as 1.
 */
#include "game/services/platform/Haptics.h"

#include "engine/input/Input.h"
#include "game/foundation/settings/SettingsSaveData.h"

#include <algorithm>

namespace services {

void Haptics::LightTap(std::int64_t milliseconds, int amplitude) {
    if (foundation::SettingsSaveData::Instance()->vibration) {
        engine::Input::Rumble(static_cast<float>(std::clamp(amplitude, 1, 255)) / 255.0f, milliseconds);
    }
}

} // namespace services
