#pragma once
// GameManager: the ride controller. It leads a ride from its start to its end; none outside a ride.

#include "engine/scene/Component.h"

namespace cameras {
class SimCameraLegacyBridge;
}

namespace gameflow {

GAME_ENUM(GameState, int, None, Initializing, WaitingForPlayerSpawnPosition, PlayerTruckPositionSet, CutScene,
          EngineStartWait, Playing, NavigateToFuelStation, NavigateToRestStop, RideCompleted,
          WaitingForPassengersBoarding)

class GameManager : public engine::Component {
    COMPONENT(GameManager, Component)

public:
    static constexpr int executionOrder = -1000;

    static void AnnounceStandIn();

    static engine::Ref<GameManager> GetInstance();

    engine::Ref<cameras::SimCameraLegacyBridge> rideCamera;

    GameState GetState() const { return _gameState; }
    void SetState(GameState state) { _gameState = state; }

    // A cutscene takes the screen, or gives it back.
    void SetCutsceneCamera(bool on);

    FIELDS(rideCamera)

private:
    void WhenCreated();

    GameState _gameState = GameState::None;
};

} // namespace gameflow
