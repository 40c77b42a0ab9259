#pragma once
// WheelSprayTiers: how much water wheels throw up, by the quality of the picture, and how it flies. Ranges are from and
// to. The one asset is content/WeatherFX/WheelSprayTiers.json.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Vector.h"

#include <string>
#include <vector>

namespace weatherfx {

class WheelSprayTiers : public engine::DataAsset {
    DATA_ASSET(WheelSprayTiers, DataAsset)

public:
    // Rates are pieces a second of one vehicle at full speed on a wet road; bursts come with each puddle.
    struct Tier {
        std::string label;
        float churnRate = 0.0f;  // mist at all wheels
        float throwRate = 0.0f;  // mist that the rear wheels throw back
        float wakeRate = 0.0f;   // mist behind the body
        float streakRate = 0.0f; // fast water behind the rear wheels
        float fanRate = 0.0f;    // and to the sides
        float sheetRate = 0.0f;  // water that stands beside a tyre
        float groundRate = 0.0f; // splashes on the road
        float dropRate = 0.0f;
        float burstPuffs = 0.0f;
        float burstStreaks = 0.0f;
        float burstSheets = 0.0f;
        float burstGround = 0.0f;
        float burstDrops = 0.0f;
        float puffSize = 0.0f;          // metres
        float puffLife = 0.0f;          // seconds
        float streakLife = 0.0f;        // seconds
        float alpha = 0.0f;             // 0..1
        int maxParticlesPerVehicle = 0; // of mist and streaks
        float aiDistance = 0.0f;        // metres from the eye, up to which others spray,
        int aiMaxVehicles = 0;          // and how many of them at once
        RECORD(Tier, label, churnRate, throwRate, wakeRate, streakRate, fanRate, sheetRate, groundRate, dropRate,
               burstPuffs, burstStreaks, burstSheets, burstGround, burstDrops, puffSize, puffLife, streakLife, alpha,
               maxParticlesPerVehicle, aiDistance, aiMaxVehicles)
    };

    float minSpeedKmh = 10.0f;
    float fullSpeedKmh = 100.0f;
    float amountPower = 1.6f;
    float puddleBoost = 0.4f;
    float rearAxleSpan = 1.7f; // metres: so near the last wheel all are rear ones

    // Of the vehicle for which the rates hold. Smaller ones throw up less.
    float refWheelRadius = 0.5f;
    float refTrackHalfWidth = 0.95f;
    float refBodyLength = 8.0f;
    float refBodyHeight = 3.2f;
    float twoTrackHalfWidth = 0.25f; // narrower ones have two wheels,
    float twoTrackScale = 0.5f;
    float twoTrackMinRate = 0.35f;
    float trafficFourWheelScale = 0.8f; // and others than the player's bus less than their size asks for
    float minVehicleScale = 0.12f;

    float burstEnterMask = 0.45f; // how much of a puddle is below a wheel that runs into it,
    float burstExitMask = 0.2f;   // and below one that has left it
    float burstDuration = 0.2f;   // seconds
    float burstRearScale = 1.4f;
    float burstLifeScale = 1.8f;
    float burstCarry = 0.2f; // share of the vehicle's speed

    float puffDrag = 2.5f;
    engine::Vector2 churnCarry{0.88f, 1.0f};
    engine::Vector2 throwCarry{0.72f, 0.92f};
    engine::Vector2 wakeCarry{0.85f, 0.98f};
    engine::Vector2 churnUp{0.1f, 0.5f}; // metres a second
    engine::Vector2 throwUp{0.2f, 0.9f};
    engine::Vector2 wakeUp{0.3f, 1.0f};
    engine::Vector2 churnOut{-0.2f, 0.6f};
    engine::Vector2 throwOut{0.8f, 6.0f}; // slow and fast
    engine::Vector2 wakeHeight{0.1f, 0.6f};
    float fanOutSpeed = 2.6f;
    float fanRearScale = 0.5f;
    float fanInwardShare = 0.25f;
    float sheetLife = 0.5f;
    float sheetAlpha = 1.0f;
    engine::Vector2 sheetLength{2.0f, 4.2f};    // metres, at full speed
    float sheetWidthScale = 3.0f;               // wheel radii
    engine::Vector2 sheetOpening{12.0f, 55.0f}; // degrees from the vehicle's way
    engine::Vector2 sheetRise{14.0f, 38.0f};    // degrees from the road
    engine::Vector2 sheetCarry{0.82f, 0.95f};
    engine::Vector2 sheetOut{1.0f, 2.5f}; // metres a second
    float groundLife = 0.3f;
    float groundSize = 1.6f;
    float groundAlpha = 0.7f;
    float dropLife = 0.45f;
    float dropSize = 0.07f;
    float dropAlpha = 0.9f;
    float nightAlphaScale = 0.35f; // mist that no lamp lights

    // From so many metres on a veil is drawn larger and denser: one would not see it.
    float farSizeStart = 20.0f;
    float farSizeMax = 2.5f;
    float farAlphaStart = 30.0f;
    float farAlphaEnd = 60.0f;
    float farAlphaGain = 0.35f;
    std::vector<Tier> tiers;

    FIELDS(minSpeedKmh, fullSpeedKmh, amountPower, puddleBoost, rearAxleSpan, refWheelRadius, refTrackHalfWidth,
           refBodyLength, refBodyHeight, twoTrackHalfWidth, twoTrackScale, twoTrackMinRate, trafficFourWheelScale,
           minVehicleScale, burstEnterMask, burstExitMask, burstDuration, burstRearScale, burstLifeScale, burstCarry,
           puffDrag, churnCarry, throwCarry, wakeCarry, churnUp, throwUp, wakeUp, churnOut, throwOut, wakeHeight,
           fanOutSpeed, fanRearScale, fanInwardShare, sheetLife, sheetAlpha, sheetLength, sheetWidthScale, sheetOpening,
           sheetRise, sheetCarry, sheetOut, groundLife, groundSize, groundAlpha, dropLife, dropSize, dropAlpha,
           nightAlphaScale, farSizeStart, farSizeMax, farAlphaStart, farAlphaEnd, farAlphaGain, tiers)

    static engine::Ref<WheelSprayTiers> GetActive();
    // The nearest one that there is; without any nothing sprays.
    Tier For(int qualityLevel) const;
};

} // namespace weatherfx
