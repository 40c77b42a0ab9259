// How the customization screen is built.

#include "game/career/currencies/PriceText.h"
#include "game/menus/garage/CustomizationScreenControllerV2.h"
#include "game/menus/garage/TruckNameSelectionPanel.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;
using garage::CustomizationItemState;

namespace menus {

COMPONENT_CODE(CustomizationSampleCard)
COMPONENT_CODE(CustomizationScreenControllerV2)

void CustomizationSampleCard::Build(CardButton& sample) {
    CustomizationSampleCard& card = sample.GetObject().AddComponent<CustomizationSampleCard>();
    SceneObject& content = GetCardContent(sample);
    content.GetComponent<LinearLayout>()->padding = {8, 8, 8, 12};
    content.GetComponent<LinearLayout>()->spacing = 2.0f;
    card.icon = &content.AddChild("Picture").AddComponent<Image>();
    card.icon->takesPointers = false;
    card.icon->box.radius = 20.0f;
    FixSize(*card.icon, {size.x - 16.0f, 127.0f});
    card._soundIcon = &AddIcon(card.icon->GetObject(), Icon::Horn, 60.0f, colors::snow);
    card._soundIcon->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {60.0f, 60.0f});
    card.title = &FillRow(AddLine(content, " ", 27.0f, colors::ink));
    CenterText(*card.title);
    card.cost = &AddLine(content, " ", 25.0f, colors::softInk);
    Image& mark = sample.GetObject().AddChild("In Cart").AddComponent<Image>();
    mark.takesPointers = false;
    mark.box = {.top = colors::leaf, .bottom = Shade(colors::leaf, 0.9f), .radius = 20.0f};
    mark.GetComponent<RectTransform>()->Place({0, 1}, {14, -14}, {40, 40});
    AddIcon(mark.GetObject(), Icon::Plus, 26.0f).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {26, 26});
    card.inCart = &mark.GetObject();
}

void CustomizationSampleCard::ShowState(const garage::LookOffer& offer) {
    const std::string price = !offer.price                    ? "Locked"
                              : offer.price->buyingValue == 0 ? "Free"
                                                              : GetPriceText(*offer.price);
    cost->SetText(offer.state == CustomizationItemState::Equipped ? "On your bus"
                  : offer.state == CustomizationItemState::Bought ? "Yours"
                  : offer.state == CustomizationItemState::Locked ? "A daily gift"
                                                                  : price);
    inCart->SetActive(offer.state == CustomizationItemState::AddedToCart);
}

void CustomizationScreenControllerV2::BuildPaper(SceneObject& paper, CustomizationScreenControllerV2& screen) {
    screen._truckNameInputField = &AddInputField(paper, "Its name");
    screen._truckNameInputField->characterLimit = longestBusName;
    SceneObject& company = AddRow(paper, 12.0f).GetObject();
    screen._companyName = &FillRow(ShowAsWritten(AddLine(company, " ", 27.0f, colors::softInk, false)));
    Button& brand = AddIconButton(company, Icon::Company, ButtonKind::Quiet, 58.0f);
    NameForRing(brand, "Company look");
    brand.OnClicked.AddAuthored(&screen, &CustomizationScreenControllerV2::OpenBranding);
    LinearLayout& worn = AddColumn(paper, 7.0f);
    worn.expandsWidth = true;
    screen._worn = &worn.GetObject();
    AddSpace(paper);
    SceneObject& row = AddRow(paper, 12.0f).GetObject();
    Button& amenities = AddButton(row, "Amenities", ButtonKind::Quiet, Icon::Seat);
    FitIntoRow(amenities);
    FixHeight(amenities, 72.0f);
    AddMenuKey(amenities, MenuKey::Second); // the ring gets there only behind all cards
    amenities.OnClicked.AddAuthored(&screen, &CustomizationScreenControllerV2::OpenAmenities);
    screen._resetBtn = &AddIconButton(row, Icon::Refresh, ButtonKind::Quiet, 72.0f);
    NameForRing(*screen._resetBtn, "As it was");
    screen._buyBtn = &AddButton(paper, "Paint", ButtonKind::Primary);
    FixHeight(*screen._buyBtn, 104.0f);
    AddMenuKey(*screen._buyBtn, MenuKey::Yes);
}

void CustomizationScreenControllerV2::Build(SceneObject& root) {
    auto& screen = root.AddComponent<CustomizationScreenControllerV2>();
    const YardFrame frame = AddYardFrame(screen, CustomizationSampleCard::size);
    screen._cardSelector = &frame.cards;
    CustomizationSampleCard::Build(*frame.cards.GetSamplerCard());
    SceneObject& bar = AddBar(screen);
    screen._areaSelector = &AddNamedTabs(bar, {"Outside", "Inside"});
    screen._tabSelector = &AddNamedTabs(bar, std::vector<std::string>(6, " "));
    LinearLayout& second = AddRow(root);
    second.GetComponent<RectTransform>()->Place({0, 1}, {48.0f, -146.0f}, {1000.0f, 76.0f});
    screen._secondBar = &second.GetObject();
    SceneObject& parts = root.AddChild("Parts");
    parts.AddComponent<RectTransform>().Place({0, 0}, {60.0f, 306.0f}, {1000.0f, 76.0f});
    parts.AddComponent<LinearLayout>().isVertical = false;
    screen._partSelector = &AddNamedTabs(parts, std::vector<std::string>(4, " "));
    BuildPaper(frame.paper, screen);
    screen._hornPreviewSource = &root.AddComponent<AudioSource>();
    screen._hornPreviewSource->spatialBlend = 0.0f;
}

} // namespace menus
