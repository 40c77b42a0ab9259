#pragma once
// WeightTollController: the weighbridges of a ride. A bus that halts on one is weighed, once a ride.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {
class VehicleController;
class WorldLabel;
} // namespace engine

namespace facilities {

class StopMarker;
class WeightCheckMenu;

// A plate in the road on which a bus halts, and a display that shows what it weighs.
class WeightTollItem : public engine::Component {
    COMPONENT(WeightTollItem, Component)

public:
    static constexpr float weight = 3000.0f; // kg, of every bus

    engine::Ref<StopMarker> weightTollStopMarker;
    engine::Ref<engine::WorldLabel> display;
    FIELDS(weightTollStopMarker, display)

private:
    void EachFrame();

    float _shown = 0.0f; // kg
};

class WeightTollController : public engine::Component {
    COMPONENT(WeightTollController, Component)

public:
    engine::Ref<WeightCheckMenu> weightTollMenu;
    FIELDS(weightTollMenu)

    // The bridges of a tile that has come. Twice is as once.
    void Initialize(const engine::SceneObject& tile, engine::Ref<engine::VehicleController> player);

    float GetWeightTollPayments() const { return _weightTollPayments; }
    // What was paid before the ride was left.
    void Resume(float payments) { _weightTollPayments = payments; }

    engine::Event<> OnPaid;
    engine::Event<> OnReapearingForWeightCheck; // with a certificate
    engine::Event<StopMarker&> OnPutAside;      // the player wants none on this bridge

private:
    void WhenCreated();
    void EachFrame();
    void OnStopStoppedAtWeightToll(StopMarker& marker);
    void PutAside();
    void HandlePaid(float total);
    void GrantCertificate();

    std::vector<engine::Ref<WeightTollItem>> weightTollItems;
    engine::Ref<StopMarker> currentStopMarker;
    float _weightTollPayments = 0.0f;
};

// All weighbridges of tiles weigh from now on.
void RegisterWeighbridges();

} // namespace facilities
