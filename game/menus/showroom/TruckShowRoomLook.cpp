// What the showroom looks like: the yard with the bus stays free above the cards.

#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/ui/MoreShade.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

namespace {

constexpr float margin = 48.0f;
constexpr float barHeight = 96.0f;
constexpr float detailsWidth = 550.0f;

void AddTypes(TruckShowRoomMenu& screen) {
    std::vector<std::string> names = {"All"};
    for (const garage::TruckTypeAndLevelData& type : garage::GarageInfo::Get().truckInfo->truckTypeAndLevelDatas) {
        names.emplace_back(ToText(type.truckType));
    }
    screen._truckTypes = &AddNamedTabs(AddBar(screen), names, TabSize::Small);
}

void AddCards(SceneObject& root, TruckShowRoomMenu& screen) {
    constexpr float height = ShowRoomTruckCard::size.y + 52.0f;
    SceneObject& place = root.AddChild("Cards");
    place.AddComponent<RectTransform>()
        .SetPivot({0, 0})
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({margin - 12.0f, 24.0f}, {-margin - detailsWidth - 24.0f, 24.0f + height});
    LinearLayout& column = place.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    screen._truckCards = &AddCarousel(place, ShowRoomTruckCard::size);
    ShowRoomTruckCard::Build(*screen._truckCards->GetSamplerCard());
    const Color none = colors::night.WithAlpha(0.0f); // the yard lies behind, and the arrows say that there is more
    place.GetComponentInChildren<MoreShade>(true)->SetGround(none, none);
}

void AddDetails(SceneObject& root, TruckShowRoomMenu& screen) {
    Image& paper = AddPanel(root, "Details", PanelKind::Window);
    paper.GetObject().SetTag("AnimateRect");
    paper.GetComponent<RectTransform>()
        ->SetAnchors({1, 0}, {1, 1})
        .SetOffsets({-margin - detailsWidth, margin}, {-margin, -barHeight - 64});
    SceneObject& details = paper.GetObject();
    LinearLayout& column = details.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 12.0f;
    column.padding = {36, 34, 36, 36};
    screen._truckDetailsDisplayCard = &TruckDetailsDisplayCard::Add(details);
    AddSpace(details);

    LinearLayout& price = AddRow(details);
    screen._priceText = &FillRow(AddLine(price.GetObject(), " ", 46.0f, colors::ink));
    screen._noOfTrucksOwnedText =
        &AddLine(price.GetObject(), " ", 28.0f, colors::leaf, true, HorizontalAlignment::Right);
    screen._purchaseInfoText = &AddText(details, " ", TextKind::Small, colors::berry);
    screen._rentTruckButton = &AddButton(details, "Rent for one ride", ButtonKind::Quiet, Icon::Play);
    FixHeight(*screen._rentTruckButton, 72.0f);
    screen._lockButton = &AddButton(details, "Level", ButtonKind::Quiet, Icon::Lock);
    screen._purchaseButton = &AddButton(details, "Buy", ButtonKind::Primary, Icon::Bus);
    for (const Ref<Button>& button : {screen._lockButton, screen._purchaseButton}) {
        FixHeight(*button, 104.0f);
        AddMenuKey(*button, MenuKey::Yes);
    }
}

} // namespace

void TruckShowRoomMenu::Build(SceneObject& root) {
    Image& shade = root.AddChild("Shade").AddComponent<Image>();
    shade.takesPointers = false;
    shade.GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0}).SetOffsets({0, 0}, {0, 420});
    shade.box = {.top = colors::night.WithAlpha(0.0f), .bottom = colors::night.WithAlpha(0.75f)};
    TruckShowRoomMenu& screen = root.AddComponent<TruckShowRoomMenu>();
    AddTypes(screen);
    AddCards(root, screen);
    AddDetails(root, screen);
}

} // namespace menus
