#include "game/people/passengers/Passenger.h"

#include "engine/core/Random.h"

namespace people {

using foundation::AIContext;
using foundation::Node;
using foundation::Selector;
using foundation::Sequence;
using vehicle::BusState;

COMPONENT_CODE(Passenger)
COMPONENT_CODE(NonPassenger)

// A branch that is taken while something holds.
template <class Condition>
static std::unique_ptr<Node> When(const char* name, Condition condition, std::unique_ptr<Node> then) {
    return std::make_unique<Sequence>(std::make_unique<ConditionNode>(name, std::move(condition)), std::move(then));
}

void Passenger::InitializeAIElements(AIContext& context) {
    NPCBase::InitializeAIElements(context);
    context.Set(std::make_shared<NPCAdvancedElement>(context));
    const auto agent = std::make_shared<PlayerPassengerAgent>(context, _rightHandHolder, _spine2, _rightShoulder);
    context.Set(agent);
    context.Set<CommonPassengerAgent>(agent);
}

std::vector<AnimationOverrideData> Passenger::DrawAnimations() {
    std::vector<AnimationOverrideData> drawn = NPCBase::DrawAnimations();
    if (!_sleepAnimations.empty()) {
        const int count = static_cast<int>(_sleepAnimations.size());
        drawn.push_back(_sleepAnimations[static_cast<std::size_t>(engine::Random::Shared().Range(0, count))]);
    }
    return drawn;
}

std::unique_ptr<Node> Passenger::BuildTree() {
    _agent = GetContext()->TryGet<CommonPassengerAgent>();
    _npc = GetContext()->TryGet<NPCBaseElement>();
    _playerAgent = GetContext()->TryGet<PlayerPassengerAgent>();
    return std::make_unique<Selector>(
        When(
            "inside bus", [this] { return Is(PassengerState::InsideBus); }, BuildInsideBranch()),
        When(
            "at rest stop",
            [this] {
                const bool isFromBus = Is(PassengerState::OutSideBus) && !Is(PassengerState::WaitingForBus);
                return isFromBus && IsBusThere(BusState::AtReststop);
            },
            BuildRestStopBranch()),
        When(
            "trip done",
            [this] {
                return Is(PassengerState::OutSideBus | PassengerState::TripCompleted) &&
                       (!_agent->bus || IsBusThere(BusState::AtTerminusPoint));
            },
            std::make_unique<Selector>(When(
                                           "luggage",
                                           [this] { return _playerAgent && _playerAgent->MustFetchLuggage(); },
                                           Act("FetchLuggage")),
                                       Act("GotoFinalDestination"))),
        When("outside", [this] { return Is(PassengerState::OutSideBus); }, BuildOutsideBranch()));
}

std::unique_ptr<Node> Passenger::BuildInsideBranch() {
    return std::make_unique<Selector>(
        When(
            "leaving", [this] { return Is(PassengerState::ExitBus) && IsBusThere(BusState::DoorOpened); },
            Act("ExitBus")),
        When(
            "at terminus", [this] { return IsBusThere(BusState::DoorOpened | BusState::AtTerminusPoint); },
            Act("FinishTrip")),
        When(
            "rest stop",
            [this] {
                return _agent->needToUseRestStop && IsBusThere(BusState::DoorOpened | BusState::AtReststop) &&
                       !IsBusThere(BusState::ReadyToLeaveReststop);
            },
            Act("GotoRestStop")),
        When(
            "not seated", [this] { return !_npc->Has(NPCState::Sitting) && !Is(PassengerState::ExitBus); },
            Act("GoAndSitOnSeat")),
        When("seated", [this] { return _npc->Has(NPCState::Sitting); }, Act("SittingOnBus")));
}

std::unique_ptr<Node> Passenger::BuildRestStopBranch() {
    constexpr float urgent = 0.2f;
    return std::make_unique<Selector>(
        When(
            "bus leaving", [this] { return IsBusThere(BusState::ReadyToLeaveReststop); }, Act("GoBackToBus")),
        When(
            "needs restroom", [this] { return _agent->useRestroom >= urgent; }, Act("UseRestroom")),
        Act("GoBackToBus"));
}

std::unique_ptr<Node> Passenger::BuildOutsideBranch() {
    return std::make_unique<Selector>(
        When(
            "at the door",
            [this] { return Is(PassengerState::ReachedDeparturePoint) && IsBusThere(BusState::DoorOpened); },
            Act("GoInsideTheBus")),
        When(
            "bus boarding",
            [this] { return Is(PassengerState::WaitingForBus) && _agent->IsBusBoardingAt(GetObject().GetPosition()); },
            std::make_unique<Selector>(
                When(
                    "luggage", [this] { return _playerAgent && _playerAgent->MustStowLuggage(); }, Act("StowLuggage")),
                Act("GotoDeparturePoint"))),
        When(
            "flag it down", [this] { return _playerAgent && _playerAgent->isIntermediatePassenger; }, Act("WaveHand")),
        BuildWaitingBranch());
}

// Tries the style that was drawn first, and falls back from sitting to wandering to standing.
std::unique_ptr<Node> Passenger::BuildWaitingBranch() {
    if (!GetActions().contains("Idle")) {
        return std::make_unique<ConditionNode>("no wait actions", [] { return false; });
    }
    const float drawn = engine::Random::Shared().Value();
    _waitStyle = drawn < 0.5f ? WaitStyle::Sit : drawn < 0.8f ? WaitStyle::Wander : WaitStyle::Idle;
    _waitStarted = false;
    return When(
        "waiting", [this] { return Is(PassengerState::WaitingForBus); },
        std::make_unique<Selector>(
            When(
                "sit", [this] { return WantsStyle(WaitStyle::Sit); }, Act("Sitting")),
            When("wander", [this] { return WantsStyle(WaitStyle::Wander); }, Act("Wander")), Act("Idle")));
}

bool Passenger::WantsStyle(WaitStyle style) {
    if (style != _waitStyle) {
        return false;
    }
    if (_waitStarted && !GetRunner()->GetCurrent()) { // it couldn't be done
        _waitStyle = static_cast<WaitStyle>(static_cast<int>(style) + 1);
        _waitStarted = false;
        return false;
    }
    _waitStarted = true;
    return true;
}

// --- Bystanders ---

void NonPassenger::InitializeAIElements(AIContext& context) {
    NPCBase::InitializeAIElements(context);
    context.Set(std::make_shared<NPCAdvancedElement>(context));
}

std::unique_ptr<Node> NonPassenger::BuildTree() {
    _npc = GetContext()->TryGet<NPCBaseElement>();
    _wishes = GetContext()->TryGet<NPCAdvancedElement>();
    return std::make_unique<Selector>(
        When(
            "hungry", [this] { return _npc->hunger >= _urgent || _npc->Has(NPCState::Eating); }, Act("Eat")),
        When(
            "has somebody to ring up",
            [this] { return _wishes->talkOnMobile >= _urgent || GetCurrentActionId() == "TalkOnMobile"; },
            Act("TalkOnMobile")),
        Act("Sitting"), Act("Wander"), Act("Idle"));
}

} // namespace people
