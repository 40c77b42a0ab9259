/*
 * Moves on what a pedestrian knows about himself and his surroundings. The movement element turns
 * a wish, be it a waypoint, a place or a mere stroll, into a path over the footpath graph and
 * hands it to `_mover`; it answers false when there is no graph or no way. The animation and voice
 * elements pass on to their figure and voice, and do nothing without one. Needs and threat drift
 * with time in Update, while TakeOver replaces what the senses report and lets FindWork draw
 * places of work from it.
 */
#include "game/people/street/PedElements.h"

#include "engine/core/Random.h"
#include "game/people/figures/Figures.h"
#include "game/people/street/PedProfile.h"
#include "game/people/street/PedSensorManager.h"
#include "game/people/street/PedVoice.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/movers/IMover.h"

#include <algorithm>

namespace people {

using engine::Clamp01;
using engine::Random;
using engine::Ref;
using engine::Vector3;
using traffic::IPathQueryService;
using traffic::WaypointType;

// --- What he is about ---

void PedestrianContextElement::Reset() {
    DestinationReached = false;
    HasGaze = false;
    Resting.reset();
    IsThere = IsSettled = false;
    GettingUp = 0.0f;
    IdleTimer = 0.0f;
    State = PedState::Idle;
}

// --- Where he goes ---

namespace {

constexpr float searchDistance = 30.0f; // metres to the nearest waypoint

Ref<IPathQueryService> FindFootpaths() {
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    return graph ? graph->GetPathQuery() : nullptr;
}

// Platforms belong to those who wait for a bus.
int GetPlatformTag() {
    // Looked up on the first call and kept from then on, so the path system has to be registered
    // by that time.
    static const int tag = traffic::WaypointSystemRegistry::Get("PedSystem")->TagBit("Platform");
    return tag;
}

} // namespace

// Both ends have to bear the tag: a step from a kerb to plain pavement is no crossing. A waypoint
// that the graph doesn't know, or no graph at all, gives false.
bool PedestrianMovementElement::IsCrossing(int from, int to) {
    static const int crossing = traffic::WaypointSystemRegistry::Get("PedSystem")->TagBit("Crossing");
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    const traffic::RuntimeWaypoint* kerb = graph ? graph->TryGetWaypoint(from) : nullptr;
    const traffic::RuntimeWaypoint* otherKerb = graph ? graph->TryGetWaypoint(to) : nullptr;
    return kerb && otherKerb && (kerb->tags & otherKerb->tags & crossing) != 0;
}

// Most stay on their side of the road, or vehicles would wait before every crossing.
bool PedestrianMovementElement::TrySetRandomPath(int fromWaypoint, int minLength, int maxLength) {
    constexpr int draws = 3;
    const Ref<IPathQueryService> footpaths = FindFootpaths();
    std::vector<int> path;
    // The first path without a crossing is taken. When all three cross, the last one is walked all
    // the same, so roads are still crossed now and then: if half of the paths cross, one stroll in
    // eight does. A draw that fails leaves the mover's path as it was.
    for (int draw = 0; draw < draws; ++draw) {
        if (!footpaths ||
            !footpaths->TryFillRandomPathFromWaypoint(fromWaypoint, minLength, maxLength, path, GetPlatformTag())) {
            return false;
        }
        if (std::ranges::adjacent_find(path, &IsCrossing) == path.end()) {
            break;
        }
    }
    return _mover->SetPath(std::move(path));
}

bool PedestrianMovementElement::TrySetDestination(int waypoint, std::optional<Vector3> place) {
    const Ref<IPathQueryService> footpaths = FindFootpaths();
    int from;
    std::vector<traffic::RoutePathStep> route;
    if (!footpaths ||
        !footpaths->TryGetNearestWaypoint(_mover->GetCurrentPosition(), searchDistance, from,
                                          WaypointType::Pedestrian) ||
        !footpaths->TryFindPath(from, waypoint, route, {.typeMask = WaypointType::Pedestrian})) {
        return false;
    }
    std::vector<int> path;
    for (const traffic::RoutePathStep& step : route) {
        path.push_back(step.globalId);
    }
    // Nobody goes back to the nearest waypoint when the next one lies ahead, but over a road he sets out at its kerb.
    Vector3 first, second;
    const bool setsOutAtKerb = path.size() > 1 && IsCrossing(path[0], path[1]) && !_mover->MindsVehicles();
    // The dot product is above 0 when he is already past the first waypoint in the direction of
    // the second. With these at 0 and 10 metres and him at 3, it is 10 * 3 = 30 and the first is
    // dropped; at -2 it is -20 and he walks to it first.
    if (path.size() > 1 && !setsOutAtKerb && footpaths->TryGetWaypointPosition(path[0], first) &&
        footpaths->TryGetWaypointPosition(path[1], second) &&
        Dot(second - first, _mover->GetCurrentPosition() - first) > 0) {
        path.erase(path.begin());
    }
    return _mover->SetPath(std::move(path), place);
}

bool PedestrianMovementElement::TrySetDestinationWorld(Vector3 place) {
    constexpr float fewSteps = 4.0f; // metres: straight there
    const Ref<IPathQueryService> footpaths = FindFootpaths();
    int waypoint;
    if (!footpaths || !footpaths->TryGetNearestWaypoint(place, searchDistance, waypoint, WaypointType::Pedestrian)) {
        return false;
    }
    // Near by, the route search is skipped, as the nearest waypoints could lead him a long way
    // round to a place a few steps off. A footpath within 30 metres of the place is needed in both
    // cases.
    return Distance(place, _mover->GetCurrentPosition()) < fewSteps ? _mover->SetPath({waypoint}, place)
                                                                    : TrySetDestination(waypoint, place);
}

bool PedestrianMovementElement::TrySetNearestFootpath() {
    const Ref<IPathQueryService> footpaths = FindFootpaths();
    int waypoint;
    return footpaths &&
           footpaths->TryGetNearestWaypoint(_mover->GetCurrentPosition(), searchDistance, waypoint,
                                            WaypointType::Pedestrian, GetPlatformTag()) &&
           _mover->SetPath({waypoint});
}

void PedestrianMovementElement::Stop() {
    if (_mover) {
        _mover->ClearPath();
    }
}

// --- What he looks like ---

void PedestrianAnimationElement::SetLocomotion(float value) {
    if (_animator) {
        _animator->SetFloat(animations::locomotion, value);
    }
}

void PedestrianAnimationElement::SetCustomAction(bool isOn) {
    if (_animator) {
        _animator->SetBool(animations::custom, isOn);
    }
}

// Turning talk off ends whatever pastime is on, even if it isn't talk, because 0 stands for none.
void PedestrianAnimationElement::SetTalk(bool isOn) { SetPastime(isOn ? animations::talk : 0); }

void PedestrianAnimationElement::Greet() {
    if (_animator) {
        _animator->SetTrigger(animations::greet);
    }
}

void PedestrianAnimationElement::SetPastime(int parameter) {
    // Asking again for what is already on doesn't reach the animator. Without one, nothing is
    // noted in `_pastime` either, so the same call takes effect once there is one.
    if (!_animator || _pastime == parameter) {
        return;
    }
    // The old parameter goes off before the new one comes on, so two pastimes aren't left on
    // together.
    if (_pastime != 0) {
        _animator->SetBool(_pastime, false);
    }
    _pastime = parameter;
    SetCustomAction(parameter != 0);
    if (parameter != 0) {
        _animator->SetBool(parameter, true);
    }
}

bool PedVoiceElement::Say(PedLineCategory category) { return _voice && _voice->Say(category); }

// --- How he feels ---

void PedestrianNeedsElement::ApplyProfile(const Ref<PedProfile>& profile) {
    // Without a profile the rates stay as they are.
    if (profile) {
        HungerRate = profile->hungerRate;
        ThirstRate = profile->thirstRate;
        EnergyDrainRate = profile->energyDrainRate;
        StressRate = profile->stressRate;
    }
}

// Spreads a new crowd out, so that not all get hungry or tired at the same moment. Stress goes up
// to 0.5, the usual threshold of HighStressCons, so at first nobody has cause to relieve it.
void PedestrianNeedsElement::Randomize() {
    Random& random = Random::Shared();
    Hunger = random.Range(0.0f, 0.6f);
    Thirst = random.Range(0.0f, 0.6f);
    Energy = random.Range(0.4f, 1.0f);
    Stress = random.Range(0.0f, 0.5f);
    Health = random.Range(0.7f, 1.0f);
    HasMedkit = false;
    HasCigarette = random.Chance(0.25f);
}

// Energy runs the other way from the rest: it is best at 1 and drains. At a rate of 0.01, a hunger
// of 0.50 is 0.52 after 2 seconds. Health isn't touched.
void PedestrianNeedsElement::Update(float deltaTime) {
    Hunger = Clamp01(Hunger + HungerRate * deltaTime);
    Thirst = Clamp01(Thirst + ThirstRate * deltaTime);
    Energy = Clamp01(Energy - EnergyDrainRate * deltaTime);
    Stress = Clamp01(Stress + StressRate * deltaTime);
}

void PedestrianNeedsElement::Reset() {
    HasMedkit = HasCigarette = false;
    Hunger = Thirst = Stress = 0.0f;
    Energy = Health = 1.0f;
}

// --- What is around him ---

void PedestrianThreatElement::ApplyProfile(const Ref<PedProfile>& profile) {
    if (profile) {
        SocialUrgeRate = profile->GetEffectiveSocialUrgeRate();
    }
}

void PedestrianThreatElement::Randomize() {
    Random& random = Random::Shared();
    SocialUrge = random.Range(0.0f, 0.6f);
    CanFight = random.Chance(0.1f);
    const float drawn = random.Value();
    // One draw against rising bounds: 5 in 100 become workers, the next 3 couriers and the next 2
    // guards. A draw of 0.06 is past the worker's bound and below 0.08, so it makes a courier.
    JobType = drawn < 0.05f   ? PedJobType::Worker
              : drawn < 0.08f ? PedJobType::Courier
              : drawn < 0.1f  ? PedJobType::Guard
                              : PedJobType::None;
    IsOnDuty = JobType != PedJobType::None;
    DutyLeft = random.Range(30.0f, 100.0f);
}

// Places of work are the shops that he happens to pass while on duty. A worker or courier keeps
// the first one until his id is below 0 again, while a guard gathers up to four different ones for
// his round: passing shops 7, 7 and 9 leaves him with 7 and 9.
void PedestrianThreatElement::FindWork() {
    constexpr std::size_t placesOfRound = 4;
    if (!IsOnDuty || ShopWaypointId < 0) {
        return;
    }
    if (JobType == PedJobType::Worker && WorkplaceWaypointId < 0) {
        WorkplaceWaypointId = ShopWaypointId;
    } else if (JobType == PedJobType::Courier && DeliveryDestinationId < 0) {
        DeliveryDestinationId = ShopWaypointId;
    } else if (JobType == PedJobType::Guard && PatrolWaypointIds.size() < placesOfRound &&
               std::ranges::count(PatrolWaypointIds, ShopWaypointId) == 0) {
        PatrolWaypointIds.push_back(ShopWaypointId);
    }
}

void PedestrianThreatElement::Update(float deltaTime) {
    DutyLeft -= deltaTime;
    // Duty and leisure take turns, each for a newly drawn time. For somebody without a job the
    // time just runs on below 0.
    if (DutyLeft <= 0.0f && JobType != PedJobType::None) {
        IsOnDuty = !IsOnDuty;
        DutyLeft = Random::Shared().Range(30.0f, 100.0f);
    }
    // The wish for company grows while he is alone and rests during a talk.
    if (!IsInConversation) {
        SocialUrge = Clamp01(SocialUrge + SocialUrgeRate * deltaTime);
    }
}

// Replaces what was sensed before, even by nothing, so a bench that he has left behind is
// forgotten. ThreatLevel and alertState aren't part of it and stay.
void PedestrianThreatElement::TakeOver(const PedSensorResult& sensed) {
    HasNearbyNPC = sensed.HasNearbyNPC;
    ConversationTarget = sensed.NearestNPCTransform;
    IsPlayerNearby = sensed.IsPlayerNearby;
    PlayerPosition = sensed.PlayerPosition;
    NearbyBenchWaypointId = sensed.NearbyBenchWaypointId;
    NearbyWallWaypointId = sensed.NearbyWallWaypointId;
    FoodSourceWaypointId = sensed.FoodSourceWaypointId;
    DrinkSourceWaypointId = sensed.DrinkSourceWaypointId;
    ShopWaypointId = sensed.ShopWaypointId;
    HidingSpotWaypointId = sensed.HidingSpotWaypointId;
    NearbyInterestingObject = sensed.HasInterestObject;
    InterestPoint = sensed.InterestObjectPosition;
    // Last, as it reads the ShopWaypointId that has just been written.
    FindWork();
}

// Goes before Randomize and not after it, or the drawn urge and duty would be wiped out again.
// JobType, CanFight and DutyLeft are left alone here, and Randomize draws them anew.
void PedestrianThreatElement::Reset() {
    ThreatLevel = 0.0f;
    SocialUrge = 0.0f;
    IsInConversation = IsPlayerNearby = HasNearbyNPC = NearbyInterestingObject = IsOnDuty = false;
    alertState = AlertState::Calm;
    HidingSpotWaypointId = NearbyBenchWaypointId = NearbyWallWaypointId = -1;
    FoodSourceWaypointId = DrinkSourceWaypointId = ShopWaypointId = DeliveryDestinationId = -1;
    CurrentPatrolIndex = 0;
    WorkplaceWaypointId = -1;
    PatrolWaypointIds.clear();
}

} // namespace people
