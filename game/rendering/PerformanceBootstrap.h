#pragma once
// PerformanceBootstrap: brings the quality that the player has chosen to the engine: at the start, and at once when he
// changes it. Whatever quality he has, he sees as far and meets as many people, and the bus drives the same.

#include "game/foundation/settings/SettingsSaveData.h"

namespace rendering {

using foundation::DeviceCategory;
using foundation::QualityPreset;

class PerformanceBootstrap {
public:
    // Before the first scene.
    static void Boot();

    // Takes no more than the category allows.
    static void Apply(DeviceCategory category, QualityPreset preset);
    static void ApplyGlobalSettings(QualityPreset preset);
    // Those that the player has switched on, as far as his quality lets them reach.
    static void ApplyShadows();
    // From inside a bus one sees the shade in it, and little of that outside.
    static void SetInteriorView(bool isInside);
    static bool IsMainLightShadowsActive() { return _mainLightShadowsActive; }

    static bool ReflectionsAllowed();
    static void ApplyReflections();

    // Scales the distances at which details go.
    static float LodBias(QualityPreset preset);

private:
    static inline QualityPreset _preset = QualityPreset::High;
    static inline DeviceCategory _category = DeviceCategory::Mid;
    static inline bool _mainLightShadowsActive = true;
    static inline bool _isInteriorView = false;
};

} // namespace rendering
