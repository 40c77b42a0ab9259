/*
 * Runs the door and the passengers of a traffic bus, in step with the agenda of its driver. A stop
 * hands over those who wait through Expect; each frame then opens the door once the bus stands,
 * prolongs the halt while somebody is still on his way in or out, and closes it in time for the
 * departure. The bus state is what the door logic goes by, while the tween moves only what one
 * sees. When the stop or the bus goes away, Disappoint settles those outside and Empty those
 * aboard.
 */
#include "game/facilities/buses/AIBus.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "game/ai_vehicles/agendas/BusAgenda.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/looks/VehicleAppearance.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/BusInterior.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/figures/FigureDriver.h"
#include "game/world/vehicles/RoadBus.h"

#include <algorithm>

using namespace engine;
using people::PassengerState;
using vehicle::BusState;

namespace facilities {

COMPONENT_CODE(AIBus)

namespace {

constexpr float doorSeconds = 1.3f, doorDelay = 0.15f; // as of the player's bus
// 1.3 + 0.15 + 0.5 = 1.95 s: the door needs 1.45 s to shut, which leaves half a second before the
// bus may roll.
constexpr float closingTime = doorSeconds + doorDelay + 0.5f;

} // namespace

void AIBus::FitBuses() {
    // Works on templates, so each bus copied from one has its seats and this component already.
    // The mask must equal that of a bus; an agent of several kinds gets nothing.
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add([](SceneObject& root) {
        const auto brain = root.GetComponent<ai_vehicles::BehaviourTreeVehicleBrain>();
        if (brain && brain->GetAgentType() == ai_vehicles::GetAgentMask(world::VehicleKind::Bus)) {
            people::AddBusInterior(root, world::GetRoadBusMeasures(), world::GetRoadBusSeats());
            root.AddComponent<AIBus>();
        }
    });
}

void AIBus::WhenCreated() {
    BusPassengerBridgeBase::WhenCreated();
    _brain = GetComponent<ai_vehicles::BehaviourTreeVehicleBrain>();
    _appearance = GetComponentInChildren<ai_vehicles::VehicleAppearance>();
}

// Leaves the bus as new for its next use. Disappoint comes before Empty, as it may still put
// somebody aboard from the steps, and Empty is what clears the cabin.
void AIBus::WhenDisabled() {
    Tweens::KillOf(*this);
    _opening = 0.0f;
    _appearance->SetDoor(0.0f);
    SetBusState(BusState::None);
    Disappoint();
    Empty();
}

Ref<people::BusDoor> AIBus::TryGetBusDoor() { return GetComponentInChildren<people::BusDoor>(); }

Ref<people::SittingRow> AIBus::TryGetRandomSittingPoint() {
    const auto rows = GetObject().GetComponentsInChildren<people::SittingRow>();
    const auto free = std::ranges::find_if(rows, [](const auto& row) { return row->IsAvailable(); });
    return free != rows.end() ? *free : nullptr;
}

// --- At a stop ---

void AIBus::EachFrame() {
    constexpr float standing = 0.1f; // m/s
    auto* const agenda = dynamic_cast<ai_vehicles::BusAgenda*>(_brain->GetAgenda());
    const bool isOpen = HasState(BusState::DoorOpened);
    if (!agenda || agenda->GetPhase() != ai_vehicles::BusAgenda::Phase::Boarding) {
        if (isOpen) { // it was called away
            MoveDoor(false);
        }
        // Without a bus agenda there is no stop at which they could get out, so they vanish as
        // soon as nobody is near enough to notice.
        if (!agenda && IsThereAnyPassengerIn() && !IsCabinSeen()) {
            Empty();
        }
        return;
    }
    // With 1.95 s or less left, the door stays shut: it would have to close again at once.
    if (!isOpen && agenda->GetBoardingLeft() > closingTime && _brain->GetSpeed() < standing) {
        MoveDoor(true);
    } else if (isOpen && IsAnybodyUnderWay()) {
        // Holds the time left at what closing needs. When the last one is through, the branch
        // below can close the door without a further wait.
        agenda->StayFor(closingTime);
    } else if (isOpen && agenda->GetBoardingLeft() <= closingTime) {
        MoveDoor(false);
        _brain->GetContext()->orders.AnnounceDeparture();
    }
}

void AIBus::MoveDoor(bool isOpening) {
    // The state changes at once, before the door has moved. Closing replaces all flags, also the
    // place that the stop has set; opening adds to them.
    SetBusState(isOpening ? GetBusState() | BusState::AtStopPoint | BusState::DoorOpened : BusState::EngineOn);
    // An earlier movement must end first, or two tweens would write the same opening. The new one
    // goes on from where the door is now.
    Tweens::KillOf(*this);
    TweenValue(
        this, [this] { return _opening; },
        [this](float opening) {
            _opening = opening;
            _appearance->SetDoor(opening);
        },
        isOpening ? 1.0f : 0.0f, doorSeconds)
        .SetDelay(doorDelay)
        .SetEase(Ease::InOutSine);
}

// Counts those who wait for this very bus and aren't inside, and those aboard who want to get out.
// Somebody who has boarded stays in the list of expected ones but no longer holds the bus up.
bool AIBus::IsAnybodyUnderWay() const {
    const auto isOutside = [this](const Agent& agent) {
        return agent && agent->bus.Get() == this && !agent->Has(PassengerState::InsideBus);
    };
    return std::ranges::any_of(_expected, isOutside) ||
           std::ranges::any_of(GetPassengers(), [](const Ref<vehicle::IPassenger>& passenger) {
               const auto agent = passenger.As<people::CommonPassengerAgent>();
               return agent && agent->Has(PassengerState::ExitBus);
           });
}

void AIBus::Expect(const Agent& passenger) {
    passenger->bus = this;
    _expected.push_back(passenger);
}

void AIBus::Disappoint() {
    for (const Agent& agent : std::exchange(_expected, {})) {
        if (!agent || agent->bus.Get() != this || agent->Has(PassengerState::InsideBus)) {
            continue;
        }
        // He can't be sent back from the steps, so he is put inside at once. The others lose their
        // bus and wait again, which lets the stop give them to a later one.
        if (agent->GetCtx().GetSelf().GetComponent<people::TripWalker>()->IsWalking()) { // on the steps
            agent->ForceEnterBus();
            agent->BoardBus(this);
            continue;
        }
        agent->bus = nullptr;
        agent->state = PassengerState::WaitingForBus | PassengerState::OutSideBus;
    }
}

bool AIBus::IsCabinSeen() const {
    constexpr float reach = 90.0f; // metres
    return people::FigureDriver::GetSquaredDistance(GetObject().GetPosition()) < reach * reach;
}

void AIBus::Empty() {
    const auto passengers = GetPassengers(); // gets shorter meanwhile
    for (const Ref<vehicle::IPassenger>& passenger : passengers) {
        RemovePassenger(passenger);
        if (const auto agent = passenger.As<people::CommonPassengerAgent>()) {
            agent->ReturnToPool();
        }
    }
}

} // namespace facilities
