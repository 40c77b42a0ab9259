#pragma once
// VehicleWheelSplash: the water that the wheels of one vehicle throw up on a wet road: mist, streaks and drops, and
// more of all in puddles. WheelSplashDriver gives it to vehicles and drives it.

#include "engine/physics/Body.h"
#include "engine/render/Particles.h"
#include "engine/vehicle/VehicleWheel.h"
#include "game/weatherfx/spray/WheelSprayTiers.h"
#include "game/weatherfx/wet/RoadWaterSampler.h"

#include <vector>

namespace weatherfx {

class VehicleWheelSplash : public engine::Component {
    COMPONENT(VehicleWheelSplash, Component)

public:
    // False takes it from all.
    static inline bool ShipInBuilds = true;
    static inline float TierScale = 1.0f; // 0 silences all
    static inline float LightAlpha = 1.0f;
    static void UseTier(int qualityLevel);
    static const WheelSprayTiers::Tier& GetTier() { return _tier; }

    float cullDistance = 70.0f; // metres from the eye
    FIELDS(cullDistance)

    bool IsTraffic() const { return _isTraffic; }
    std::size_t CountParticles() const;
    // Without `emitAllowed` it only keeps track of where it is.
    void Tick(const engine::Vector3* eye, bool emitAllowed = true);

private:
    struct Wheel {
        engine::Ref<engine::VehicleWheel> controller; // none for traffic
        engine::Vector3 mount;                        // its middle, in the vehicle's space
        float radius = 0.45f;
        float side = 1.0f; // 1 on the right
        bool rear = false;
        engine::Vector3 prevContact;
        bool hasPrev = false;
        WaterSample water;
        bool inPuddle = false;
        float burst = 0.0f;  // what is left of one
        float smooth = 0.0f; // how much it throws up, 0..1
    };

    // What is the same for all wheels in one frame.
    struct Frame {
        const WheelSprayTiers& asset;
        float time;
        engine::Vector3 velocity; // along the ground
        engine::Vector3 forward;
        engine::Vector3 right;
        float speed; // 0..1
        float drive;
        float size; // of mist and streaks, to that of the largest vehicle
        engine::Color color;
    };

    void WhenEnabled();
    void WhenDisabled();
    void FindWheels(const WheelSprayTiers& asset);
    void Measure(const WheelSprayTiers& asset);
    void BuildLayers(const WheelSprayTiers& asset);
    void TrackVelocity(float time);
    void ResetEmission();
    void TickWheel(Wheel& wheel, const Frame& frame);
    void SpendBurst(Wheel& wheel, const Frame& frame, engine::Vector3 contact, engine::Vector3 outward);
    void EmitAround(const Wheel& wheel, const Frame& frame, engine::Vector3 contact, engine::Vector3 outward);
    void EmitBehind(const Wheel& wheel, const Frame& frame, engine::Vector3 contact, engine::Vector3 outward);
    void EmitSheets(const Wheel& wheel, const Frame& frame, engine::Vector3 contact, engine::Vector3 outward,
                    float count);
    void EmitGround(const Wheel& wheel, const Frame& frame, engine::Vector3 contact, engine::Vector3 outward,
                    float count);
    void EmitDrops(const Frame& frame, engine::Vector3 contact, engine::Vector3 outward, float count, float speed);
    void EmitWake(const Frame& frame, float drive);
    // Drawn out behind what throws it up. Its life and size are shares of the usual ones.
    void EmitMist(const Frame& frame, engine::Particles::Start mist);
    // On average so many, a whole number each time.
    static int Roll(float count);
    bool HasRoom() const;

    std::vector<Wheel> _wheels; // all made at run time
    bool _isTraffic = false;
    int _rearCount = 0;
    engine::Ref<engine::Body> _body;
    engine::Vector3 _lastPosition;
    bool _hasLastPosition = false;
    engine::Vector3 _velocity;
    float _back = 0.0f, _halfWidth = 1.0f; // of the body
    float _sizeK = 1.0f, _rateK = 1.0f, _liftK = 1.0f, _wakeK = 1.0f;
    engine::Ref<engine::Particles> _puffs, _streaks, _sheets, _ground, _drops;

    static inline WheelSprayTiers::Tier _tier;
};

} // namespace weatherfx
