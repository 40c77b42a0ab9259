#include "game/menus/showroom/GetYourFirstTruck.h"

#include "engine/core/Format.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/jobs/economy/Fares.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;
using garage::BusDeals;
using garage::VehicleSO;

namespace menus {

COMPONENT_CODE(RentTruckBtn)
COMPONENT_CODE(GetYourFirstTruck)

static const VehicleSO& GetModel(garage::VehicleID id) {
    Ref<VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
    return *model;
}

std::string TellOfLendersShare() {
    return Format("A rented one brings {0} % of its pay.", RoundToInt((1.0f - jobs::Fares::lendersShare) * 100.0f));
}

// --- How it looks ---

static RentTruckBtn& AddOffer(SceneObject& row, const VehicleSO& model) {
    constexpr Vector2 photo{416.0f, 240.0f};
    Image& panel = AddPanel(row, model.vehicleName, PanelKind::Card);
    LinearLayout& column = panel.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 14.0f;
    column.padding = {18, 18, 18, 20};
    SceneObject& card = panel.GetObject();
    RentTruckBtn& offer = card.AddComponent<RentTruckBtn>();
    offer.truckID = model.vehicleID;
    offer.photo = &card.AddChild("Bus").AddComponent<Image>();
    offer.photo->takesPointers = false;
    offer.photo->box.radius = 18.0f;
    FixSize(*offer.photo, photo);
    CenterText(FillRow(AddLine(card, model.vehicleName, 38.0f, colors::ink)));
    offer.adCountText = &FillRow(AddLine(card, " ", 26.0f, colors::softInk));
    CenterText(*offer.adCountText);
    offer.button = &services::AddWatchAdButton(card, "Rent for a ride", services::RewardGiven::RentTruck);
    return offer;
}

void GetYourFirstTruck::Build(SceneObject& root) {
    GetYourFirstTruck& screen = root.AddComponent<GetYourFirstTruck>();
    const ScreenFrame frame = AddScreenFrame(screen, "Your first bus", 1520.0f);
    AddText(frame.content, "Drive one of these for a ride, or buy a bus that stays yours. " + TellOfLendersShare(),
            TextKind::Body, colors::softInk);
    SceneObject& row = AddRow(frame.content, 28.0f).GetObject();
    std::vector<Ref<VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(garage::BusType::Economy, models);
    for (const Ref<VehicleSO>& model : models) {
        if (model->canBeRented) {
            screen.rentTruckBtns.push_back(&AddOffer(row, *model));
        }
    }
    screen.gotoShowroombtn = &AddButton(frame.content, "Go to showroom", ButtonKind::Primary, Icon::Bus);
    FixHeight(*screen.gotoShowroombtn, 104.0f);
    AddMenuKey(*screen.gotoShowroombtn, MenuKey::Yes);
    FitToContent(frame);
}

void RentTruckBtn::Refresh() {
    const VehicleSO& model = GetModel(truckID);
    garage::VehicleID rented{};
    const bool canRent = !garage::GarageSaveData::HasTrucks() && !garage::GarageSaveData::TryGetRentedTruck(rented);
    const int watched = model.adNeedsToRent - BusDeals::GetAdsToRent(model);
    button->SetInteractable(canRent);
    adCountText->SetText(!canRent                  ? (rented == truckID ? "You have rented it" : " ")
                         : model.adNeedsToRent > 1 ? Format("{0}/{1} ads", watched, model.adNeedsToRent)
                                                   : "One ad");
    BusStudio::Get().Photograph(*photo, {.design = model.design, .outfit = model.livery, .isKept = true});
}

// --- What it does ---

void GetYourFirstTruck::OnInit() {
    CanvasScreen::OnInit();
    gotoShowroombtn->OnClicked.Add(
        this, [this] { GetScreenController()->UpdateScreen(screens::showroom, ScreenParameter::OpenExclusive()); });
    for (const Ref<RentTruckBtn>& offer : rentTruckBtns) {
        offer->button->OnAdWatchedEvent.Add(this, [this, offer] { AdWatched(*offer); });
    }
}

void GetYourFirstTruck::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    for (const Ref<RentTruckBtn>& offer : rentTruckBtns) {
        offer->Refresh();
    }
}

void GetYourFirstTruck::AdWatched(RentTruckBtn& offer) {
    if (!BusDeals::WatchedAdToRent(GetModel(offer.truckID))) {
        return offer.Refresh();
    }
    GetScreenController()->UpdateScreen(screens::jobs,
                                        ScreenParameter::OpenExclusive().SetData(NewJobMenu::contractsTab));
}

} // namespace menus
