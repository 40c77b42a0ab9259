#include "game/menus/garage/CustomizationScreenControllerV2.h"

#include "engine/assets/Resources.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"

#include <algorithm>
#include <array>

using namespace engine;
using namespace ui;
using career::ItemBuyValueData;
using gameflow::MainMenuController;
using garage::ColorCustomizablePart;
using garage::ColorCustomizationValue;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(CustomizationSampleCard)
COMPONENT_CODE(CustomizationScreenControllerV2)

// --- How it looks ---

void CustomizationSampleCard::Build(CardButton& sample) {
    CustomizationSampleCard& card = sample.GetObject().AddComponent<CustomizationSampleCard>();
    SceneObject& content = GetCardContent(sample);
    card._colorImg = &content.AddChild("Color").AddComponent<Image>();
    card._colorImg->takesPointers = false;
    card._colorImg->box = {.top = Color::White(), .bottom = Shade(Color::White(), 0.86f), .radius = 18.0f};
    FixSize(*card._colorImg, {size.x - 32.0f, 100.0f});
    card._soundIcon = &AddIcon(card._colorImg->GetObject(), Icon::Horn, 60.0f, colors::snow);
    card._soundIcon->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {60.0f, 60.0f});
    card.title = &FillRow(AddLine(content, " ", 28.0f, colors::ink));
    CenterText(*card.title);
    card.cost = &AddLine(content, " ", 26.0f, colors::softInk);
}

static constexpr std::array parts{ColorCustomizablePart::Truck, ColorCustomizablePart::Cargo};

static CustomizationScreenControllerV2::ChosenColor AddChosenColor(SceneObject& paper) {
    SceneObject& row = AddRow(paper, 16.0f).GetObject();
    Image& patch = row.AddChild("Color").AddComponent<Image>();
    patch.takesPointers = false;
    patch.box = {.top = Color::White(), .bottom = Shade(Color::White(), 0.86f), .radius = 12.0f};
    FixSize(patch, {52.0f, 52.0f});
    return {&patch, &FillRow(AddLine(row, " ", 30.0f, colors::ink))};
}

void CustomizationScreenControllerV2::Build(SceneObject& root) {
    auto& screen = root.AddComponent<CustomizationScreenControllerV2>();
    const YardFrame frame = AddYardFrame(screen, CustomizationSampleCard::size);
    screen._cardSelector = &frame.cards;
    CustomizationSampleCard::Build(*frame.cards.GetSamplerCard());
    screen._partSelector = &AddNamedTabs(AddBar(screen), {"Body", "Second colour", "Horn", "Reverse"});

    screen._truckNameInputField = &AddInputField(frame.paper, "Its name");
    screen._truckNameInputField->characterLimit = 24;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        screen._chosen.push_back(AddChosenColor(frame.paper));
    }
    AddText(frame.paper, "Your bus wears them on all its rides.", TextKind::Small, colors::softInk);
    Button& amenities = AddButton(frame.paper, "Amenities", ButtonKind::Quiet, Icon::Seat);
    FixHeight(amenities, 84.0f);
    amenities.OnClicked.AddAuthored(&screen, &CustomizationScreenControllerV2::OpenAmenities);
    AddSpace(frame.paper);
    screen._totalCostTxt = &AddLine(frame.paper, " ", 46.0f, colors::ink);
    screen._buyBtn = &AddButton(frame.paper, "Paint", ButtonKind::Primary);
    FixHeight(*screen._buyBtn, 104.0f);
    AddMenuKey(*screen._buyBtn, MenuKey::Yes);
    screen._soundPreviewSource = &root.AddComponent<AudioSource>();
    screen._soundPreviewSource->spatialBlend = 0.0f;
}

// --- Opening and closing ---

void CustomizationScreenControllerV2::OnInit() {
    CanvasScreen::OnInit();
    _partSelector->OnChosen.Add(this, &CustomizationScreenControllerV2::OnPartSelected);
    _cardSelector->OnCardButtonSelected.Add(this, &CustomizationScreenControllerV2::OnCardSelected);
    _truckNameInputField->OnEndEdit.Add(this, &CustomizationScreenControllerV2::SetTruckName);
    _buyBtn->OnClicked.Add(this, &CustomizationScreenControllerV2::BuyClicked);
}

void CustomizationScreenControllerV2::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    if (const auto id = GetScreenController()->TryGetCustomScreenData<std::string>(screenId)) {
        _selectedTruckUniqueID = *id;
    }
    _cart.clear();
    Ref<garage::VehicleSO> model;
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID);
    if (!bus || !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        return;
    }
    _selectedTruckCustomizationSO = Resources::Load<garage::TruckCustomizationSO>(model->vehicleCustomizationPath);
    _truckNameInputField->SetTextSilently(bus->truckName);
    ShowBusInFrame(*this);
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"MM_Open", "Garage", "Customization"}));
    _partSelector->ChooseSilently(0);
    OnPartSelected(0);
}

// Other screens would take a "<" for the beginning of a tag.
void CustomizationScreenControllerV2::SetTruckName(const std::string& name) {
    std::string plain = name;
    std::erase(plain, '<');
    if (!IsBlank(plain)) {
        GarageSaveData::SetTruckName(_selectedTruckUniqueID, plain);
    }
    _truckNameInputField->SetTextSilently(GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID)->truckName);
}

void CustomizationScreenControllerV2::OpenAmenities() {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID);
    GetScreenController()->UpdateScreen(amenitiesScreen, ScreenParameter::OpenExclusive().SetData(
                                                             AmenitiesScreenParameters{bus->truckID, bus->uniqueID}));
}

void CustomizationScreenControllerV2::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    _soundPreviewSource->Stop();
    YardCamera::ShowYard();
    if (const Ref<YardBus> bus = Scenes::FindFirst<YardBus>()) {
        bus->Show();
    }
}

// --- Choosing ---

static garage::CustomizationType GetVariant(const ColorCustomizationValue& color) {
    return color.pricedCustomizationType.customizationState.customizationType;
}

ColorCustomizablePart CustomizationScreenControllerV2::GetPart() const {
    return parts.at(static_cast<std::size_t>(_partSelector->GetChosen()));
}

const std::vector<ColorCustomizationValue>& CustomizationScreenControllerV2::GetColors(
    ColorCustomizablePart part) const {
    static const std::vector<ColorCustomizationValue> none;
    const auto& offers = _selectedTruckCustomizationSO->customizationColorAndIndices;
    const auto offer = std::ranges::find(offers, part, &garage::CustomizationColorAndIndex::colorCustomizablePart);
    return offer != offers.end() ? offer->colors : none;
}

const ColorCustomizationValue* CustomizationScreenControllerV2::FindShownColor(ColorCustomizablePart part) const {
    if (const auto chosen = _cart.find(part); chosen != _cart.end()) {
        return chosen->second;
    }
    const std::vector<ColorCustomizationValue>& colors = GetColors(part);
    const auto own =
        std::ranges::find(colors, GarageSaveData::GetEquippedColor(_selectedTruckUniqueID, part), GetVariant);
    return own != colors.end() ? &*own : nullptr;
}

static ItemBuyValueData GetPrice(const ColorCustomizationValue& color) {
    const garage::Prices& prices = color.pricedCustomizationType.itemBuyValueDatas;
    return prices.empty() ? ItemBuyValueData::Cash(CustomizationScreenControllerV2::COLOR_PRICE) : prices.front();
}

// The company's changes with its design.
static Color GetShownColor(const ColorCustomizationValue& color, ColorCustomizablePart part) {
    if (GetVariant(color) != garage::CustomizationType::Default) {
        return color.color;
    }
    const world::BusLivery company = garage::GetCompanyLivery();
    return part == ColorCustomizablePart::Truck ? company.body : company.wave;
}

void CustomizationSampleCard::Show(const ColorCustomizationValue& color, ColorCustomizablePart part, bool isEquipped) {
    _colorImg->SetColor(GetShownColor(color, part).WithAlpha(1.0f));
    _soundIcon->GetObject().SetActive(false);
    title->SetText(color.colorName);
    cost->SetText(isEquipped ? "On your bus" : GetPriceText(GetPrice(color)));
}

void CustomizationScreenControllerV2::OnPartSelected(int /*tab*/) {
    _sound = nullptr;
    if (GetSoundKind()) {
        return ShowSounds();
    }
    const std::vector<ColorCustomizationValue>& colors = GetColors(GetPart());
    const garage::CustomizationType own = GarageSaveData::GetEquippedColor(_selectedTruckUniqueID, GetPart());
    _cardSelector->Initialize<CustomizationSampleCard>(static_cast<int>(colors.size()),
                                                       [&](CustomizationSampleCard& card, int i) {
                                                           const auto& color = colors[static_cast<std::size_t>(i)];
                                                           card.Show(color, GetPart(), GetVariant(color) == own);
                                                       });
    if (const ColorCustomizationValue* shown = FindShownColor(GetPart())) {
        _cardSelector->OnCardSelected(static_cast<int>(shown - colors.data()));
    }
    ShowChoice();
}

void CustomizationScreenControllerV2::OnCardSelected(Ref<CardButton> card) {
    if (!card) {
        return;
    }
    const auto& cards = _cardSelector->GetCardButtons();
    const auto place = static_cast<std::size_t>(std::ranges::find(cards, card) - cards.begin());
    if (GetSoundKind()) {
        return SelectSound(place);
    }
    const ColorCustomizationValue& color = GetColors(GetPart()).at(place);
    if (GetVariant(color) == GarageSaveData::GetEquippedColor(_selectedTruckUniqueID, GetPart())) {
        _cart.erase(GetPart());
    } else {
        _cart[GetPart()] = &color;
    }
    ShowChoice();
}

// Both colours at once cost as much as one.
ItemBuyValueData CustomizationScreenControllerV2::GetTotalCost() const {
    ItemBuyValueData total = ItemBuyValueData::Cash(0);
    for (const auto& [part, color] : _cart) {
        const ItemBuyValueData price = GetPrice(*color);
        total = price.buyingValue > total.buyingValue ? price : total;
    }
    return total;
}

void CustomizationScreenControllerV2::ShowChoice() {
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (const ColorCustomizationValue* color = FindShownColor(parts[i])) {
            _chosen[i].patch->SetColor(GetShownColor(*color, parts[i]));
            _chosen[i].name->SetText(color->colorName);
        }
    }
    ShowButton("Paint", _cart.empty() ? " " : GetPriceText(GetTotalCost()), !_cart.empty());
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID);
    garage::BusLook tried = *bus;
    for (const auto& [part, color] : _cart) {
        tried.SetColor(part, GetVariant(*color), garage::SavedColorValues::FromColor(color->color));
    }
    Scenes::FindFirst<YardBus>()->Show(bus->truckBuildSaveData, garage::GetOutfit(tried));
}

void CustomizationScreenControllerV2::ShowButton(const char* words, const std::string& price, bool canPress) {
    _buyBtn->GetComponentInChildren<Label>(true)->SetText(words);
    _buyBtn->SetInteractable(canPress);
    _totalCostTxt->SetText(price);
}

// --- Paying ---

void CustomizationScreenControllerV2::BuyClicked() { GetSoundKind() ? ApplySound() : BuyAll(); }

bool CustomizationScreenControllerV2::TryPay(const ItemBuyValueData& price, const std::function<void()>& purchase) {
    return MainMenuController::GetInstance()->TrySell<GarageSaveData>(
        price, career::ResourceArg::ItemType("BusCustomization"), purchase);
}

void CustomizationScreenControllerV2::BuyAll() {
    const auto paint = [this] {
        for (const auto& [part, color] : _cart) {
            GarageSaveData::SaveColorData(_selectedTruckUniqueID, part, GetVariant(*color),
                                          garage::SavedColorValues::FromColor(color->color));
        }
    };
    if (!_cart.empty() && TryPay(GetTotalCost(), paint)) {
        _cart.clear();
        OnPartSelected(_partSelector->GetChosen());
        ShowToast("Your bus has new colours");
    }
}

} // namespace menus
