#pragma once
// OpenCloseGate: a gate that opens as the player's bus comes near, and closes behind it. The controller stands on the
// root of a tile and knows all that are there.
//
//   controller.Init(bus);                                     // for all of the tile
//   depot.GetComponentInChildren<OpenCloseGateAnim>(true)->OnOpened.Add(...);   // the first time only

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

#include <vector>

namespace facilities {

// Gate: its parts slide. Poll: they turn.
GAME_ENUM(FactoryGateType, int, Gate, Poll)
GAME_ENUM(GateOpenState, int, Open, Close)

struct FactoryGateData {
    engine::Ref<engine::SceneObject> gateTransform;
    engine::Vector3 openPosition, closePosition; // in its parent's space
    engine::Vector3 openRotation, closeRotation; // degrees
    RECORD(FactoryGateData, gateTransform, openPosition, closePosition, openRotation, closeRotation)
};

class OpenCloseGateAnim : public engine::Component {
    COMPONENT(OpenCloseGateAnim, Component)

public:
    engine::Ref<engine::SceneObject> _checkPoint; // its distance to the bus decides
    FactoryGateType _factoryGateType = FactoryGateType::Gate;
    float speed = 10.0f; // seconds that it takes
    std::vector<FactoryGateData> factoryGateDatas;
    FIELDS(_checkPoint, _factoryGateType, speed, factoryGateDatas)

    void Initialize(engine::Ref<engine::SceneObject> vehicle) { _vehicle = vehicle; }
    GateOpenState GetState() const { return _gateOpenState; }

    engine::Event<> OnOpened; // the first time, before it moves

private:
    void EachFrame();
    void Open();
    void Move();

    engine::Ref<engine::SceneObject> _vehicle;
    GateOpenState _gateOpenState = GateOpenState::Close;
    bool _isFirstTimeOpen = true;
    float _openness = 0.0f; // 0..1
};

class OpenCloseGateController : public engine::Component {
    COMPONENT(OpenCloseGateController, Component)

public:
    engine::Ref<engine::SceneObject> _container; // the tile's gates lie below it
    FIELDS(_container)

    void Init(engine::Ref<engine::SceneObject> target);
    const std::vector<engine::Ref<OpenCloseGateAnim>>& GetGates() const { return openCloseAnimations; }

private:
    std::vector<engine::Ref<OpenCloseGateAnim>> openCloseAnimations;
};

} // namespace facilities
