#pragma once
// Cheaper ways to draw wet roads and the weather, for graphics cards that can't do more. Chosen before the first scene:
// each way takes shaders of its own.

#include <string_view>

namespace weatherfx {

// Roads alone.
class RoadShaderPath {
public:
    static inline bool LiteOnLowTier = false; // also where the player has chosen the lowest quality

    static void Init();
    static bool IsLegacyAppleGpu(std::string_view deviceName);
    static void SetLite(bool lite);
    static void ForceLite(); // stays
    static bool IsHardwareForced() { return _isHardwareForced; }

private:
    static inline bool _isHardwareForced = false;
    static inline bool _isForced = false;
};

// Roads and all else that gets wet.
class WeatherShaderPath {
public:
    static inline bool LiteOnLowTier = false;

    static void ResetStatics();
    static bool IsLite() { return _isForced || _isTierLite; }
    static void SetTierLite(bool lite);
    static void ForceLite(); // stays

private:
    static void Apply();

    static inline bool _isForced = false;
    static inline bool _isTierLite = false;
};

} // namespace weatherfx
