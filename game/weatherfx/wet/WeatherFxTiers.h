#pragma once
// WeatherFxTiers: how much of the wet world is drawn, by the quality that the player has chosen.

#include <functional>
#include <limits>

namespace weatherfx {

class WeatherFxTiers {
public:
    struct Profile {
        bool Ripples; // rings of drops on water
        bool Reflect;
        float ReflLod; // how blurred wet ground mirrors
        int RainRippleRadius;
        int CollisionTaps;
        float DetailScale;
        bool VehicleBeads;   // drops on paint
        float RippleFadeFar; // metres
    };

    // 1 is middling, 2 high, all others the best.
    static Profile For(int qualityLevel);
    static void Apply(int qualityLevel);
    static void Disable(); // all stays dry
};

// Follows the player's choice while the sky is there.
class WeatherFxTierDriver {
public:
    static constexpr int MinQualityLevel = 1; // below it nothing gets wet
    static constexpr float CheckInterval = 0.5f;

    // The quality, 0..3. The sky's, unless somebody sets another source.
    static std::function<int()> TierProvider;

    WeatherFxTierDriver() { Refresh(); }
    ~WeatherFxTierDriver();
    WeatherFxTierDriver(const WeatherFxTierDriver&) = delete;
    WeatherFxTierDriver& operator=(const WeatherFxTierDriver&) = delete;

    void Tick(float deltaTime);
    void Refresh();

private:
    int _qualityLevel = std::numeric_limits<int>::min(); // none yet
    float _timer = 0.0f;
    bool _baked = false;
};

} // namespace weatherfx
