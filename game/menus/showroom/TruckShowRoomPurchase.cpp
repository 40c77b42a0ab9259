// Buying and renting the model that the showroom shows.

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/deals/BusDeals.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/career/PlayerLevelUpScreen.h"
#include "game/menus/garage/BusSlots.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using career::CurrencyHelper;
using career::ICurrencyResolver;
using career::ItemBuyValue;
using career::PlayerData;
using engine::Format;
using engine::StoredSettings;
using engine::ToText;
using gameflow::MainMenuController;
using garage::GarageSaveData;
using ui::PopUpData;
using ui::ScreenParameter;

namespace menus {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

// Gives the id as plain words, for the report of a failed purchase. The other reports here and
// _visit keep ToText of the id as it is.
static std::string GetWords(garage::VehicleID model) { return jobs::GetPlainName(ToText(model)); }

// In the paint that it leaves the showroom with.
static std::shared_ptr<engine::Sprite> PhotographNewBus() {
    // Read from the save and not from _selected: this is the bus that the home screen has at the
    // time of the call, which is why BuySelected takes the picture after Buy. The design comes
    // from the catalogue, the outfit from the saved bus.
    const garage::GarageSaveData::Bus bus = GarageSaveData::GetHomeScreenBus();
    engine::Ref<garage::VehicleSO> model;
    // With no bus at home, or one whose id the catalogue doesn't know, the result is an empty
    // pointer, and the reward card then gets a null icon.
    if (!bus || !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        return {};
    }
    const BusPhoto photo{
        .design = model->design, .outfit = garage::GetOutfit(*bus), .backdrop = engine::Color::Clear()};
    return std::make_shared<engine::Sprite>("New Bus", BusStudio::Get().Take(photo));
}

// Sorts the click by how the model is obtained: one for an event does nothing, one from the store
// leads there, and the rest go on to the question. _selected must be set.
void TruckShowRoomMenu::PurchaseButtonClicked() {
    if (_selected->purchaseType == garage::TruckPurchaseType::Event) {
        return;
    }
    if (_selected->purchaseType == garage::TruckPurchaseType::Store) {
        GetScreenController()->UpdateScreen(ui::screens::store,
                                            ScreenParameter::OpenExclusive().SetData(std::string("RigionPack")));
        return;
    }
    // Comes before the question, so that the player isn't asked to agree to a price while there is
    // no slot for the bus.
    if (NeedsSlotFirst()) {
        return OpenSlots();
    }
    // Nothing is paid here: BuySelected runs from the callback, once the question is answered with
    // yes.
    AskToBuy(*GetScreenController(),
             {.question = "Buy this bus?",
              .gain = _selected->vehicleName + " in your company's colours",
              .price = _selected->priceData,
              .terms = TellOfLastBusSlot()},
             [this] { BuySelected(); });
}

// Buy answers in two ways: with reward cards, or with an empty list, which counts as no purchase
// and leaves the visit and the display untouched. Missing money is explained through the callback,
// so nothing more has to be said here.
void TruckShowRoomMenu::BuySelected() {
    std::vector<ui::RewardData> cards =
        garage::BusDeals::Buy(*_selected, *MainMenuController::GetInstance(), [this] { ExplainMissingMoney(); });
    if (cards.empty()) {
        return;
    }
    // Needs a running visit. It holds one name, so a second purchase in the same visit replaces
    // the first.
    _visit->purchasedBus = ToText(_selected->vehicleID);
    UpdateTruckDisplayDetailsCard();
    // The card takes a bare pointer, so the sprite is owned by the member and outlives this
    // method. Setting it again releases the previous picture. The icon has to be in place before
    // the cards are moved away below.
    _newBusPhoto = PhotographNewBus();
    cards.front().rewardIcon = _newBusPhoto.get();
    career::ShowReward(*GetScreenController(), std::move(cards));
    StartRoutine(BringNewBus(this));
}

// --- Why it isn't possible ---

void TruckShowRoomMenu::ExplainMissingMoney() {
    // Buy calls this when the money doesn't suffice. A beginner who can still earn the cash by
    // driving gets a hint, everyone else the general way to cover a deficit; the report goes out
    // in both cases.
    const auto player = PlayerData::Instance();
    const career::ItemBuyValueData& price = _selected->priceData;
    const bool isHint = !GarageSaveData::HasTrucks() && // else contracts pay more
                        (player->onBoardingStep == career::OnBoardingStep::ShowroomIntro ||
                         player->onBoardingStep == career::OnBoardingStep::MilestonesIntro);
    // The hint speaks of earning cash, so a price in another currency takes the other branch even
    // for a beginner. Its second button isn't a plain refusal: it opens the store at cash.
    if (isHint && price.itemBuyValue == ItemBuyValue::Cash) {
        const auto openStore = [this] {
            GetScreenController()->UpdateScreen(ui::screens::store,
                                                ScreenParameter::OpenExclusive().SetData(std::string("Cash")));
        };
        ui::ShowPopUp(*GetScreenController(),
                      PopUpData::YesAndNo(
                          "Insufficient Cash",
                          std::string(ui::ForHands("Tap", "Press", "Press")) +
                              " <color=#D35400>Quick Jobs</color> to <color=#D35400>drive buses for "
                              "hire</color> and earn cash. Return once you've saved enough to buy your "
                              "own bus.",
                          [this] { OpenQuickJobs(); }, openStore, "Quick Job", "Go to Store"));
    } else {
        ICurrencyResolver::Items deficit;
        MainMenuController::GetInstance()->ResolveDeficitCommodities({price}, deficit);
    }
    // With a price of 50000 and 42000 in hand, 8000 are missing. Should the balance cover the
    // price by now, it is 0 and not negative.
    const int missing = std::max(0, price.buyingValue - CurrencyHelper::GetCurrency(price.itemBuyValue));
    // The shortfall is reported in cash, so for a price in gems it is 0, whatever is missing. A
    // player counts as "strong" from his 15th finished trip; with 14 he is still "weak".
    GetReports().LogEvent(
        analytics::BusPurchaseFailEventArgs{.busName = GetWords(_selected->vehicleID),
                                            .busType = engine::ToLower(ToText(_selected->truckType)),
                                            .reason = "insufficient_currency",
                                            .segmentGrind = player->noOfTripFinishCount > 14 ? "strong" : "weak",
                                            .earlyRides = player->noOfTripFinishCount,
                                            .earlyAdWatched = player->lifeTimeAdWatched,
                                            .shortfallCash = price.itemBuyValue == ItemBuyValue::Gems ? 0 : missing,
                                            .deviceTier = StoredSettings::GetText("zel_device_tier")});
}

// Or the level or skill that has to open one. The line above the button has said that the garage is full.
void TruckShowRoomMenu::OpenSlots() {
    // Reports the full garage first, then opens one screen: the first of the three below that
    // applies.
    const auto garage = GarageSaveData::Instance();
    analytics::ProgressionLockedEventArgs report;
    report.lockType = "slot_full";
    report.capacityType = "bus_slot";
    report.owned = static_cast<int>(garage->truckSaveDatas.size());
    report.totalSlots = GarageSaveData::GetNumberOfSlots();
    report.context = "showroom";
    report.attemptedAction = "bus_purchase";
    report.itemId = ToText(_selected->vehicleID);
    report.itemType = "bus";
    GetReports().LogEvent(report);
    if (IsMissingBusSlotSkill()) {
        GetScreenController()->UpdateScreen(ui::screens::skillTree, ScreenParameter::OpenExclusive());
        return;
    }
    // A null level means that no level of the headquarters brings the slot; then the company
    // screen opens instead.
    if (const company::HeadQuartersLevelUpItem* level = garage::BusDeals::FindLevelForMissingSlot()) {
        return PlayerLevelUpScreen::OpenForHeadquarters(level->level, *GetScreenController());
    }
    GetScreenController()->UpdateScreen(ui::screens::company, ScreenParameter::OpenExclusive().SetData(true));
}

// Explains which level the model needs and offers the way there; it changes nothing in the
// player's save.
void TruckShowRoomMenu::LockButtonClicked() {
    const int level = PlayerData::Instance()->gameLevel;
    const int required = _selected->GetRequiredLevel();
    analytics::ProgressionLockedEventArgs report;
    report.lockType = "master_level";
    report.requiredLevel = required;
    report.currentLevel = level;
    // At level 7 with 12 required the gap is 5. A player at or above the required level gives 0.
    report.levelGap = std::max(0, required - level);
    report.context = "showroom";
    report.attemptedAction = "bus_preview";
    report.itemId = ToText(_selected->vehicleID);
    report.itemType = "bus";
    GetReports().LogEvent(report);
    // The button's action holds the screen controller and not this menu, so it reads none of the
    // menu's members when it is pressed later.
    ui::ShowPopUp(*GetScreenController(),
                  PopUpData::Ok(
                      "Insufficient Master Level",
                      Format("Reach Master Level {0} to unlock this bus. Each contract that you drive brings "
                             "you nearer.",
                             required),
                      [screens = GetScreenController()] {
                          screens->UpdateScreen(ui::screens::masterLevel,
                                                ScreenParameter::OpenExclusive().SetData(std::string("ML")));
                      },
                      "Level Up"));
}

// --- Renting ---

void TruckShowRoomMenu::RentButtonClicked() {
    // The advertisement runs on after this method has returned, and the menu may be gone when the
    // reward comes. So the callback holds a Ref and tests it before use.
    const auto rent = [screen = Ref<TruckShowRoomMenu>(this)](services::RewardGiven) {
        if (screen) {
            screen->RentCurrentSelectedTruck();
        }
    };
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::RentTruck, rent);
}

// Rents what is selected when the reward arrives, not what was selected at the click. The details
// are refreshed before the result is looked at, so they are up to date even if the rent didn't
// come about.
void TruckShowRoomMenu::RentCurrentSelectedTruck() {
    const bool isRented = garage::BusDeals::WatchedAdToRent(*_selected);
    UpdateTruckDisplayDetailsCard();
    if (!isRented) {
        return;
    }
    // A rented bus is for one ride, so the player lands among the contracts, where he can use it.
    GetScreenController()->UpdateScreen(ui::screens::jobs,
                                        ScreenParameter::OpenExclusive().SetData(NewJobMenu::contractsTab));
}

// Where the hint for beginners leads: the same screen as after renting, but at the tab whose jobs
// need no bus of his own.
void TruckShowRoomMenu::OpenQuickJobs() {
    GetScreenController()->UpdateScreen(ui::screens::jobs,
                                        ScreenParameter::OpenExclusive().SetData(NewJobMenu::quickJobsTab));
}

} // namespace menus
