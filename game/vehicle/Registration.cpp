/*
 * Lists the start-up steps of the vehicle code, in the phase each one belongs to, and the ride
 * events that are passed on to PassengerModuleWrapper.
 */
#include "game/foundation/Registration.h"
#include "game/vehicle/BusSounds.h"
#include "game/vehicle/input/KeysTab.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"
#include "game/vehicle/sounds/AudioManager.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

namespace vehicle {

// A const object in a namespace is private to its file by default; extern lets other files link to
// it.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterBusSounds), STEP(AudioManager::RegisterMixes), STEP(AddKeysTab)},
    .beforeFirstScene = {STEP(GameAudioVolume::FollowSettings)},
    .channels =
        {
            foundation::CallOnRaise<foundation::GameEventSO, &PassengerModuleWrapper::OnDoorBtnClicked>(
                "Events/Ride/Door"),
            foundation::CallOnRaise<foundation::GameEventSO, &PassengerModuleWrapper::OnSkipButtonClicked>(
                "Events/Ride/Skip"),
        },
};

} // namespace vehicle
