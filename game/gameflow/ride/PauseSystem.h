#pragma once
// PauseSystem: holds the ride while the player does something else, and leads out of it: back to the menu, unpaid, or
// to the same ride anew. The back key and the gamepad's start button pause it too, and let it go on.

#include "game/gameflow/ride/RideSystem.h"

namespace engine {
class CanvasGroup;
}

namespace gameflow {

class PauseMenu;

class PauseSystem : public RideSystem {
    COMPONENT(PauseSystem, RideSystem)

public:
    engine::Ref<PauseMenu> menu; // without one the ride is held all the same
    FIELDS(menu)

    void Pause(); // nothing before the driver has taken over, and after the ride's end
    void GoOn();
    void OnPauseButtonClicked(); // pauses, and goes on at the next press
    bool IsPaused() const;
    void Reload();
    void Exit(); // to the menu

    engine::Event<> OnGivenUp; // nobody will go on with this ride

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;

private:
    void LeaveMenu();
    void ShowWhatIsSet(bool isSetting);
    void Rescue();
    void Ask(const char* question, const char* loss, void (PauseSystem::*whenYes)());
    void AskToStartAgain();
    void AskToGiveUp();
    void GiveUp();
    void ReturnCertificate();

    bool _isSetting = false;
};

} // namespace gameflow
