#include "game/older/screens/garage/ShowroomManager.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/LookShop.h"
#include "game/garage/deals/BusDeals.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/menus/showroom/BusMasterLevelGate.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using gameflow::MainMenuController;
using garage::BusType;
using garage::GarageInfo;
using garage::GarageSaveData;
using garage::VehicleSO;
using menus::BringNewBus;
using menus::BusMasterLevelGate;
using menus::BusPhoto;
using menus::YardBus;

namespace older {

COMPONENT_CODE(ShowroomManager)

static constexpr BusType classes[] = {BusType::None, BusType::Economy, BusType::Comfort, BusType::Premium,
                                      BusType::Luxury};

void ShowroomManager::AddControls(SceneObject& /*column*/) { _loading = &InterMenuLoadingScreen::Add(GetObject()); }

void ShowroomManager::Begin() {
    _model = GetModels().front();
    _color = 0;
    ChooseCard(0);
    StartRoutine(LoadTruck());
}

// --- What there is ---

std::vector<Ref<VehicleSO>> ShowroomManager::GetModels() const {
    std::vector<Ref<VehicleSO>> models = GarageInfo::Get().truckInfo->vehicleSOs;
    const BusType type = classes[GetTab()];
    std::erase_if(models, [type](const auto& model) { return type != BusType::None && model->truckType != type; });
    return models;
}

const std::vector<garage::ColorCustomizationValue>& ShowroomManager::GetColors() const {
    return Resources::Load<garage::TruckCustomizationSO>(_model->vehicleCustomizationPath)
        ->customizationColorAndIndices.front()
        .colors;
}

static int GetPrice(const garage::ColorCustomizationValue& color) {
    return color.pricedCustomizationType.itemBuyValueDatas.front().buyingValue;
}

career::ItemBuyValueData ShowroomManager::GetTotalPrice() const {
    career::ItemBuyValueData price = _model->priceData;
    price.buyingValue += GetPrice(GetColors().at(static_cast<std::size_t>(_color)));
    return price;
}

static std::vector<OlderFact> GetFacts(const VehicleSO& model) {
    const garage::VehicleBuildSaveData build = model.GenerateBaseTruck();
    std::vector<OlderFact> facts{{"Class", std::string(ToText(model.truckType))}};
    const garage::BrandSO* brand = nullptr;
    const garage::EngineSO* engine = nullptr;
    const garage::GearBoxSO* gearBox = nullptr;
    if (GarageInfo::Get().brandInfo->TryGetBrandSO(model.vehicleID, brand)) {
        facts.push_back({"Brand", brand->brandName});
    }
    if (GarageInfo::Get().engineInfo->TryGetEngineSO(build.engineSaveData.engineID, engine)) {
        facts.push_back({"Engine", Format("{0:F0} HP", engine->engineValueInUI)});
    }
    if (GarageInfo::Get().gearBoxInfo->TryGetGearBoxSO(build.gearBoxSaveData.gearBoxID, gearBox)) {
        facts.push_back({"Gears", gearBox->gearsTypeText});
    }
    facts.push_back({"For one ride", model.canBeRented ? "can be rented" : "no"});
    return facts;
}

OlderView ShowroomManager::Describe() const {
    OlderView view{.lists = {"Buses", "Colours"},
                   .heading = _model->vehicleName,
                   .facts = GetFacts(*_model),
                   .price = GetTotalPrice(),
                   .action = "Buy"};
    for (const BusType type : classes) {
        view.tabs.emplace_back(type == BusType::None ? "All" : ToText(type));
    }
    if (GetList() == 0) {
        for (const auto& model : GetModels()) {
            view.cards.push_back({.picture = BusPhoto{.design = model->design, .outfit = model->livery},
                                  .title = model->vehicleName,
                                  .note = GetPriceText(model->priceData)});
        }
    } else {
        for (const auto& color : GetColors()) {
            const int price = GetPrice(color);
            view.cards.push_back({.picture = price > 0 ? color.color : garage::GetCompanyLivery().body,
                                  .title = color.colorName,
                                  .note = price > 0 ? GetPriceText(career::ItemBuyValueData::Cash(price)) : "Free"});
        }
    }
    return view;
}

// --- What the player does ---

void ShowroomManager::OnTab() {
    const std::vector<Ref<VehicleSO>> models = GetModels();
    if (GetList() == 1) {
        return ChooseCard(_color);
    }
    const auto shown = std::ranges::find(models, _model);
    ChooseCard(shown != models.end() ? static_cast<int>(shown - models.begin()) : -1);
}

void ShowroomManager::OnCard() {
    if (GetList() == 0) {
        _model = GetModels().at(static_cast<std::size_t>(GetCard()));
        _color = 0;
    } else {
        _color = GetCard();
    }
    StartRoutine(LoadTruck());
}

// The first sight of a model takes a moment: he sees that something comes.
Routine ShowroomManager::LoadTruck() {
    if (_loaded.insert(_model->vehicleID).second) {
        _loading->Open(Format("{0} is on its way ...", _model->vehicleName));
        co_await NextFrame();
        co_await NextFrame(); // it is on the screen now
    }
    garage::BusOutfit outfit(garage::GetCompanyLivery());
    if (_color > 0) {
        const garage::ColorCustomizationValue& color = GetColors().at(static_cast<std::size_t>(_color));
        outfit.livery.body = color.color;
        outfit.livery.SetPatternColor(color.cargoColor);
    }
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show(_model->GenerateBaseTruck(), outfit);
    }
    _loading->Close();
}

void ShowroomManager::Act() {
    if (const int level = _model->GetRequiredLevel();
        BusMasterLevelGate::IsLocked(career::PlayerData::Instance()->gameLevel, level)) {
        return ui::ShowToast(Format("Reach Master Level {0} to unlock this.", level));
    }
    if (!GarageSaveData::CanBuy()) {
        return ui::ShowToast("Your garage is full of buses, unlock more slots.");
    }
    MainMenuController& wallet = *MainMenuController::GetInstance();
    if (!career::CurrencyHelper::CanBuy({GetTotalPrice()})) {
        career::ICurrencyResolver::Items deficit;
        return wallet.ResolveDeficitCommodities({GetTotalPrice()}, deficit);
    }
    std::vector<ui::RewardData> cards = garage::BusDeals::Buy(*_model, wallet, {});
    if (cards.empty()) {
        return;
    }
    PaintNewBus();
    career::ShowReward(*GetScreenController(), std::move(cards));
    StartRoutine(BringNewBus(this));
}

void ShowroomManager::PaintNewBus() {
    if (_color == 0) {
        return;
    }
    garage::LookShop shop(GarageSaveData::GetHomeScreenBus()->uniqueID);
    for (const auto part : {garage::CustomizablePartType::Cabin, garage::CustomizablePartType::Cargo}) {
        const garage::GarageCustomizationsParameter place{garage::CustomizationAreaType::Exterior,
                                                          garage::CustomizationZoneType::Color, part};
        shop.Add(shop.GetOffers(place).at(static_cast<std::size_t>(_color)));
    }
    shop.BuyAll(*MainMenuController::GetInstance());
}

} // namespace older
