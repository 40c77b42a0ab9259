#pragma once
// Lamps of a vehicle and the groups in which they are switched.

#include "engine/render/Material.h"
#include "engine/scene/Component.h"

#include <memory>
#include <vector>

namespace engine {

class Light;
class MeshRenderer;

class VehicleController;

// One lamp, or several that always shine together: glass that glows, and for head lamps beams that fall on the road.
class VehicleLamp : public Component {
    COMPONENT(VehicleLamp, Component)

public:
    std::shared_ptr<Material> glass; // of the shader "lamp", and of this vehicle alone
    std::vector<Ref<Light>> beams;
    std::vector<Ref<MeshRenderer>> halos;
    Color haloLight; // fully on; its alpha is metres across

    // 0 dark, 1 fully on. A lamp that stands in several groups shows the brightest.
    void SetLevel(const void* group, float level);
    float GetLevel() const;

    FIELDS(glass, beams, halos, haloLight)

private:
    void Show();

    std::vector<std::pair<const void*, float>> _levels;
};

// Shines only when it is switched on and has power.
class LightGroup {
public:
    std::vector<Ref<VehicleLamp>> lamps;
    RECORD(LightGroup, lamps)

    bool IsOn() const { return _isOn; }
    void SetOn(bool on);
    void Toggle() { SetOn(!_isOn); }
    void SetPowered(bool powered);
    bool IsLit() const { return _isOn && _isPowered; }

    // A weak glow while the group is off: parking and day-running lights.
    void SetIdleLevel(float level);

private:
    void Update();

    bool _isOn = false;
    bool _isPowered = true;
    float _idleLevel = 0.0f;
};

// As the driver sets them.
GAME_ENUM(IndicatorState, int, None, Left, Right, Hazard)

// Switches the groups as the driver and the vehicle ask for it.
class VehicleLights : public Component {
    COMPONENT(VehicleLights, Component)

public:
    static constexpr bool isOnePerObject = true;

    LightGroup brakeLights; // glow weakly with the low beams, as tail lights
    LightGroup lowBeams;
    LightGroup highBeams;
    LightGroup reverseLights;
    LightGroup leftBlinkers;
    LightGroup rightBlinkers;
    LightGroup cabinLights;

    float idleLevel = 0.0f; // at which head and rear lamps glow by day while they have power

    FIELDS(brakeLights, lowBeams, highBeams, reverseLights, leftBlinkers, rightBlinkers, cabinLights, idleLevel)

    // To low beam, high beam, and off again.
    void SwitchHeadLights();

    IndicatorState GetIndicators() const { return _indicators; }
    void SetIndicators(IndicatorState state);
    bool BlinksLeft() const { return _indicators == IndicatorState::Left; }
    bool BlinksRight() const { return _indicators == IndicatorState::Right; }
    bool AreHazardLightsOn() const { return _indicators == IndicatorState::Hazard; }
    // After a turn. Hazard lights stay on.
    void StopBlinking();

private:
    void WhenStarted();
    void EachFrame();
    void Blink();

    Ref<VehicleController> _vehicle;
    IndicatorState _indicators = IndicatorState::None;
    float _blinkTime = 0.0f;
};

} // namespace engine
