#pragma once
// PauseSystem: pauses the ride, leads back to the menu, and begins the ride anew.

#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class PauseSystem : public RideSystem {
    COMPONENT(PauseSystem, RideSystem)

public:
    void Pause();
    void Resume();
    void OnPauseButtonClicked(); // pauses, and goes on at the next press
    bool IsPaused() const;
    void Reload();
    void Exit(); // to the menu
};

} // namespace gameflow
