#include "game/gameflow/ride/RideFeatureAnalytics.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/StopEvents.h"
#include "game/facilities/care/BusConditionEmergency.h"
#include "game/facilities/care/RepairAreaUI.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/intermediate/IntermediateTicketScreen.h"
#include "game/facilities/wash/WashAreaUI.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/RideReport.h"
#include "game/gameflow/ride/AutopilotCinematicLink.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/IntermediateStopSystem.h"
#include "game/gameflow/ride/PauseSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/gameflow/ride/RoadEventManager.h"
#include "game/gameflow/ride/RoadEventSystem.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/garage/condition/BusConditionConfigSO.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/services/ads/AdController.h"
#include "game/sky/WeatherBridge.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/GearKnob.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/weather/EnvironmentDirector.h"

using namespace engine;
using analytics::RideBreadcrumbs;
using foundation::EventBus;
using Income = foundation::EventID::ExtraIncome;
using Passengers = foundation::EventID::IntermediatePaasenger;

namespace gameflow {

COMPONENT_CODE(RideFeatureAnalytics)

void RideFeatureAnalytics::Bind() {
    _quality.Begin();
    GetRide().checkPoints->OnPutBackOnRoad.Add(this, [this] { _quality.CountReroute(); });
    GetRide().care->OnTowOffered.Add(this, [this] { _quality.CountTowOffer(); });
    GetRide().care->OnTowed.Add(this, [this] {
        ++_counts.tows;
        _quality.CountTowAccepted();
    });
    GetRide().cinematic->OnRefused.Add(this, [this] { ++_counts.autopilotRefusals; });
    GetRide().pause->OnGivenUp.Add(this, [this] { ReportUnfinished("abandoned"); });
    GetRide().OnGameStateChanged.Add(this, &RideFeatureAnalytics::HandleStateChanged);
    EventBus::Subscribe(Passengers::ON_PASSEBGER_BOARD_RESLOVED, this, &RideFeatureAnalytics::HandleTicket);
    EventBus::Subscribe(Passengers::On_SKIP_ALL_PASSENGERS, this, &RideFeatureAnalytics::HandleSkipped);
    EventBus::Subscribe(Income::OnExtraIncomeEarned, this, &RideFeatureAnalytics::HandleIncome);
    if (const Ref<cameras::SimCameraLegacyBridge> camera = GetRide().rideCamera) {
        camera->OnNextAsked.Add(this, [this] { ++_counts.cameraTaps; });
    }
    if (const Ref<vehicle::HUDController> hud = GetRide().hudController) {
        if (const auto knob = hud->GetComponentInChildren<vehicle::GearKnob>(true)) {
            knob->_gearChangeButton->OnClicked.Add(this, [this] { ++_counts.gearTaps; });
        }
    }
    if (const auto stations = GetRide().stations) {
        stations->OnReachedPetrolBunk.Add(this, [this](facilities::PetrolBunkItem&) {
            ++_counts.refuelStops;
            RideBreadcrumbs::Push("fuel_bunk");
        });
        stations->OnRefuelled.Add(this, [this] { ++_counts.refuelPaid; });
        stations->OnDismissed.Add(this, [this] { ++_counts.refuelDismissed; });
        stations->OnEmptyTank.Add(this, [this] {
            ++_counts.emptyTanks;
            RideBreadcrumbs::Push("fuel_empty");
        });
    }
    if (const Ref<facilities::IntermediateTicketScreen> tickets = GetRide().shelters->_ticketScreen) {
        tickets->OnSoldToAll.Add(this, [this](int passengers) { _counts.interPaxAccepted += passengers; });
    }
    if (GetRide().care->_repairAreaUI && GetRide().wash->_washAreaUI) {
        GetRide().care->_repairAreaUI->OnRepaired.Add(this, &RideFeatureAnalytics::CountRepair);
        GetRide().wash->_washAreaUI->OnWashed.Add(this, [this] { ++_counts.washes; });
    }
}

void RideFeatureAnalytics::Unbind() {
    GetRide().OnGameStateChanged.Remove(this, &RideFeatureAnalytics::HandleStateChanged);
    EventBus::Unsubscribe(Passengers::ON_PASSEBGER_BOARD_RESLOVED, this, &RideFeatureAnalytics::HandleTicket);
    EventBus::Unsubscribe(Passengers::On_SKIP_ALL_PASSENGERS, this, &RideFeatureAnalytics::HandleSkipped);
    EventBus::Unsubscribe(Income::OnExtraIncomeEarned, this, &RideFeatureAnalytics::HandleIncome);
}

void RideFeatureAnalytics::HandleStateChanged(GameState previous, GameState /*current*/) {
    if (previous != GameState::EngineStartWait) {
        return;
    }
    GetRide().bus->GetVehicleController()->input.OnModify.Add(this, &RideFeatureAnalytics::CountTaps);
    if (const auto emergency = GetRide().bus->TruckTransform->GetComponent<facilities::BusConditionEmergency>()) {
        emergency->OnRepaired.Add(this, &RideFeatureAnalytics::CountRepair);
    }
    if (!GetRide().IsResumed()) {
        _counts.busConditionStart = GetConditionPercent();
    }
}

// Whoever drives in his place presses the same switches.
bool RideFeatureAnalytics::IsDrivenByPlayer() const {
    const Ref<RideDriver> other = GetRide().bus->GetVehicleController()->GetComponent<RideDriver>();
    return IsDriven() && !(other && other->HasWheel());
}

void RideFeatureAnalytics::CountTaps() {
    if (IsDrivenByPlayer()) {
        const VehicleInputValues& pressed = GetRide().bus->GetVehicleController()->input.values;
        _counts.indicatorTaps += pressed.leftBlinker + pressed.rightBlinker + pressed.hazardLights;
        _counts.lightTaps += pressed.lowBeamLights + pressed.highBeamLights;
    }
}

void RideFeatureAnalytics::CountRepair() {
    ++_counts.repairs;
    RideBreadcrumbs::Push("repair");
}

void RideFeatureAnalytics::HandleSkipped() {
    ++_counts.interSkips;
    RideBreadcrumbs::Push("inter_skip");
}

void RideFeatureAnalytics::HandleTicket(const facilities::BoardingDecision& decision) {
    ++(decision.decision ? _counts.interPaxAccepted : _counts.interPaxRefused);
}

// Tickets are sold at shelters, and shops pay at rest stops.
void RideFeatureAnalytics::HandleIncome(const facilities::ExtraIncome& income) {
    const auto bus = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>();
    (bus->IsParkedAtRestStop() ? _counts.restCommission : _counts.interIncome) += RoundToInt(income.extraIncomeAmount);
}

int RideFeatureAnalytics::GetConditionPercent() const {
    const Ref<garage::BusConditionTracker> tracker = GetRide().care->PlayerBusConditionTracker;
    return tracker ? garage::BusConditionConfigSO::ToDisplayPercent(tracker->GetCondition()) : -1;
}

// --- While he drives ---

RideFeatureAnalytics::Switches RideFeatureAnalytics::GetSwitches() const {
    const VehicleController& bus = *GetRide().bus->GetVehicleController();
    const VehicleLights& lights = *bus.GetComponent<VehicleLights>();
    const Ref<CruiseControl> cruise = bus.GetComponent<CruiseControl>();
    return {.horn = bus.input.values.horn,
            .cruise = cruise && cruise->IsOn(),
            .highBeam = lights.highBeams.IsOn(),
            .wipers = bus.GetComponent<vehicle::PlayerVehicleManager>()->wiperReference->IsOn(),
            .cinematic = GetRide().cinematic && GetRide().cinematic->IsOn()};
}

bool RideFeatureAnalytics::IsDriven() const {
    const GameState state = GetRide().GetState();
    return state >= GameState::Playing && state <= GameState::NavigateToRestStop &&
           !services::AdController::IsFullscreenAdShowing();
}

// Many who leave the game on the road don't come back.
void RideFeatureAnalytics::WhenPaused(bool isPaused) {
    if (isPaused && IsDriven() && !std::exchange(_backgroundLogged, true)) {
        ReportUnfinished("backgrounded");
    }
}

void RideFeatureAnalytics::ReportUnfinished(const std::string& reason) {
    ReportRideFail(GetRide(), reason);
    LogRideSummary(reason);
}

// Once it rains, a few last drops still count.
void RideFeatureAnalytics::CountRain(float seconds) {
    constexpr float begins = 0.1f;
    constexpr float ends = 0.02f;
    float rain = 0.0f;
    sky::WeatherBridge::TryGetRain(rain);
    _isRaining = rain > (_isRaining ? ends : begins);
    _rainSeconds += _isRaining ? seconds : 0.0f;
}

void RideFeatureAnalytics::Tick() {
    if (!IsDriven()) {
        return;
    }
    const Switches before = std::exchange(_switches, GetSwitches());
    _counts.hornPresses += _switches.horn && !before.horn;
    _counts.cruiseEngages += _switches.cruise && !before.cruise;
    _counts.wiperTaps += _switches.wipers != before.wipers && IsDrivenByPlayer();
    _counts.cinematicEntries += _switches.cinematic && !before.cinematic;
    _counts.autopilotEngages = _counts.cinematicEntries;
    if (_switches.cruise && !before.cruise) {
        RideBreadcrumbs::Push("cruise");
    }
    if (_switches.cinematic && !before.cinematic) {
        RideBreadcrumbs::Push("ap_on");
    }
    if (_switches.cinematic != before.cinematic) {
        RideBreadcrumbs::Push(_switches.cinematic ? "cine_on" : "cine_off");
    }
    _quality.TickStuckDetection(GetRide(), Time::GetDelta());
    const float seconds = Time::GetUnscaledDelta();
    CountRain(seconds);
    _wiperSeconds += _switches.wipers ? seconds : 0.0f;
    _cinematicSeconds += _switches.cinematic ? seconds : 0.0f;
    _highBeamSeconds += _switches.highBeam ? seconds : 0.0f;
    _nightSeconds += weather::EnvironmentDirector::IsNight() ? seconds : 0.0f;
    if (const Ref<RoadEventManager> events = GetRide().roadEvents->_roadEventManager) {
        const VehicleController& bus = *GetRide().bus->GetVehicleController();
        events->TrackPlayer(bus.GetObject().GetPosition(), bus.GetSpeed(), seconds);
    }
}

// --- At the end, or when it is left ---

analytics::RideFeatureSummaryEventArgs RideFeatureAnalytics::GetCounts() const {
    analytics::RideFeatureSummaryEventArgs counts = _counts;
    counts.highBeamSec += RoundToInt(_highBeamSeconds);
    counts.nightSec += RoundToInt(_nightSeconds);
    counts.rainSec += RoundToInt(_rainSeconds);
    counts.wiperSec += RoundToInt(_wiperSeconds);
    counts.cinematicSec += RoundToInt(_cinematicSeconds);
    counts.autopilotSec = counts.cinematicSec;
    counts.intermediateStops = GetRide().shelters->GetStopsThisRide();
    if (const Ref<RoadEventManager> events = GetRide().roadEvents->_roadEventManager) {
        counts.roadEvents += events->GetReachedCount();
        counts.roadEventDelaySec += RoundToInt(events->GetDelay());
    }
    return counts;
}

void RideFeatureAnalytics::Keep(CheckPointSaveDataItem& left) const {
    left.soFar.report.features = GetCounts();
    left.soFar.report.quality = _quality.GetCounts();
}

void RideFeatureAnalytics::Resume(const CheckPointSaveDataItem& left) {
    _counts = left.soFar.report.features;
    _quality.GoOn(left.soFar.report.quality);
}

void RideFeatureAnalytics::LogRideSummary(const std::string& outcome) {
    _quality.LogRideQuality(GetRide(), outcome);
    if (std::exchange(_rideLogged, true)) {
        return;
    }
    analytics::RideFeatureSummaryEventArgs summary = GetCounts();
    summary.outcome = outcome;
    summary.rideNum = career::PlayerData::Instance()->noOfTripFinishCount + 1;
    summary.busConditionEnd = GetConditionPercent();
    summary.routeUsed = summary.intermediateStops + summary.interSkips + summary.restCommission + summary.repairs +
                            summary.tows + summary.refuelStops + summary.emptyTanks + summary.washes +
                            summary.roadEvents >
                        0;
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(summary);
}

} // namespace gameflow
