#pragma once
// PerformanceBootstrap: brings the graphics that the player has chosen to the engine: at the start, and at once when he
// changes them.

#include "game/foundation/settings/SettingsSaveData.h"

namespace rendering {

class PerformanceBootstrap {
public:
    // Before the first scene. A new installation gets a choice that suits its machine.
    static void Start();

    static void Apply(const foundation::SettingsSaveData& settings);
};

} // namespace rendering
