#pragma once
// DeviceTierManager: how capable the machine is, and which quality the player has. A new installation gets one that its
// machine can draw.
//
//   if (DeviceTierManager::GetCurrentPreset() >= QualityPreset::High) ...
//
// Code that must act when the player chooses another one listens to SettingsSaveData::OnChanged: the answers here are
// new by then.

#include "game/foundation/settings/SettingsSaveData.h"

#include <string>
#include <string_view>

namespace foundation {

class DeviceTierManager {
public:
    // Before the first scene, and once the window has told what graphics card there is.
    static void Init();

    static DeviceCategory GetRecommendedCategory(); // by the hardware
    static DeviceCategory GetCurrentCategory();
    static QualityPreset GetCurrentPreset(); // what is drawn: on the weakest machines less than was chosen
    static int GetCurrentQualityLevelIndex() { return QualityLevelIndex(GetCurrentCategory(), GetCurrentPreset()); }
    // One number for both: 0 to 23.
    static int QualityLevelIndex(DeviceCategory category, QualityPreset preset) {
        return static_cast<int>(preset) + 4 * static_cast<int>(category);
    }

    // Frames a second.
    static int TargetFpsFor(DeviceCategory /*category*/) { return 30; }
    static QualityPreset MaxPresetFor(DeviceCategory category);
    static QualityPreset ClampPreset(DeviceCategory category, QualityPreset preset);
    static QualityPreset DefaultPresetFor(DeviceCategory category); // of a new installation
    // Glass and puddles that mirror what the picture shows: only for the best machines.
    static bool AllowsReflections(DeviceCategory category, QualityPreset preset) {
        return category == DeviceCategory::Flagship && preset == QualityPreset::Ultra;
    }

    // Memory in megabytes; that of the graphics card counts on desktops, its name on phones.
    static DeviceCategory Classify(int ramMB, int vramMB, std::string_view gpuName);
    // False for a card that nobody knows; `category` is a middling one then.
    static bool TryClassifyGpu(std::string_view name, DeviceCategory& category);

    // The player has chosen.
    static void OnPresetChanged(QualityPreset preset);

    // The machine in one line.
    static std::string Describe();

private:
    static void EnsureDetected();
    static void RefreshCurrent();

    static inline bool _detected = false;
    static inline DeviceCategory _recommended = DeviceCategory::Mid;
    static inline bool _hasCurrent = false;
    static inline DeviceCategory _currentCategory = DeviceCategory::Mid;
    static inline QualityPreset _currentPreset = QualityPreset::Mid;
};

} // namespace foundation
