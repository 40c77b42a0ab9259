// What the showroom looks like: the yard with the bus stays free above the cards.

#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

namespace {

void AddTypes(TruckShowRoomMenu& screen) {
    std::vector<std::string> names = {"All"};
    for (const garage::TruckTypeAndLevelData& type : garage::GarageInfo::Get().truckInfo->truckTypeAndLevelDatas) {
        names.emplace_back(ToText(type.truckType));
    }
    SceneObject& bar = AddBar(screen);
    screen._truckTypes = &AddNamedTabs(bar, names, TabSize::Small);
    screen._fullScreenButton = &AddIconButton(bar, Icon::Eye, ButtonKind::Dark, 76.0f);
    NameForRing(*screen._fullScreenButton, "Look closer");
}

void AddDetails(SceneObject& details, TruckShowRoomMenu& screen) {
    screen._truckDetailsDisplayCard = &TruckDetailsDisplayCard::Add(details);
    SceneObject& comfort = *screen._truckDetailsDisplayCard->amenitiesCount->GetObject().GetParent();
    screen._amenitiesButton = &AddIconButton(comfort, Icon::Seat, ButtonKind::Quiet, 56.0f);
    screen._amenitiesButton->GetObject().SetName("Amenities");
    NameForRing(*screen._amenitiesButton, "Amenities");
    AddSpace(details);
    screen._paints = &AddNamedTabs(details, {"Company", "Factory"}); // as it comes, and as it was built

    LinearLayout& price = AddRow(details);
    screen._priceText = &FillRow(AddLine(price.GetObject(), " ", 46.0f, colors::ink));
    screen._noOfTrucksOwnedText =
        &AddLine(price.GetObject(), " ", 28.0f, colors::leaf, true, HorizontalAlignment::Right);
    screen._purchaseInfoText = &AddText(details, " ", TextKind::Small, colors::berry);
    screen._rentTruckButton = &AddButton(details, "Rent for one ride", ButtonKind::Quiet, Icon::Ad);
    FixHeight(*screen._rentTruckButton, 72.0f);
    screen._lockButton = &AddButton(details, "Level", ButtonKind::Quiet, Icon::Lock);
    screen._purchaseButton = &AddButton(details, "Buy", ButtonKind::Primary, Icon::Bus);
    for (const Ref<Button>& button : {screen._lockButton, screen._purchaseButton}) {
        FixHeight(*button, 104.0f);
        AddMenuKey(*button, MenuKey::Yes);
    }
    SetPayment(*screen._purchaseButton, Payment::Asked);
}

} // namespace

void TruckShowRoomMenu::Build(SceneObject& root) {
    TruckShowRoomMenu& screen = root.AddComponent<TruckShowRoomMenu>();
    const YardFrame frame = AddYardFrame(screen, ShowRoomTruckCard::size);
    screen._truckCards = &frame.cards;
    ShowRoomTruckCard::Build(*frame.cards.GetSamplerCard());
    for (SceneObject* part : root.GetChildren()) {
        if (part->GetName() != "Preview") { // where a finger turns the bus
            screen._menuElements.emplace_back(part);
        }
    }
    AddTypes(screen);
    screen._menuElements.emplace_back(&screen._truckTypes->GetObject());
    AddDetails(frame.paper, screen);
}

} // namespace menus
