#include "game/gameflow/ride/DetourWay.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/DetourGoal.h"
#include "game/gameflow/ride/DetourOffers.h"
#include "game/gameflow/ride/DetourPlaces.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PumpVisit.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"

#include <utility>

using namespace engine;
using facilities::ReRouteType;

namespace gameflow {

static const char* GetName(DetourType detour) {
    return detour == DetourType::Wash ? "Wash" : detour == DetourType::RestStop ? "Rest Stop" : "Fuel Station";
}

void DetourWay::Begin(DetourType detour) {
    if (detour == DetourType::None) {
        return;
    }
    if (_goal.GetKind() == DetourType::None) {
        _stateBefore = GetRide().GetState();
    }
    const bool wantsWash = _goal.GetKind() == DetourType::Wash || _next == DetourType::Wash;
    _next = detour == DetourType::RestStop && _goal.IsStation() ? _goal.GetKind() : DetourType::None;
    if (detour == DetourType::FuelStation && wantsWash) {
        _offers.Add(DetourType::Wash); // he still wants it after that
    }
    _goal.Set(detour);
    _misses = 0;
    ShowChosen();
    _pump.Expect(detour);
    GetRide().SetState(_goal.IsStation() ? GameState::NavigateToFuelStation : GameState::NavigateToRestStop);
    foundation::GameDebug::Log(
        Format("[GameManager.FacilitySystem] Detour → {0} (return to {1})", ToText(detour), ToText(_stateBefore)));
    GetRide().gps->RefreshDestinationAndExtendRoute();
}

bool DetourWay::End(DetourType detour) {
    if (detour == DetourType::None || detour != _goal.GetKind()) {
        return false;
    }
    _goal.Set(DetourType::None);
    GetRide().SetState(_stateBefore);
    foundation::GameDebug::Log(
        Format("[GameManager.FacilitySystem] Detour ended → {0}, restored {1}", ToText(detour), ToText(_stateBefore)));
    GetRide().hudController->GetComponent<vehicle::BusHUDController>()->LeadToEnd();
    GetRide().gps->RefreshDestinationAndExtendRoute();
    ShowChosen();
    Begin(std::exchange(_next, DetourType::None));
    return true;
}

void DetourWay::Arrive(DetourType detour) {
    if (_next == detour) {
        _next = DetourType::None;
    }
    End(detour);
}

void DetourWay::TellOrder() const {
    ui::ShowToast(_next == DetourType::Wash ? "The rest stop comes first, then the wash."
                                            : "The rest stop comes first, then the fuel station.");
}

void DetourWay::Follow() {
    _sinceLook += Time::GetDelta();
    if (_goal.GetKind() == DetourType::None || _sinceLook < lookInterval ||
        GetRide().attention->IsTakenBy(Distraction::Wash)) {
        return;
    }
    _sinceLook = 0.0f;
    if (!_goal.Update() && _goal.IsStation() && GetRide().gps->way) {
        LeadToLaterStation();
    }
}

// He reads where he is led, though its tile hasn't come yet. One that he has driven past, or across the median, doesn't
// count.
void DetourWay::LeadToLaterStation() {
    const float way = _places.MeasureToLaterStation();
    if (way < infinity) {
        _misses = 0;
        ShowStop(GetName(_goal.GetKind()), way);
    } else if (++_misses >= mostMisses) {
        _places.TellNoneLeft(_goal.GetKind());
        End(_goal.GetKind());
    }
}

// --- What he sees of it ---

void DetourWay::Show() const {
    if (_goal.GetPlace() && GetRide().gps->way) {
        ShowStop(GetName(_goal.GetKind()), GetRide().gps->GetDistanceTo(*_goal.GetPlace()));
    }
}

void DetourWay::ShowStop(const char* name, float metres) const {
    auto& hud = *GetRide().hudController->GetComponent<vehicle::BusHUDController>();
    hud.UpdateStop(name);
    hud.SetDistanceToStop(hud.ToJourney(metres));
}

void DetourWay::ShowChosen() const {
    if (_card) {
        _card->ShowWay(_goal.GetKind() == DetourType::FuelStation ? ReRouteType::FuelStation
                       : _goal.GetKind() == DetourType::Wash      ? ReRouteType::Wash
                       : GetRide().rest->IsBreakPlanned()         ? ReRouteType::RestStop
                                                                  : ReRouteType::None);
    }
}

} // namespace gameflow
