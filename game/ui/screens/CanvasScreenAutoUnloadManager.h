#pragma once
// CanvasScreenAutoUnloadManager: has a controller look for unused screens now and then. It is made with the first
// screen and outlives scenes.

#include "engine/scene/Component.h"

namespace ui {

class CanvasScreenControllerSO;

class CanvasScreenAutoUnloadManager : public engine::Component {
    COMPONENT(CanvasScreenAutoUnloadManager, Component)

public:
    // In seconds of game time, so that no screen goes while the game is paused.
    void Initialize(engine::Ref<CanvasScreenControllerSO> screenController, float checkInterval);

private:
    void WhenDestroyed();
    engine::Routine CheckNowAndThen();

    engine::Ref<CanvasScreenControllerSO> _screenController;
    float _checkInterval = 30.0f;
    engine::RoutineRef _unloadCoroutine;
};

} // namespace ui
