#pragma once
// WindshieldRainProfiles: what rain has to know of the windscreen of a bus. All of it follows from how the bus is
// built.

#include "engine/scene/SceneObject.h"
#include "game/weatherfx/glass/MobileRainWiperMask.h"

#include <optional>
#include <string>
#include <vector>

namespace weatherfx {

struct WindshieldRainProfiles {
    struct Blade {
        std::string path; // below the bus
        engine::Vector3 innerLocal;
        engine::Vector3 tipLocal;
    };

    struct Profile {
        std::string windshieldPath;
        engine::Vector3 rigLocalPosition; // of the pane's middle, in the bus
        float planeWidth = 1.0f;
        float planeHeight = 1.0f;
        MobileRainWiperMask::Resolution resolution{1024, 512};
        MobileRainWiperMask::Resolution gridDimensions{44, 22};
        std::vector<Blade> blades;
    };

    // None for what has no windscreen.
    static std::optional<Profile> Find(engine::SceneObject& bus);

    // For small machines: so many texels wide at most, in the same shape.
    static MobileRainWiperMask::Resolution Limit(MobileRainWiperMask::Resolution resolution, int width);
};

} // namespace weatherfx
