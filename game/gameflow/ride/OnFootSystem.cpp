#include "game/gameflow/ride/OnFootSystem.h"

#include "engine/physics/Physics.h"
#include "engine/ui/Canvas.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/facilities/foot/BaseInteraction.h"
#include "game/facilities/foot/BedRest.h"
#include "game/facilities/foot/Interactor.h"
#include "game/facilities/foot/PlayerCharacterCameraInput.h"
#include "game/facilities/foot/PlayerCharacterController.h"
#include "game/facilities/foot/PlayerTruckExitPoint.h"
#include "game/facilities/foot/WalkPanel.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/BoardingScreenController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"

using namespace engine;
using facilities::BaseInteraction;

namespace gameflow {

COMPONENT_CODE(OnFootSystem)

void OnFootSystem::Bind() {
    GetRide().rest->OnCommissionDue.Add(this, &OnFootSystem::ExpectCash);
    GetRide().screen->Add(RidePanel::Walk, [this] { return _isOnFoot && !_isServed; });
    if (GetRide().driver->restMenu) {
        GetRide().driver->restMenu->OnGetOut.Add(this, &OnFootSystem::OnTruckExit);
    }
}

void OnFootSystem::Unbind() { GetRide().rest->OnCommissionDue.Remove(this, &OnFootSystem::ExpectCash); }

// --- Out and in ---

// A step or two back from the door, when a pillar of the platform's roof would stand before the camera behind him.
static Vector3 FindClearPlace(Vector3 exit, Quaternion view) {
    constexpr Vector3 picture{0.2f, 1.7f, -1.2f}, room{1.2f, 0.4f, 1.8f}; // metres from him, and to each side
    constexpr float farthest = 2.5f, step = 0.5f;
    for (float back = 0.0f; back <= farthest; back += step) {
        const Vector3 place = exit + view * Vector3::Back() * back;
        if (Physics::IsBoxFree(place + view * picture, room, view, {.layers = foundation::wallLayers})) {
            return place;
        }
    }
    return exit;
}

void OnFootSystem::OnTruckExit() {
    SceneObject& bus = *GetRide().bus->TruckTransform;
    if (_isOnFoot || !GetRide().attention->IsFree() ||
        !bus.GetComponent<vehicle::BusController>()->HasState(vehicle::BusState::AtReststop)) {
        return;
    }
    if (!_exitPoint) {
        _exitPoint = &facilities::PlayerTruckExitPoint::Attach(bus);
        _exitPoint->OnInteract.Add(this, &OnFootSystem::OnPlayerEnteredTruck);
    }
    _isOnFoot = true;
    GetRide().attention->Take(Distraction::Walk);
    GetRide().bus->PlayerDriver->SetActive(false);
    GetRide().SetCutsceneCamera(true);
    _exitPoint->OnExitVehicle();
    constexpr float alongBus = 10.0f; // degrees: with his back to it, it would stand where the camera wants to be
    const Quaternion view = bus.GetRotation() * Quaternion::Euler(0, alongBus, 0);
    character->Appear(FindClearPlace(_exitPoint->GetObject().GetPosition(), view), view);
    OfferSpots();
    if (GetRide().destination->GetNeedToVisitRestStop()) {
        ui::ShowToast("Your share is in the cash box once all are back. In the bus you can skip the wait.");
    }
}

void OnFootSystem::OnPlayerEnteredTruck() {
    if (!std::exchange(_isOnFoot, false)) {
        return;
    }
    for (const Ref<BaseInteraction>& spot : GetRide().rest->GetSpots()) {
        spot->TogglePinkMarker(false);
    }
    character->Vanish();
    GetRide().SetCutsceneCamera(false);
    GetRide().bus->PlayerDriver->SetActive(true);
    GetRide().attention->Release(Distraction::Walk);
    TakeCash();
}

// --- What he does there ---

static const char* GetName(const Ref<BaseInteraction>& spot) {
    return spot.As<facilities::FoodInteraction>()             ? "Tea"
           : spot.As<facilities::CashCollectionInteraction>() ? "Cash box"
                                                              : "Bed";
}

// The cash box only while something is in it, and the bed to who is tired: it stands near the bus.
bool OnFootSystem::IsOfUse(const Ref<BaseInteraction>& spot) const {
    constexpr float rested = 0.95f;
    if (spot.As<facilities::CashCollectionInteraction>()) {
        return _isCashDue;
    }
    return spot.As<facilities::FoodInteraction>() ||
           GetRide().driver->needs->GetAmount(facilities::PlayerParameterType::Sleep) < rested;
}

void OnFootSystem::OfferSpots() {
    facilities::Interactor& reach = *character->interactor;
    std::vector<facilities::WalkPanel::Place> places;
    for (const Ref<BaseInteraction>& spot : GetRide().rest->GetSpots()) {
        spot->isActive = IsOfUse(spot);
        if (!spot->isActive) {
            spot->TogglePinkMarker(false);
            continue;
        }
        spot->OnInteract.Clear();
        spot->OnInteract.Add(this, [this, spot] { Use(spot); });
        spot->StartRoutine(spot->SpawnArrowMarker());
        reach.RegisterInteractable(spot);
        places.push_back({GetName(spot), spot->pinkMarkerPoint});
    }
    reach.RegisterInteractable(_exitPoint);
    places.push_back({"Bus door", _exitPoint->arrowMarkerPoint});
    character->panel->SetPlaces(std::move(places));
}

void OnFootSystem::Use(Ref<BaseInteraction> spot) {
    facilities::RestStopMenu& menu = *GetRide().driver->restMenu;
    if (spot.As<facilities::CashCollectionInteraction>()) {
        TakeCash();
        OfferSpots();
        return;
    }
    _isServed = true;
    menu.Unfold();
    if (spot.As<facilities::FoodInteraction>()) {
        menu.OpenFoodMenu();
    } else {
        character->GetComponent<facilities::BedRest>()->LieDown(spot->GetObject());
        menu.OpenSleepMenu();
    }
}

void OnFootSystem::ExpectCash() {
    _isCashDue = _isOnFoot;
    if (_isCashDue) {
        OfferSpots();
    }
}

void OnFootSystem::ShowPanel() const {
    const GameManager& ride = GetRide();
    const facilities::PlayerParameter& needs = *ride.driver->needs;
    const vehicle::BusHUDController& hud = *ride.hudController->GetComponent<vehicle::BusHUDController>();
    const RestStopSystem::Visitors visitors = ride.rest->CountVisitors();
    character->panel->Show({.position = character->GetObject().GetPosition(),
                            .cash = career::PlayerData::Instance()->cash,
                            .food = needs.GetAmount(facilities::PlayerParameterType::Hungry),
                            .sleep = needs.GetAmount(facilities::PlayerParameterType::Sleep),
                            .visitors = visitors.all,
                            .back = visitors.back,
                            .wait = hud._boardingScreenController->GetWait(),
                            .areAllBack = !ride.destination->GetNeedToVisitRestStop(),
                            .timeLeft = hud.GetTimeLeft(),
                            .isCovered = ride.driver->restMenu->IsOpen()});
}

void OnFootSystem::TakeCash() {
    if (std::exchange(_isCashDue, false)) {
        GetRide().rest->OpenCommission();
    }
}

// A player on foot walks on after his meal: the menu's choice between the two is for a driver in his bus.
void OnFootSystem::Tick() {
    const Ref<facilities::RestStopMenu> menu = GetRide().driver->restMenu;
    if (_isServed && menu->_optionContainer->interactable) {
        _isServed = false;
        character->GetComponent<facilities::BedRest>()->GetUp();
        OfferSpots();
        character->interactor->Referesh();
    }
    if (_isOnFoot) {
        ShowPanel();
        character->GetComponent<facilities::PlayerCharacterCameraInput>()->isHeld =
            menu->IsOpen() || GetRide().attention->IsTakenBy(Distraction::Commission);
    }
}

} // namespace gameflow
