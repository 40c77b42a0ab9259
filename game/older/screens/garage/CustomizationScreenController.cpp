#include "game/older/screens/garage/CustomizationScreenController.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/PriceText.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/LookPhoto.h"
#include "game/menus/yard/YardCamera.h"
#include "game/ui/messages/Toast.h"

using namespace engine;
using garage::CustomizablePartType;
using garage::CustomizationAreaType;
using garage::CustomizationItemState;
using garage::CustomizationType;
using garage::CustomizationZoneType;
using garage::GarageSaveData;
using garage::GarageSkinPackageInfo;
using garage::LookOffer;
using garage::LookShop;
using menus::BusPhoto;
using menus::GetLookPhoto;
using menus::ShowBusInFrame;
using menus::YardBus;
using menus::YardCamera;

namespace older {

COMPONENT_CODE(CustomizationScreenController)

namespace {

enum class Tab : int {
    Exterior,
    Interior,
    Packages
};

struct ZoneTab {
    CustomizationAreaType area;
    CustomizationZoneType zone;
    const char* name;
};

constexpr ZoneTab zones[] = {{CustomizationAreaType::Exterior, CustomizationZoneType::Wheel, "Wheels"},
                             {CustomizationAreaType::Exterior, CustomizationZoneType::Body, "Body"},
                             {CustomizationAreaType::Exterior, CustomizationZoneType::Color, "Colour"},
                             {CustomizationAreaType::Exterior, CustomizationZoneType::Sticker, "Stickers"},
                             {CustomizationAreaType::Interior, CustomizationZoneType::Props, "Props"},
                             {CustomizationAreaType::Interior, CustomizationZoneType::Trims, "Seats"}};

} // namespace

static std::vector<ZoneTab> GetZones(int tab) {
    const auto area =
        static_cast<Tab>(tab) == Tab::Interior ? CustomizationAreaType::Interior : CustomizationAreaType::Exterior;
    std::vector<ZoneTab> its;
    std::ranges::copy_if(zones, std::back_inserter(its), [area](const ZoneTab& zone) { return zone.area == area; });
    return its;
}

void CustomizationScreenController::AddControls(SceneObject& column) {
    _colorPicker = &ui::AddColorWheel(column, 250.0f);
}

void CustomizationScreenController::OnInit() {
    OlderPage::OnInit();
    _colorPicker->OnColorChanged.Add(this, &CustomizationScreenController::PickColor);
}

void CustomizationScreenController::Begin() {
    _selectedTruckUniqueID.clear();
    if (const GarageSaveData::Bus bus = GarageSaveData::GetHomeScreenBus()) {
        _selectedTruckUniqueID = bus->uniqueID;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, _model);
        _shop = LookShop(bus->uniqueID);
    }
    SetCurrentSubMenuDepth(0);
    OnTab();
}

// --- What there is ---

bool CustomizationScreenController::IsShowingPackages() const { return static_cast<Tab>(GetTab()) == Tab::Packages; }

static std::string GetName(const LookOffer& offer) {
    const int style = static_cast<int>(offer.option.customizationType);
    return !offer.name.empty() ? offer.name
           : offer.option.customizationZoneType == CustomizationZoneType::Props
               ? jobs::GetPlainName(ToText(offer.option.customizablePartType))
               : Format("{0} {1}", jobs::GetPlainName(ToText(offer.option.customizablePartType)), style);
}

// What the model came with has no card: a tap on what is worn brings it back.
std::vector<LookOffer> CustomizationScreenController::GetOffers() const {
    std::vector<LookOffer> offers;
    const ZoneTab place = GetZones(GetTab()).at(static_cast<std::size_t>(GetList()));
    const bool isColor = place.zone == CustomizationZoneType::Color;
    for (const CustomizablePartType part : _shop.GetParts(place.area, place.zone)) {
        if (!isColor || part == CustomizablePartType::Cabin) {
            std::ranges::copy_if(_shop.GetOffers({place.area, place.zone, part}), std::back_inserter(offers),
                                 [isColor](const LookOffer& offer) {
                                     return isColor || offer.option.customizationType != CustomizationType::Default;
                                 });
        }
    }
    return offers;
}

OlderCard CustomizationScreenController::MakeCard(const LookOffer& offer) const {
    const std::string price = offer.price ? GetPriceText(*offer.price) : "Locked";
    const bool isColor = offer.option.customizationZoneType == CustomizationZoneType::Color;
    return {.picture = isColor ? OlderPicture(offer.color) : OlderPicture(GetLookPhoto(_model->design, _shop, offer)),
            .title = GetName(offer),
            .note = offer.state == CustomizationItemState::Equipped ? "On your bus"
                    : offer.state == CustomizationItemState::Bought ? "Yours"
                    : offer.state == CustomizationItemState::Locked ? "A daily gift"
                                                                    : price,
            .isMarked = offer.state == CustomizationItemState::AddedToCart};
}

static std::string GetSharePrice(const LookOffer& picked) {
    return picked.price->buyingValue > 0 ? GetPriceText(*picked.price) : "Included";
}

static std::vector<OlderFact> ListPicked(const LookShop& shop) {
    std::vector<OlderFact> facts;
    for (const LookOffer& offer : shop.GetPicked()) {
        facts.push_back({GetName(offer), GetSharePrice(offer)});
    }
    return facts;
}

OlderView CustomizationScreenController::DescribeCheckOut() const {
    OlderView view{.heading = "Your cart",
                   .text = "A tap takes a thing out again.",
                   .price = _shop.GetTotalCost(),
                   .action = "Buy"};
    for (const LookOffer& offer : _shop.GetPicked()) {
        view.cards.push_back(MakeCard(offer));
        view.cards.back().note = GetSharePrice(offer);
    }
    return view;
}

OlderView CustomizationScreenController::DescribePackages() const {
    OlderView view{.heading = "Whole looks"};
    for (const auto& package : GarageSkinPackageInfo::GetPackagesFor(_model->vehicleID)) {
        LookShop alone(_selectedTruckUniqueID);
        alone.Add(*package);
        view.cards.push_back({.picture = BusPhoto{.design = _model->design, .outfit = alone.GetTriedOutfit()},
                              .title = package->GetName().substr(package->GetName().rfind('/') + 1),
                              .note = alone.GetCart().IsEmpty()               ? "On your bus"
                                      : alone.GetTotalCost().buyingValue == 0 ? "Yours"
                                                                              : GetPriceText(alone.GetTotalCost())});
    }
    const bool isForSale = !_shop.GetCart().IsEmpty();
    view.facts = ListPicked(_shop);
    view.text = isForSale ? "" : "Colours, parts and seats that go together.";
    if (isForSale) {
        view.price = _shop.GetTotalCost();
    }
    view.action = isForSale && _shop.GetTotalCost().buyingValue == 0 ? "Put on" : "Buy";
    view.canAct = isForSale;
    return view;
}

OlderView CustomizationScreenController::Describe() const {
    if (_selectedTruckUniqueID.empty()) {
        return {.heading = "Customize", .text = "You need a bus of your own first."};
    }
    if (_isCheckingOut) {
        return DescribeCheckOut();
    }
    OlderView view = IsShowingPackages() ? DescribePackages() : OlderView{.heading = "Customize"};
    view.tabs = {"Outside", "Inside", "Packages"};
    if (IsShowingPackages()) {
        return view;
    }
    for (const ZoneTab& zone : GetZones(GetTab())) {
        view.lists.emplace_back(zone.name);
    }
    for (const LookOffer& offer : GetOffers()) {
        view.cards.push_back(MakeCard(offer));
    }
    view.facts = ListPicked(_shop);
    view.price = _shop.GetTotalCost();
    view.action = "Check out";
    view.canAct = !_shop.GetCart().IsEmpty();
    return view;
}

// --- What the bus shows ---

void CustomizationScreenController::ShowBus() {
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>(); yard && !_selectedTruckUniqueID.empty()) {
        yard->Show(GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID)->truckBuildSaveData,
                   _shop.GetTriedOutfit());
    }
}

void CustomizationScreenController::ShowPlace() {
    if (static_cast<Tab>(GetTab()) == Tab::Interior) {
        YardCamera::ShowCabin();
    } else {
        ShowBusInFrame(*this);
    }
}

void CustomizationScreenController::SwitchCamera(const garage::GarageCustomizationsParameter& option) {
    const CustomizationZoneType zone = option.customizationZoneType;
    if (zone != CustomizationZoneType::Color && zone != CustomizationZoneType::Sticker) {
        YardCamera::ShowPart(option);
    }
}

// --- What the player does ---

// A whole look replaces what he has collected, and the other way round.
void CustomizationScreenController::OnTab() {
    if (IsShowingPackages() || _isTryingPackages) {
        _shop.ResetCart();
    }
    _isTryingPackages = IsShowingPackages();
    const bool isColor =
        !_selectedTruckUniqueID.empty() && !IsShowingPackages() &&
        GetZones(GetTab()).at(static_cast<std::size_t>(GetList())).zone == CustomizationZoneType::Color;
    _colorPicker->GetObject().SetActive(isColor);
    if (isColor) {
        float h = 0, s = 0, v = 0;
        _shop.GetTriedOutfit().livery.body.ToHsv(h, s, v);
        _colorPicker->SetHSVValue(h, s, v);
    }
    ShowPlace();
    ShowBus();
}

// What isn't his goes into the cart and out of it; what is, onto the bus and off it.
void CustomizationScreenController::OnCard() {
    const auto card = static_cast<std::size_t>(GetCard());
    if (IsShowingPackages() && !_isCheckingOut) {
        _shop.ResetCart();
        _shop.Add(*GarageSkinPackageInfo::GetPackagesFor(_model->vehicleID).at(card));
        return ShowBus();
    }
    ChooseCard(-1); // so that the next tap on the same one counts, too
    const LookOffer offer = _isCheckingOut ? _shop.GetPicked().at(card) : GetOffers().at(card);
    if (offer.state == CustomizationItemState::AddedToCart) {
        _shop.Remove(offer);
    } else if (offer.state == CustomizationItemState::NotBought ||
               offer.option.customizationZoneType == CustomizationZoneType::Color) {
        _shop.Add(offer);
    } else {
        LookShop own(_selectedTruckUniqueID);
        own.Choose(offer);
        own.Apply();
    }
    if (!_isCheckingOut) {
        SwitchCamera(offer.option);
    } else if (_shop.GetCart().IsEmpty()) {
        SetCurrentSubMenuDepth(0);
    }
    ShowBus();
}

void CustomizationScreenController::PickColor(Color color, float /*h*/, float /*s*/, float /*v*/) {
    _shop.Add(_shop.GetOwnColor(GetOffers().front().option, color));
    ShowBus();
    Refresh();
}

void CustomizationScreenController::Act() {
    if (_isCheckingOut || IsShowingPackages()) {
        return Buy();
    }
    _isCheckingOut = true;
    _colorPicker->GetObject().SetActive(false);
    SetCurrentSubMenuDepth(1);
    ShowBusInFrame(*this);
}

void CustomizationScreenController::Buy() {
    if (!_shop.BuyAll(*gameflow::MainMenuController::GetInstance())) {
        return;
    }
    ui::ShowToast("Your bus has a new look");
    ChooseCard(-1);
    ShowBus();
    if (_isCheckingOut) {
        SetCurrentSubMenuDepth(0);
    }
}

// Back from the cart, which stays as it is.
void CustomizationScreenController::OnSubMenuClosed() {
    _isCheckingOut = false;
    OnTab();
    Refresh();
}

} // namespace older
