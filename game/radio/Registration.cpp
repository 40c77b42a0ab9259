#include "game/foundation/Registration.h"
#include "game/radio/RadioController.h"
#include "game/radio/bar/RadioControllerUI.h"
#include "game/radio/settings/RadioTab.h"
#include "game/vehicle/hud/RideHud.h"

namespace radio {

static void AddToRides() {
    [[maybe_unused]] static const engine::Token listener = vehicle::OnRideHudMade.Add(&RadioControllerUI::Build);
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RadioController::AddConsoleCommands), STEP(AddToRides), STEP(AddRadioTabs)},
};

} // namespace radio
