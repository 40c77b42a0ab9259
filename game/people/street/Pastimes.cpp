// What people do where they stand.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "game/people/figures/Figures.h"
#include "game/people/street/PedActions.h"

namespace people {

using engine::Random;
using engine::Vector3;
using foundation::AIContext;

COMPONENT_CODE(IdlePedAction)
COMPONENT_CODE(LookAroundPedAction)
COMPONENT_CODE(SmokePedAction)
COMPONENT_CODE(GreetPlayerPedAction)
COMPONENT_CODE(HealPedAction)
COMPONENT_CODE(SleepPedAction)

IdlePedAction::Doing IdlePedAction::GetDoing() const {
    constexpr int pastimes[] = {0, 0, animations::readPhone, animations::talkOnMobile};
    return {.seconds = {5, 15}, .pastime = pastimes[Random::Shared().Range(0, 4)], .isPolite = true};
}

void LookAroundPedAction::DoMore(float deltaTime) {
    _nextLook -= deltaTime;
    if (_nextLook <= 0) {
        const float angle = Random::Shared().Range(0.0f, 2 * engine::pi);
        _nextLook = Random::Shared().Range(1.5f, 3.0f);
        _pedCtx->LookAt(_pedCtx->GetCtx().GetPosition() + Vector3{std::cos(angle), 0, std::sin(angle)} * 5);
    }
}

void LookAroundPedAction::StopAction(AIContext& context) {
    PedErrand::StopAction(context);
    _pedCtx->ClearGaze();
}

SmokePedAction::Departure SmokePedAction::SetOut() {
    return _needs->HasCigarette ? Departure::IsThere : Departure::Declined;
}

SmokePedAction::Doing SmokePedAction::GetDoing() const {
    return {.seconds = {30, 60}, .pastime = animations::smoke, .isPolite = true};
}

void SmokePedAction::Finish() {
    _needs->HasCigarette = false;
    Relieve(_needs->Stress, 0.3f);
}

// --- The player drives by ---

GreetPlayerPedAction::Departure GreetPlayerPedAction::SetOut() {
    const engine::SceneObject& self = _pedCtx->GetCtx().GetSelf();
    const Vector3 toPlayer = Flat(_threat->PlayerPosition - self.GetPosition());
    const bool isInFront =
        toPlayer.Length() > 0.01f && Dot(Flat(self.GetForward()).Normalized(), toPlayer.Normalized()) >= FrontDot;
    if (!_threat->IsPlayerNearby || _threat->ThreatLevel >= 0.2f || !isInFront) {
        return Departure::Declined;
    }
    _pedMove->Stop();
    return Departure::IsThere;
}

void GreetPlayerPedAction::Arrive() {
    _pedCtx->LookAt(_threat->PlayerPosition);
    _anim->Greet();
    _voice->Say(PedLineCategory::Greet);
}

void GreetPlayerPedAction::DoMore(float /*deltaTime*/) {
    if (_threat->IsPlayerNearby) {
        _pedCtx->LookAt(_threat->PlayerPosition);
    }
}

void GreetPlayerPedAction::StopAction(AIContext& context) {
    PedErrand::StopAction(context);
    _pedCtx->ClearGaze();
}

// --- Getting well ---

HealPedAction::Departure HealPedAction::SetOut() {
    return _needs->HasMedkit ? Departure::IsThere : Departure::Declined;
}

void HealPedAction::Finish() {
    _needs->HasMedkit = false;
    _needs->Health = engine::Clamp01(_needs->Health + 0.5f);
}

SleepPedAction::Departure SleepPedAction::SetOut() {
    return _shelterWaypointId >= 0 ? GoTo(_shelterWaypointId)
                                   : GoToPlace(_threat->NearbyBenchWaypointId, PedPoiType::Bench);
}

SleepPedAction::Doing SleepPedAction::GetDoing() const {
    return {.seconds = {60, 100}, .state = PedState::Sitting, .pastime = animations::sleep};
}

void SleepPedAction::DoMore(float deltaTime) {
    constexpr float energyRestoreRate = 0.05f; // a second
    _needs->Energy = engine::Clamp01(_needs->Energy + energyRestoreRate * deltaTime);
}

} // namespace people
