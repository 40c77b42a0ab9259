#pragma once
// StopPoint: the box on the ground in which a bus is to halt. It says when the player's bus comes, how well it stands
// while it is there, and when it has left; a chime tells the driver that he may halt here. StopPointHighlight, beside
// it, paints it.
//
// A ride has one, which is moved from stand to stand.

#include "engine/core/Event.h"
#include "engine/render/MeshRenderer.h"
#include "game/facilities/stops/MissedBox.h"

namespace engine {
class VehicleController;
}

namespace facilities {

class StopPoint : public engine::Component {
    COMPONENT(StopPoint, Component)

public:
    engine::Vector2 _size{3.4f, 13.0f}; // metres, across and along
    float _enterRadius = 15.5f;
    float _exitRadius = 16.13f; // farther out, so that nobody hovers on the edge
    float _lateralWeight = 0.4f;
    float _longitudinalWeight = 0.2f;
    float _headingWeight = 0.4f;
    FIELDS(_size, _enterRadius, _exitRadius, _lateralWeight, _longitudinalWeight, _headingWeight)

    // At this accuracy and above a bus stands in the box.
    static constexpr float wellParked = 0.5f;

    // Before the ride has begun the box sees nobody.
    void Initialize(engine::Ref<engine::VehicleController> vehicle) { _vehicle = vehicle; }
    float GetLastParkingAccuracy() const { return _lastParkingAccuracy; } // 0..1

    engine::Event<> OnTaken;               // by another stop: who has had it lets go
    engine::Event<> OnStopPointPosUpdated; // it was moved
    engine::Event<engine::SceneObject&> OnIntersectionEnter;
    engine::Event<engine::SceneObject&, float /*accuracy*/> OnIntersectionUpdate; // each frame; 0 as it leaves
    engine::Event<engine::SceneObject&> OnIntersectionExit;

    // Raised by the stand that has the box.
    engine::Event<> OnParkedDoorsOpened;
    engine::Event<> OnDoorsClosedMid;
    engine::Event<> OnAllPassengersIn;

private:
    void EachFrame();
    float MeasureAccuracy(const engine::SceneObject& bus) const;

    engine::Ref<engine::VehicleController> _vehicle;
    float _lastParkingAccuracy = 0.0f;
    bool _isTriggered = false;   // the bus is inside
    bool _isStopNoticed = false; // it has come to rest here; the driver has heard so
};

// Yellow while it waits for a bus, green while one stands well in it, red when its doors closed too early. A driver who
// halts beside it hears what to do, and sees an arrow over it if it lies before him.
class StopPointHighlight : public engine::Component {
    COMPONENT(StopPointHighlight, Component)

public:
    using RequiredComponents = engine::ComponentList<StopPoint>;

private:
    void WhenEnabled();
    void WhenDisabled();
    void Reset();
    void EachFrame();
    void ShowDoorsOpen();
    void ShowDoorsClosedMid();
    void Hide();
    void CallToBox(const engine::VehicleController& bus, bool isWellParked);
    void ShowArrow(bool isShown);

    engine::Ref<engine::MeshRenderer> _renderer;
    engine::Ref<engine::SceneObject> _arrow;
    MissedBox _missedBox;
    bool _hasRolled = false; // since it was put there
    bool _hasOpenedDoorOnce = false;
};

} // namespace facilities
