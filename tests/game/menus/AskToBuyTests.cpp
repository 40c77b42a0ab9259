// Money is spent by whoever means it.

#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/garage/TruckRepairReplaceContainer.h"
#include "game/menus/map/CityLootBoxMenu.h"
#include "game/menus/map/CityScreen.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace engine;
using namespace player;
using career::PlayerData;
using ui::ScreenParameter;

namespace menus {
namespace {

// Gives the player one bus and more money than he needs. A purchase nobody meant would go through
// and show in the purse, instead of failing for lack of cash.
class AskToBuyTest : public MenuTest {
protected:
    AskToBuyTest() {
        Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model);
        // Room for more buses is made before the bus is created; the call after it writes the new
        // bus's ID into the field that the other methods look it up by.
        garage::GarageSaveData::AddNumberOfTruckCanBuyCount(2);
        garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), bus);
        PlayerData::InOneWrite([] {
            const auto player = PlayerData::Instance();
            player->cash = 5'000'000;
            player->gems = player->keys = 1'000;
            player->gameLevel = 12;
        });
    }

    // Copies cash, gems and keys in this order, so two moments can be compared as a whole.
    static std::vector<int> GetPurse() {
        const auto player = PlayerData::Instance();
        return {player->cash, player->gems, player->keys};
    }

    // Refers to the saved parts themselves and not to a copy: what is written through it changes
    // the bus, and what is read shows the repairs made since.
    std::vector<garage::PartsSaveData>& GetParts() const {
        return garage::GarageSaveData::TryGetTruckSaveData(bus)->partsSaveCollection.partsSaveDatas;
    }

    // Sets the health of the parts first and opens the page afterwards, so that it is built from
    // the new numbers. Within this method "engine" is the health and hides the namespace of that
    // name.
    void OpenParts(float engine, float others) const {
        for (garage::PartsSaveData& part : GetParts()) {
            part.health = part.truckPart == garage::TruckPart::Engine ? engine : others;
        }
        ui::GetScreenController(menuScreens)
            ->UpdateScreen(busPartsScreen, ScreenParameter::OpenExclusive().SetData(bus));
        Wait();
    }

    std::string bus;
};

// Every page with a price that answers Enter, or stands beside what does.
TEST_F(AskToBuyTest, WhoPressesOnAndOnLosesNothing) {
    const auto plain = ScreenParameter::OpenExclusive;
    // The cities are listed twice because the page can open on a highlighted city or on a selected
    // state.
    const std::pair<ui::ScreenName, ScreenParameter> pages[] = {
        {ui::screens::showroom, plain()},
        {ui::screens::company, plain()},
        {ui::screens::masterLevel, plain()},
        {ui::screens::headquarters, plain()},
        {ui::screens::skillTree, plain()},
        {ui::screens::drivers, plain()},
        {ui::screens::map, plain()},
        {ui::screens::cities, plain().SetData(CityScreenParameters{.HighlightCity = world::CityID::Mysore})},
        {ui::screens::cities, plain().SetData(CityScreenParameters{.SelectedState = world::StateID::Kerala})},
        {ui::screens::store, plain()},
        {ui::screens::customization, plain()},
        {cityLootBoxScreen, plain()},
        {amenitiesScreen, plain().SetData(AmenitiesScreenParameters{garage::VehicleID::KARO_Deluxe, bus})}};
    // Taken once for all pages. If one of them spends something, the pages after it fail too, so
    // the first name reported is the one to look at.
    const std::vector<int> purse = GetPurse();
    for (const auto& [screen, how] : pages) {
        // Each page starts from a newly opened menu, so what Enter opened on the page before isn't
        // in the way.
        OpenMenu();
        ui::GetScreenController(menuScreens)->UpdateScreen(screen, how);
        Wait(1.5);
        // Six presses go past the first button: a question that one press opens could be answered
        // by the next.
        for (int i = 0; i < 6; ++i) {
            Press(Key::Enter);
            Wait(0.3); // else he hasn't looked yet, and it does nothing
        }
        EXPECT_EQ(GetPurse(), purse) << screen.text;
    }
}

// Replacing a part asks first and names what it is for, while a repair is paid at once. From
// 5,000,000 the repair must leave between 4,999,001 and 4,999,999, so it costs something but less
// than 1,000.
TEST_F(AskToBuyTest, ANewEngineIsDearAndARepairIsNot) {
    OpenParts(0.4f, 1.0f);
    // With the engine at 0.4 and the rest at 1.0, a button for all parts would do the same as the
    // one beside the engine.
    EXPECT_FALSE(Sees("Repair all")) << "there is only one";
    const int cash = PlayerData::Instance()->cash;
    Tap("New");
    EXPECT_TRUE(Sees("Engine, for"));
    Tap("No");
    EXPECT_EQ(PlayerData::Instance()->cash, cash);
    Tap("Repair");
    const int repaired = PlayerData::Instance()->cash;
    EXPECT_LT(repaired, cash);
    EXPECT_GT(repaired, cash - 1'000);
}

// All parts begin at 0.4. The saved parts are asked as well as the page, as a page that merely
// hides its buttons would otherwise pass.
TEST_F(AskToBuyTest, OnePressRepairsAllParts) {
    OpenParts(0.4f, 0.4f);
    Tap("Repair all");
    EXPECT_TRUE(std::ranges::none_of(GetParts(), &garage::BusDeals::CanRepairPart));
    EXPECT_FALSE(Sees("Repair"));
}

} // namespace
} // namespace menus
