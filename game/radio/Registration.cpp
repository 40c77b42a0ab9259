#include "game/foundation/Registration.h"
#include "game/gameflow/ride/RideQuality.h"
#include "game/radio/RadioAnalytics.h"
#include "game/radio/RadioController.h"
#include "game/radio/bar/RadioControllerUI.h"
#include "game/radio/settings/RadioTab.h"
#include "game/vehicle/hud/RideHud.h"

namespace radio {

static void AddToRides() {
    using gameflow::RideQuality;
    [[maybe_unused]] static const engine::Token listeners[] = {
        vehicle::OnRideHudMade.Add(&RadioControllerUI::Build), RideQuality::OnRideBegun.Add(&RadioAnalytics::BeginRide),
        RideQuality::OnRideReported.Add(&RadioAnalytics::LogRideSummary)};
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RadioController::AddConsoleCommands), STEP(AddToRides),
                       STEP(RadioControllerUI::RegisterSounds), STEP(AddRadioTabs)},
};

} // namespace radio
