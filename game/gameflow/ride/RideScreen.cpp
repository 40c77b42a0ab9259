#include "game/gameflow/ride/RideScreen.h"

#include "engine/ui/Canvas.h"
#include "game/facilities/stops/FoldedOffer.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/people/voices/SpokenCaption.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/InGameMessageService.h"
#include "game/ui/messages/ObjectiveMessageSystem.h"
#include "game/ui/messages/ToastMessageSystem.h"
#include "game/vehicle/hud/BoardingScreenController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/CameraUIController.h"
#include "game/vehicle/hud/CityWelcome.h"
#include "game/vehicle/hud/DriveOffHelp.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/MirrorController.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"

using engine::Ref;

namespace gameflow {

COMPONENT_CODE(RideScreen)

namespace {

enum Place : unsigned {
    Left = 1,         // below the map
    Corner = 2,       // below that, above the wheel: what people say
    Top = 4,          // below the next stop
    RightCard = 8,    // between the state of the bus and the pedals
    Keys = 16,        // that answer
    Pedals = 32,      // just above them
    Guide = 64,       // whom he listens to
    News = 128,       // as wide as they need, from the drawer to the state of the bus
    LeftGlass = 256,  // beside the map, where the cards below it and the drawer reach up
    RightGlass = 512, // lower, behind the cards there
    Right = RightCard | RightGlass
};

unsigned GetPlaces(RidePanel panel) {
    using enum RidePanel;
    switch (panel) {
    case Standstill: // the ride is held for a pause, a question, a photo
    case Hint:       // one thing at a time is enough to read, but he looks into his mirrors
        return Left | Corner | Top | RightCard | Keys;
    case Paper:
    case Weighing:
        return Top | Right | Keys;
    case Boarding:
        return Left | Right;
    case Obstacle: // one of the toasts: the guide waits until it is read
        return Guide;
    case Lesson:
        return Left | Corner | Top | Guide;
    case Toll:
        return Left | Corner | Keys | LeftGlass;
    case Drawer:
        return Left | Corner | Keys | News | LeftGlass;
    case Need:
        return Left | Keys | LeftGlass;
    case RestMenu:
        return Left | Keys;
    case Film: // he only looks on, or the ride is over
        return Left | Corner | Right | Keys;
    case Walk:
    case Question:
        return Right | Keys;
    case Objectives:
        return Left;
    case Penalty:
    case SeatMap:
        return Right;
    case Detour:
        return RightCard;
    case LeftMirror:
        return LeftGlass;
    case RightMirror:
        return RightGlass;
    case Toasts:
        return Top | News;
    case Meal: // its paper reaches up there
    case Greeting:
    case Radio:
        return Top;
    case LowerObjectives: // below the first one
    case Speech:
        return Corner;
    case FoldedOffer:
        return Keys | Pedals;
    case FoldedBreak:
    case FoldedTickets:
    case ViewHint:
        return Pedals;
    }
    return 0;
}

} // namespace

void RideScreen::Add(RidePanel panel, IsOpen isOpen, SetHidden setHidden) {
    _panels[panel] = {std::move(isOpen), std::move(setHidden)};
}

// Once all have opened and closed what they wanted in this frame, so that none of it is seen where it has no place.
void RideScreen::EachLateFrame() {
    unsigned taken = 0;
    for (const auto& [which, panel] : _panels) {
        const unsigned places = GetPlaces(which);
        const bool isHidden = panel.setHidden && (taken & places) != 0;
        if (panel.setHidden) {
            panel.setHidden(isHidden);
        }
        if (!isHidden && panel.isOpen()) {
            taken |= places;
        }
    }
}

// --- What isn't a system's own ---

void RideScreen::Bind() {
    const Ref<Attention> attention = GetRide().attention;
    Add(RidePanel::Standstill, [attention] { return attention->IsRideHeld(); });
    Add(RidePanel::Paper, [attention] { return attention->IsReading(); });
    Add(RidePanel::Film, [this, attention] {
        const bool isBusy = attention->IsReading() || attention->IsTakenBy(Distraction::Walk);
        return (!attention->IsFree() && !isBusy) || GetRide().GetState() == GameState::RideCompleted;
    });
    if (speech) {
        Add(RidePanel::Speech, *speech);
    }
    if (foldedOffer) {
        Add(RidePanel::FoldedOffer, *foldedOffer);
    }
    if (GetRide().hudController) {
        AddHud();
    }
    if (messages) {
        AddMessages();
    }
}

void RideScreen::AddHud() {
    const Ref<vehicle::BusHUDController> hud = GetRide().hudController->GetComponent<vehicle::BusHUDController>();
    const Ref<vehicle::PassengerDetailsController> seats = hud->_passengerDetailsController;
    Add(RidePanel::ViewHint, *hud->GetComponent<vehicle::CameraUIController>());
    const Ref<vehicle::CityWelcome> welcome = hud->GetComponent<vehicle::CityWelcome>();
    Add(RidePanel::Boarding, [hud] { return hud->_boardingScreenController->IsOpen(); });
    Add(RidePanel::Obstacle, [help = hud->GetComponent<vehicle::DriveOffHelp>()] { return help->IsTelling(); });
    Add(RidePanel::Drawer, [seats] { return vehicle::SlideInOptionsUI::IsAnyOpen() && !seats->IsOpen(); });
    Add(
        RidePanel::SeatMap, [seats] { return seats->IsOpen(); },
        [this, seats](bool isHidden) {
            if (isHidden && GetRide().attention->IsFree()) { // after a pause it is as it was
                seats->SetOpen(false);
            }
        });
    const Ref<vehicle::MirrorController> mirrors = hud->GetComponent<vehicle::MirrorController>();
    Add(
        RidePanel::LeftMirror, [mirrors] { return mirrors->GetMirrorTurnedOn(); },
        [mirrors](bool isHidden) { mirrors->SetLeftHidden(isHidden); });
    Add(
        RidePanel::RightMirror, [mirrors] { return mirrors->GetMirrorTurnedOn(); },
        [mirrors](bool isHidden) { mirrors->SetRightHidden(isHidden); });
    Add(RidePanel::Greeting, [welcome] { return welcome->_welcomeTextCanvas->interactable; });
}

void RideScreen::AddMessages() {
    const Ref<ui::ToastMessageSystem> toasts = messages->_toastSystem;
    const Ref<ui::ObjectiveMessageSystem> objectives = messages->_objectiveSystem;
    const Ref<ui::GamePlayNotification> banner = messages->GetComponentInChildren<ui::GamePlayNotification>(true);
    Add(
        RidePanel::Toasts, [=] { return toasts->IsInSight() || banner->IsInSight(); },
        [=](bool isHidden) {
            toasts->SetHeldBack(isHidden);
            banner->SetHeldBack(isHidden);
        });
    Add(
        RidePanel::Objectives, [=] { return objectives->IsInSight(); },
        [=](bool isHidden) { objectives->SetHeldBack(isHidden); });
    Add(RidePanel::LowerObjectives, [=] { return objectives->AreSeveralInSight(); });
}

// The boarding paper leaves messages room beside it. A driver on foot doesn't see it, and what he needs stands on the
// left.
void RideScreen::Tick() {
    if (messages && GetRide().hudController) {
        const auto hud = GetRide().hudController->GetComponent<vehicle::BusHUDController>();
        const Attention& attention = *GetRide().attention;
        const bool hasPaper = !attention.IsTakenBy(Distraction::Walk) || attention.IsTakenBy(Distraction::Commission);
        messages->_toastSystem->SetCovered(hasPaper ? hud->_boardingScreenController->GetCoveredWidth() : 0.0f);
    }
}

} // namespace gameflow
