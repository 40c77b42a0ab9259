#pragma once
// ScreenSpaceReflections: whether the glass of vehicles mirrors what the picture shows around them, and not the sky
// alone. Only for the best machines.

#include "engine/render/Material.h"

#include <memory>
#include <span>

namespace weatherfx {

class ScreenSpaceReflections {
public:
    static bool IsEnabled() { return _enabled; }
    static void SetEnabled(bool enabled);

private:
    static inline bool _enabled = false;
};

class VehicleGlassSsr {
public:
    // Through the panes of his own bus the player looks out: from inside they mirror nothing that is outside.
    static void SetPlayerInterior(std::span<const std::shared_ptr<engine::Material>> glass, bool isInside);
};

} // namespace weatherfx
