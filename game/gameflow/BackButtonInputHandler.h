#pragma once
// BackButtonInputHandler: the back key asks whether to leave the game, or in a ride whether to leave that. The menu's
// screens have ways back of their own.

#include "engine/scene/Component.h"
#include "game/foundation/updates/IManagedUpdatable.h"

#include <optional>
#include <string>

namespace gameflow {

class BackButtonInputHandler : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(BackButtonInputHandler, Component)

public:
    static engine::Ref<BackButtonInputHandler> GetInstance() { return _instance; }
    // Makes the one that outlives all scenes.
    static void Create();

    void ManagedUpdate(float deltaTime) override;
    void HandleBackButton();
    // A yes loads the scene with this build index, or else quits.
    void ShowExitConfirmation(std::string title, std::string message, std::optional<int> sceneIndex = {});

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();

    static inline engine::Ref<BackButtonInputHandler> _instance;
};

} // namespace gameflow
