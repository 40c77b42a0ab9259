/*
 * Runs one pedestrian from OnSpawned to OnDespawned, the span that _isAlive marks. PreUpdate sets
 * his pace, notes the waypoint he would go on from, lets fear fade and handles the road and people
 * in his way. Steer then takes over the velocity where following a path isn't enough: shying away,
 * walking beside a guardian, sitting down and getting up. PostUpdate turns the pace into
 * animation. All of them share the elements that CreateElements puts into the AI context, and
 * sensors and threats write into the same threat element.
 */
#include "game/people/street/UtilityPedestrian.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "game/foundation/Layers.h"
#include "game/foundation/grid/GridData.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Motions.h"
#include "game/people/street/PedBlackboard.h"
#include "game/people/street/PedConversationBoard.h"
#include "game/people/street/PedestrianCrossingGate.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/movers/MoverManager.h"

#include <algorithm>

namespace people {

using engine::Random;
using engine::Ref;
using engine::Vector3;
using foundation::AIContext;
using foundation::Layer;

COMPONENT_CODE(UtilityPedestrian)

// --- Coming and going ---

void UtilityPedestrian::WhenCreated() {
    // A template that brings its own gate keeps it.
    if (_obeyCrossings && !GetComponent<PedestrianCrossingGate>()) {
        GetObject().AddComponent<PedestrianCrossingGate>();
    }
}

void UtilityPedestrian::WhenEnabled() {
    traffic::MoverManager::Register(*this);
    foundation::GridData::RegisterEntity(this);
    if (const Ref<PedSensorManager> sensors = PedSensorManager::GetInstance()) {
        sensors->Register(this);
    }
}

void UtilityPedestrian::WhenDisabled() {
    // Comes first, so that his action ends while movers, grid and sensors still know him.
    UtilityAIController::WhenDisabled();
    traffic::MoverManager::Unregister(*this);
    foundation::GridData::UnregisterEntity(this);
    if (const Ref<PedSensorManager> sensors = PedSensorManager::GetInstance()) {
        sensors->Unregister(GetMoverId());
    }
}

void UtilityPedestrian::OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint, Ref<engine::SceneObject> player) {
    // OnDespawned leaves these timers as they are, so a new life has to begin by clearing them.
    _blockedTime = _ghostTime = _ghostCooldown = _startledTime = 0.0f;
    _speedMul = 1.0f;
    const Ref<PedProfileSet> profiles = PedProfileFeeder::GetActive();
    const Ref<PedProfile> drawn = profiles ? profiles->GetRandom() : nullptr;
    // The drawn profile wins over _profile. Both may be null: then _enableAvoidance keeps its
    // value and the elements are given a null profile.
    _activeProfile = drawn ? drawn : _profile;
    if (_activeProfile) {
        _enableAvoidance = _activeProfile->enableAvoidance;
    }
    if (_pedVoice) {
        _pedVoice->Bind(GetMoverId(), _activeProfile, _gender);
    }
    Figures::ChangeClothes(GetObject(), _figure);
    if (_animator) {
        _animator->OnPedSpawned(player);
    }
    GetObject().SetPose(spawnWaypoint.worldPosition, spawnWaypoint.worldRotation);
    ChooseSpeeds();
    // Returns before _isAlive is set, so the frame methods leave him alone. FindWaypointToGoOnFrom
    // relies on this when it uses the graph without a check.
    if (!traffic::RuntimePathMergeSystem::GetInstance()) {
        engine::Log::Error("[UtilityPedestrian] No path services available — this ped will not think or move.");
        return;
    }
    CreateElements(spawnWaypoint.globalId);
    // Children get no thinking of their own; IsAISuspended says the same of them.
    if (_age != PedAge::Child) {
        InitializeUtilityAIController();
    }
    BeginAlone(spawnWaypoint.globalId);
    // Last, because from here on the frame methods use the elements without asking whether they
    // exist.
    _isAlive = true;
}

void UtilityPedestrian::ChooseSpeeds() {
    float walk, run;
    if (_animator && _animator->TryGetLocomotionSpeeds(walk, run)) {
        _walkSpeed = walk;
        _runSpeed = run;
    }
    // Zero or less falls back to the defaults, which also keeps the division below from dividing
    // by zero.
    _walkSpeed = _walkSpeed > 0 ? _walkSpeed : 1.4f;
    _runSpeed = _runSpeed > 0 ? _runSpeed : 3.5f;
    const bool isOld = _age == PedAge::Old; // they never run
    // GetMaxSpeed multiplies this back: 3.5 / 1.4 = 2.5, and 1.4 * 2.5 gives 3.5 m/s again. Old
    // people stay at 1.4 * 0.75 = 1.05 m/s even in the Running state.
    _runSpeedMultiplier = isOld ? 1.0f : _runSpeed / _walkSpeed;
    _ageSpeedScale = isOld ? _oldWalkScale : 1.0f;
}

void UtilityPedestrian::CreateElements(int waypoint) {
    AIContext& context = CreateContext();
    // Generic, so that each Ref keeps its element's own type. The shared pointer goes to the
    // context; the fields hold only a Ref.
    const auto add = [&context](auto element) {
        context.Set(element);
        return Ref(element.get());
    };
    _pedestrianContextElement = add(std::make_shared<PedestrianContextElement>(context, GetMoverId(), waypoint));
    add(std::make_shared<PedestrianMovementElement>(context, *this));
    const auto needs = add(std::make_shared<PedestrianNeedsElement>(context));
    needs->ApplyProfile(_activeProfile);
    needs->Randomize();
    _pedestrianThreatElement = add(std::make_shared<PedestrianThreatElement>(context));
    _pedestrianThreatElement->ApplyProfile(_activeProfile);
    _pedestrianThreatElement->Randomize();
    _pedestrianAnimationElement = add(std::make_shared<PedestrianAnimationElement>(context, _animator));
    _pedVoiceElement = add(std::make_shared<PedVoiceElement>(context, _pedVoice));
}

bool UtilityPedestrian::MayTalk() const {
    const std::string_view action = GetCurrentActionId();
    // Suspended covers children and whoever has a guardian, and the ward check covers the one who
    // leads.
    return _isAlive && !IsAISuspended() && !_ward && !IsOnRoad() && (action == "ped_wander" || action == "ped_idle");
}

void UtilityPedestrian::OnDespawned() {
    UtilityAIController::WhenDisabled(); // ends what he does, while he still knows what that is
    PedConversationBoard::Leave(GetMoverId());
    PartFromAll();
    // Before the elements go, so that sensor results, threats and gaze turn back at this flag
    // instead of reaching for them.
    _isAlive = false;
    ClearPath();
    if (GetContext()) {
        GetContext()->ClearAIElements(true);
    }
    DeInitialize();
}

bool UtilityPedestrian::WantsDespawn() const {
    constexpr float adoptGiveUpSeconds = 5.0f;
    // A child whose guardian is lost goes at once; one who never found any goes after five seconds
    // alone.
    return _age == PedAge::Child && !_guardian && (_guardianLost || _orphanTime >= adoptGiveUpSeconds);
}

// --- Each frame ---

void UtilityPedestrian::PreUpdate(float deltaTime) {
    if (!_isAlive) {
        return;
    }
    const bool runs = HasAnyOf(_pedestrianContextElement->State, PedState::Running);
    // Set afresh each frame, so the crawl in MeetBlocker doesn't multiply up from frame to frame.
    _speedMul = runs ? _runSpeedMultiplier : 1.0f;
    if (HasActivePath()) {
        _pedestrianContextElement->CurrentWaypointId = FindWaypointToGoOnFrom();
    } else if (_guardian && _walkingBeside) { // when they part he goes on from here
        _pedestrianContextElement->CurrentWaypointId = _guardian->_pedestrianContextElement->CurrentWaypointId;
    }
    CalmDown(deltaTime);
    KeepTogether(deltaTime);
    LeaveRoad();
    MeetBlocker(deltaTime);
    // After LeaveRoad, which may just have asked for a new way: IsOnRoad goes by the path.
    ShowOnRoad();
}

// The next one, but whoever changes his mind before a crossing doesn't begin his new way on the other side of the road.
int UtilityPedestrian::FindWaypointToGoOnFrom() const {
    const auto next = GetCurrentPath().begin() + GetCurrentWaypointIndex();
    const traffic::RuntimePathMergeSystem& graph = *traffic::RuntimePathMergeSystem::GetInstance();
    // At index 0 there is no waypoint before the next one, so this test must come before next - 1
    // is read.
    if (GetCurrentWaypointIndex() == 0 || !PedestrianMovementElement::IsCrossing(*(next - 1), *next)) {
        return *next;
    }
    const auto isNearer = [&](int a, int b) {
        const Vector3 place = GetCurrentPosition();
        return Distance(graph.TryGetWaypoint(a)->worldPosition, place) <
               Distance(graph.TryGetWaypoint(b)->worldPosition, place);
    };
    // On a crossing from 10 to 11, two metres from 10 and six from 11, he goes on from 10. Halfway
    // it is 11. Both must be in the graph.
    return isNearer(*(next - 1), *next) ? *(next - 1) : *next;
}

// Vehicles mind only those who are on the road, or they would stop for everybody who passes by.
void UtilityPedestrian::ShowOnRoad() {
    // MindsVehicles answers with this flag, so it is stored along with the layer.
    const bool isOnRoad = _pedestrianContextElement->IsOnRoad = IsOnRoad();
    const auto layer = static_cast<int>(isOnRoad ? Layer::Pedestrian : Layer::Passenger);
    if (GetObject().GetLayer() != layer) {
        GetObject().SetLayer(layer);
    }
}

// Where he stands decides. His way only tells that he is about to step down from the kerb.
bool UtilityPedestrian::IsOnRoad() const {
    if (StandsOnCarriageway()) {
        return true;
    }
    if (_guardian && _walkingBeside) {
        return _guardian->IsOnRoad();
    }
    // While he is held, his path may already point across the road, though he still waits before
    // it.
    if (!HasActivePath() || IsHeld()) { // at the kerb
        return false;
    }
    if (GetCurrentWaypointIndex() == 0) {
        return _guardian && _guardian->IsOnRoad(); // and he follows
    }
    const auto next = GetCurrentPath().begin() + GetCurrentWaypointIndex();
    // On a path A, B, C with a crossing from B to C, this turns true as soon as C is next, while
    // he still stands at B.
    return PedestrianMovementElement::IsCrossing(*(next - 1), *next);
}

// Whatever brought him there: nobody stands about where others drive.
void UtilityPedestrian::LeaveRoad() {
    // Asks again each frame until he has a path or is off the carriageway.
    if (StandsOnCarriageway() && !HasActivePath() && !_walkingBeside) {
        GetContext()->TryGet<PedestrianMovementElement>()->TrySetNearestFootpath();
    }
}

// Asks whoever stands in his way to step aside, and walks on in the end.
void UtilityPedestrian::MeetBlocker(float deltaTime) {
    // For half a second he just waits, then he asks and crawls, at 0.21 instead of 1.4 m/s. After
    // two seconds he squeezes past with half his radius for 1.5 seconds, and may do so again five
    // seconds later.
    constexpr float graceSeconds = 0.5f, abortSeconds = 2.0f, crawl = 0.15f;
    constexpr float ghostSeconds = 1.5f, cooldownSeconds = 5.0f;
    constexpr float slowest = 0.1f; // m/s; several stand round him
    _ghostCooldown = std::max(_ghostCooldown - deltaTime, 0.0f);
    if (_ghostTime > 0) {
        _ghostTime -= deltaTime;
        _ghostCooldown = _ghostTime <= 0 ? cooldownSeconds : _ghostCooldown;
        return;
    }
    // He is stuck without a known blocker, too, if his velocity is 0.1 m/s or more but his pace
    // isn't above that.
    const bool getsOn = GetVelocity().Length() < slowest || GetPace() > slowest;
    if (GetAvoidanceBlockerId() == 0 && getsOn) {
        _blockedTime = 0.0f;
        return;
    }
    _blockedTime += deltaTime;
    if (_blockedTime > abortSeconds) {
        // While the cooldown runs he neither asks nor crawls; the blocked time is kept, so he
        // squeezes past as soon as it ends.
        if (_ghostCooldown <= 0) {
            _blockedTime = 0.0f;
            _ghostTime = ghostSeconds;
        }
    } else if (_blockedTime >= graceSeconds) {
        PedBlackboard::RequestYield(GetAvoidanceBlockerId(), GetMoverId(), GetCurrentPosition());
        _speedMul *= crawl;
    }
}

void UtilityPedestrian::PostUpdate(float deltaTime) {
    if (!_isAlive) {
        return;
    }
    const float speed = GetPace();
    const PedestrianContextElement& mind = *_pedestrianContextElement;
    // 0 stands, 1 walks, 2 runs. With 1.4 and 3.5 m/s, a pace of 0.7 gives 0.5 and 2.8 gives 1.6.
    // Running takes over above 1.82 m/s, where it begins at about 1.04, so there is hardly a jump.
    // At the seat it stays 0 although he still slides a little.
    const float motion = (mind.Resting && mind.IsThere) || mind.GettingUp > 0 ? 0.0f
                         : speed > 1.3f * _walkSpeed                          ? 2 * engine::Clamp01(speed / _runSpeed)
                                                                              : engine::Clamp01(speed / _walkSpeed);
    _pedestrianAnimationElement->SetLocomotion(motion);
    if (_animator) {
        _animator->Tick(deltaTime, FigureDriver::GetSquaredDistance(GetCurrentPosition()));
    }
}

void UtilityPedestrian::OnPathComplete() {
    if (_isAlive) {
        // PreUpdate follows only an active path, so the end is noted here, before
        // OnDestinationReached lets anybody go on from it.
        _pedestrianContextElement->CurrentWaypointId = GetCurrentPath().back();
        _pedestrianContextElement->OnDestinationReached();
    }
}

// Whoever sits down or gets up does that, whoever comes by.
bool UtilityPedestrian::AvoidanceImmovable() const {
    // Resting is already set on the way to the seat; as long as he has a path he still gives way.
    return IMover::AvoidanceImmovable() ||
           (_isAlive && !HasActivePath() &&
            (_pedestrianContextElement->Resting || _pedestrianContextElement->GettingUp > 0));
}

// --- Where he stands ---

bool UtilityPedestrian::Steer(float deltaTime, Vector3& velocity) {
    constexpr float shyness = 1.9f; // m/s
    if (!_isAlive) {
        return false;
    }
    // The order is the priority: fright comes before a guardian's side, and that before the seat.
    // With false, the velocity is not his to set here.
    if (_startledTime > 0) {
        velocity = Flat(GetCurrentPosition() - _pedestrianThreatElement->ThreatPosition).Normalized() * shyness;
        return true;
    }
    if (_walkingBeside && _guardian) {
        WalkBeside(deltaTime, velocity);
        return true;
    }
    if (_pedestrianContextElement->GettingUp > 0) {
        GetUp(deltaTime, velocity);
        return true;
    }
    if (_pedestrianContextElement->Resting && !HasActivePath()) {
        SettleDown(velocity);
        return true;
    }
    return false;
}

// The last steps: before the seat he turns round, then he sits down.
void UtilityPedestrian::SettleDown(Vector3& velocity) {
    constexpr float turned = 0.95f, near = 0.1f, pace = 0.8f; // metres and m/s
    PedestrianContextElement& mind = *_pedestrianContextElement;
    const Vector3 forward = mind.Resting->facing * Vector3::Forward();
    // First the spot before the seat, and only when he has turned round, the seat itself.
    const Vector3 place = mind.IsSettled ? mind.Resting->position : mind.Resting->GetFront();
    const Vector3 way = Flat(place - GetCurrentPosition());
    // Once set, both flags stay set here, so a small drift doesn't make him stand up again.
    // IsThere also lets GetGaze turn him to the seat's facing, which the next line waits for, to
    // within about 18 degrees.
    mind.IsThere |= way.Length() < near;
    mind.IsSettled |= mind.IsThere && Dot(GetObject().GetForward(), forward) > turned;
    // Full pace down to 0.2 m, then slower: 0.2 m/s at 0.05 m. Within a centimetre he stops rather
    // than tremble about the place.
    velocity = way.Length() > 0.01f ? way.Normalized() * std::min(pace, 4 * way.Length()) : Vector3{};
}

// The clip ends before the seat: he moves there while it fades.
void UtilityPedestrian::GetUp(float deltaTime, Vector3& velocity) {
    constexpr float fade = 0.3f; // seconds
    float& left = _pedestrianContextElement->GettingUp;
    left -= deltaTime;
    // Over the last 0.3 seconds this adds up to about seatDepth, straight ahead. Steer stops
    // calling once the time is used up.
    velocity = left < fade ? GetObject().GetForward() * (seatDepth / fade) : Vector3{};
}

std::optional<Vector3> UtilityPedestrian::GetGaze() const {
    if (!_isAlive) {
        return {};
    }
    const PedestrianContextElement& mind = *_pedestrianContextElement;
    if (_startledTime > 0) {
        return _pedestrianThreatElement->ThreatPosition;
    }
    if (mind.Resting && mind.IsThere) {
        // The point moves along with him, so he looks straight ahead wherever he is on the seat.
        return GetCurrentPosition() + mind.Resting->facing * Vector3::Forward();
    }
    // Below about 0.03 m/s. Whoever walks gets no gaze from here.
    const bool stands = GetVelocity().SquareLength() < 0.001f;
    return stands && mind.HasGaze ? std::optional(mind.GazeTarget) : std::nullopt;
}

// --- What he notices ---

void UtilityPedestrian::OnSensorUpdate(const PedSensorResult& result) {
    // The sensors know him from WhenEnabled on, but his elements exist only after OnSpawned.
    if (_isAlive) {
        _pedestrianThreatElement->TakeOver(result);
    }
}

void UtilityPedestrian::OnThreat(float level, Vector3 position) {
    constexpr float shySeconds = 0.6f, runsFrom = 0.95f;
    if (!_isAlive) {
        return;
    }
    PedestrianThreatElement& threat = *_pedestrianThreatElement;
    // Read before the level is raised. Only the step up from below 0.5 startles him: 0.8 after 0.6
    // raises the level, but he doesn't shy or cry out again.
    const bool isNew = threat.ThreatLevel < 0.5f;
    threat.ThreatLevel = std::max(threat.ThreatLevel, level);
    // The latest place counts, even if an earlier threat was stronger.
    threat.ThreatPosition = position;
    threat.alertState = std::max(threat.alertState, AlertState::Alert);
    // On the road he remembers the threat but neither shies nor flees, and so keeps to his way
    // across.
    if (!isNew || level < 0.5f || IsOnRoad()) {
        return;
    }
    _startledTime = shySeconds;
    _pedVoiceElement->Say(PedLineCategory::Reaction);
    // Children and whoever has a guardian only shy away; their own AI is suspended.
    if (level >= runsFrom && !IsAISuspended()) {
        ForceAction("ped_flee");
    }
}

void UtilityPedestrian::CalmDown(float deltaTime) {
    constexpr float calming = 0.15f; // a second
    PedestrianThreatElement& threat = *_pedestrianThreatElement;
    _startledTime = std::max(_startledTime - deltaTime, 0.0f);
    // From 1.0 it takes a good three seconds to fall below 0.5, where he can be startled again.
    // The max ends at exactly 0, so the comparison below is reliable.
    threat.ThreatLevel = std::max(threat.ThreatLevel - calming * deltaTime, 0.0f);
    if (threat.ThreatLevel == 0) {
        threat.alertState = AlertState::Calm;
    }
}

} // namespace people
