#pragma once
// WeatherManager: what rain does to roads, soil and paint, as shaders read it. Its values stand among the engine's
// global ones.

#include "engine/scene/Component.h"
#include "game/weatherfx/wet/RoadWaterSampler.h"

namespace weatherfx {

class WeatherManager : public engine::Component {
    COMPONENT(WeatherManager, Component)

public:
    static constexpr int executionOrder = -100;

    float rainAmount = 0.0f; // 0..1
    float rippleStrength = 1.0f;
    float puddleAmount = 1.0f;     // 0..1
    bool baseWetness = true;       // whether all is covered by a film
    float baseWetnessLevel = 0.6f; // 0..1, how thick
    PuddleStyle roadPuddleStyle = PuddleStyle::Patchy;
    PuddleStyle terrainPuddleStyle = PuddleStyle::Patchy;
    float vehicleBeadFadeNear = 15.0f; // metres from the eye; from there on fewer drops show on paint,
    float vehicleBeadFadeFar = 30.0f;  // and from here on none
    float vehicleStreakFadeFar = 40.0f;
    float snowAmount = 0.0f;    // 0..1
    float dropCycleTime = 8.0f; // seconds in which ten drops fall on each place of a puddle

    FIELDS(rainAmount, rippleStrength, puddleAmount, baseWetness, baseWetnessLevel, roadPuddleStyle, terrainPuddleStyle,
           vehicleBeadFadeNear, vehicleBeadFadeFar, vehicleStreakFadeFar, snowAmount, dropCycleTime)

    float GetWetness() const; // 0..1
    void Publish() const;
    void SetRainImmediate(float amount);

private:
    void WhenEnabled() { Publish(); }
    void WhenDisabled();
    void EachFrame() { Publish(); }
};

} // namespace weatherfx
