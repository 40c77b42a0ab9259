#include "game/gameflow/ride/CabinSystem.h"

#include "engine/assets/Resources.h"
#include "game/career/player/PlayerData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideBoot.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/vehicle/BusController.h"

namespace gameflow {

COMPONENT_CODE(CabinSystem)

void CabinSystem::Bind() { GetRide().boot->OnPlayerBusReady.Add(this, &CabinSystem::LetPassengersSpeak); }

void CabinSystem::Unbind() { GetRide().boot->OnPlayerBusReady.Remove(this, &CabinSystem::LetPassengersSpeak); }

void CabinSystem::LetPassengersSpeak() {
    constexpr float toRead = 3.5f; // seconds
    voices = &GetObject().AddComponent<people::PassengerVoiceSystem>();
    voices->audioSource = &GetObject().AddComponent<engine::AudioSource>();
    voices->reactionPack = engine::Resources::Load<people::ReactionPack>("People/Passengers/Reactions");
    voices->_defaultWaitDuration = toRead;
    voices->IsEnabled = career::PlayerData::Instance()->noOfTripFinishCount > 0; // who learns has enough to read
    voices->Initialize(*GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>());
}

} // namespace gameflow
