#include "game/vehicle/hud/DriveOffHelp.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "game/foundation/events/EventID.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;
using Messages = foundation::EventID::InGameMessage;
using foundation::EventBus;

namespace vehicle {

COMPONENT_CODE(DriveOffHelp)

void DriveOffHelp::Init(VehicleController& bus) {
    _hud = GetComponent<HUDController>();
    _vehicle = &bus;
    _bus = bus.GetComponent<BusController>();
    _hud->OnInitialEngineStart.Add(this, &DriveOffHelp::AdviseNewcomer);
    BusEvents::OnAccident.Add(this, [this] {
        _hasCrashed = true;
        _stuckAt = _vehicle->GetObject().GetPosition();
    });
}

// --- What holds the bus ---

static constexpr const char* openDoor = "CloseDoor";

// What has to be released first; none while the driver looks at something else, as at who gets in.
const char* DriveOffHelp::FindObstacle() const {
    if (_hud->GetHUDStatus() != HUDStatus::ShowHUD || !_vehicle->input.isAutomatic) {
        return nullptr;
    }
    if (_bus && _bus->IsDoorOpen() && _bus->IsHeldAtStop()) {
        return _bus->CanCloseDoor() ? openDoor : nullptr;
    }
    if (!_vehicle->engine.IsIgnitionOn()) {
        return "EngineOff";
    }
    if (_hud->IsHandbrakeSet()) {
        return "HandbrakeSet";
    }
    constexpr float patience = 1.5f, tooLong = 4.0f, toAndFro = 8.0f; // seconds
    if (_pushesFor < patience) {
        return _hasCrashed && _stuckFor > toAndFro ? "StillStuck" : nullptr;
    }
    return _stuckFor < tooLong ? "Stuck" : "StillStuck";
}

// In gear, with nothing left to release: it has run against something, or dug itself in. A boom has its own menu, which
// says what opens it.
void DriveOffHelp::CountPushing() {
    constexpr float moves = 0.3f; // m/s
    constexpr float pressed = 0.5f;
    constexpr float away = 12.0f; // metres; until then he is still stuck there
    const Vector3 here = _vehicle->GetObject().GetPosition();
    const bool isSetBack = _vehicle->GetComponent<Body>()->IsKinematic(); // onto the road, perhaps right beside
    if (isSetBack || Distance(here, _stuckAt) > away) {
        _stuckAt = here;
        _stuckFor = 0.0f;
        _hasCrashed = false;
    }
    const float pedals = _vehicle->input.GetVertical();
    const bool isHeld = _vehicle->IsFreeToDrive() && !ui::FocusArea::TakesKeys() && _vehicle->GetSpeed() <= moves;
    const bool isPushing = isHeld && pedals > pressed;
    const bool isTrying = isPushing || (_hasCrashed && std::abs(pedals) > pressed);
    _pushesFor = isPushing ? _pushesFor + Time::GetDelta() : isHeld ? _pushesFor : 0.0f;
    _stuckFor += isTrying ? Time::GetDelta() : 0.0f;
}

// A held bus doesn't hear of it. With its door open, the brake asks for the same: to back out.
bool DriveOffHelp::IsPedalPressed() const {
    constexpr float pressed = 0.1f;
    return std::ranges::any_of(VehicleInputProvider::GetAll(), [this](const Ref<VehicleInputProvider>& provider) {
        return provider->GetThrottle() > pressed || (_obstacle == openDoor && provider->GetBrake() > pressed);
    });
}

// Whoever has touched a switch may not have noticed, and hears it without a pedal, once the drawer has folded away.
void DriveOffHelp::EachLateFrame() {
    constexpr double interval = 1.0; // seconds; the message stays for as long as he presses
    if (!_vehicle) {
        return;
    }
    CountPushing();
    const char* last = std::exchange(_obstacle, FindObstacle());
    const bool isNew = _obstacle != last;
    if (isNew && last) {
        EventBus::Publish(Messages::Disable, last);
    }
    const bool isSwitched = isNew && _obstacle != openDoor;
    const bool isInVain = _obstacle && Time::GetNow() - _toldAt > interval && IsPedalPressed();
    if (isInVain) {
        SlideInOptionsUI::CloseAny(); // he is done with the drawer, which keeps messages back
    }
    if (_obstacle && (isSwitched || isInVain)) {
        _toldAt = Time::GetNow();
        EventBus::Publish(Messages::Show, _obstacle, ui::MessageDisplayPriority::High);
    }
}

bool DriveOffHelp::IsTelling() const {
    constexpr double seconds = 3.5;
    return _obstacle && Time::GetNow() - _toldAt < seconds;
}

// --- Newcomers ---

void DriveOffHelp::AdviseNewcomer() { StartRoutine(AwaitFirstMetres()); }

// Whether the door comes next, and not the throttle.
bool DriveOffHelp::IsDoorNext() const {
    return _bus && (_bus->IsDoorOpen() || (_bus->CanOpenDoor() && !_bus->IsReadyToSetOut()));
}

// Whoever has only those left to do, and stands, may need a hint. An empty bus is on its way to its first stand, which
// lies just ahead: who holds the pedal runs past it.
Routine DriveOffHelp::AwaitFirstMetres() {
    constexpr double patience = 5.0;  // seconds
    constexpr float pullsAway = 1.5f; // m/s
    const auto drives = [this] { return !_vehicle || _vehicle->GetSpeed() >= pullsAway; };
    for (double standsFor = 0.0; standsFor < patience; standsFor += Time::GetDelta()) {
        co_await NextFrame();
        if (drives()) {
            co_return;
        }
        const bool isNext = _hud->GetHUDStatus() == HUDStatus::ShowHUD && !_obstacle && !IsDoorNext();
        standsFor = isNext ? standsFor : 0.0;
    }
    const char* advice = _bus && !_bus->IsThereAnyPassenger() ? "RollIntoBox" : "DriveOff";
    EventBus::Publish(Messages::Show, advice, ui::MessageDisplayPriority::Medium);
    co_await Until(drives);
    EventBus::Publish(Messages::Disable, advice);
}

} // namespace vehicle
