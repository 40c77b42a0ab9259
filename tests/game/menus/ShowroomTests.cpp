// How a player comes to buses of his own.

#include "engine/audio/AudioSource.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/garage/record/NotificationSaveData.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/menus/garage/TruckNameSelectionPanel.h"
#include "game/services/ads/AdController.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::PlayerData;
using foundation::CashFormatUtility;
using garage::GarageSaveData;
using garage::VehicleID;

namespace menus {
namespace {

class ShowroomTest : public MenuTest {
protected:
    static void Give(int cash) {
        PlayerData::Instance()->cash = cash;
        PlayerData::Save();
    }
    static void AddBus(VehicleID id) {
        engine::Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
        std::string uniqueID;
        ASSERT_TRUE(GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), uniqueID));
    }
    static std::vector<VehicleID> GetBuses() {
        std::vector<VehicleID> models;
        for (const auto& bus : GarageSaveData::Instance()->truckSaveDatas) {
            models.push_back(bus->truckID);
        }
        return models;
    }
};

} // namespace

TEST_F(ShowroomTest, WhoHasSavedEnoughBuysABusOnceAndFindsItAfterARestart) {
    AddHomeGreetings();
    Give(24'999);
    Tap("Buy a bus"); // opens on the one that he saves for
    EXPECT_TRUE(Sees("25,000"));
    EXPECT_TRUE(Sees("1 more")) << "he needs";
    Tap("Buy");
    EXPECT_TRUE(Sees("Insufficient Cash"));
    TapIcon("Close");
    EXPECT_TRUE(GetBuses().empty());

    Give(30'000);
    Tap("Buy");
    EXPECT_TRUE(Sees("last free slot. The next one costs"));
    Tap("Buy"); // he is asked first
    EXPECT_TRUE(Sees("New Bus Added to Garage"));
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, 5'000);
    EXPECT_TRUE(company::HeadQuartersSaveData::IsBranchOfficeBought(world::TerrainID::Salem)) << "so it has work";
    EXPECT_FALSE(company::HeadQuartersSaveData::IsBranchOfficeBought(world::TerrainID::Bengaluru));
    EXPECT_EQ(GetBuses(), std::vector{VehicleID::Private_Deluxe_3x2});

    OpenMenu();
    Wait(3);
    EXPECT_TRUE(Sees("A bus of your own")) << "the goal that he has reached";
    PressBack();
    Wait(3); // until the strip over the button tells of it
    EXPECT_TRUE(Sees("Ashvin Deluxe")) << "it stands in the yard";
}

TEST_F(ShowroomTest, TheSecondBusNeedsASlot) {
    AddBus(VehicleID::Private_Deluxe_3x2);
    Give(65'000);
    OpenMenu();
    Tap("Buy a bus");
    EXPECT_TRUE(Sees("1 of 1 slots taken"));
    Tap("Economy");
    Tap("Karo Express");
    Tap("More slots"); // leads to his buses
    Tap("15,000");
    EXPECT_TRUE(Sees("headquarters level 2, from Master Level 6 on")) << "for the one after it";
    Tap("Buy");
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 2);
    EXPECT_EQ(PlayerData::Instance()->cash, 50'000);
    EXPECT_TRUE(Sees("Headquarters level 2")) << "for the third one";

    Tap("Buy a bus"); // he finds the one for which he needed it
    EXPECT_FALSE(Sees("Strider Comfort")) << "which isn't of its class";
    Tap("Buy");
    Tap("Buy");
    EXPECT_EQ(GetBuses(), (std::vector{VehicleID::Private_Deluxe_3x2, VehicleID::KARO_Deluxe}));
    EXPECT_EQ(PlayerData::Instance()->cash, 6'000);

    for (int i = 0; i < 30 && !Sees("What is its name?"); ++i) { // it rolls in once the reward has been collected
        Press(engine::Key::Enter);
    }
    ASSERT_TRUE(Sees("What is its name?"));
    engine::Input::InjectTap(
        GetMiddle(*engine::Scenes::FindFirst<menus::TruckNameSelectionPanel>()->_truckNameInputField));
    Wait();
    engine::Input::InjectText(" <Raja");
    Press(engine::Key::Enter);
    bool hasHooted = false; // once it stands there
    for (int i = 0; i < 30; ++i) {
        Wait(0.1);
        const auto horn = engine::Scenes::FindFirst<YardBus>()->GetComponent<engine::AudioSource>();
        hasHooted |= horn && horn->IsPlaying();
    }
    EXPECT_TRUE(hasHooted);
    Tap("Confirm");
    Restart();
    EXPECT_EQ(GarageSaveData::Instance()->truckSaveDatas.back()->truckName, "Karo Express Raja");
}

TEST_F(ShowroomTest, WhoBuysABusForAContractGoesBackToThat) {
    Give(40'000);
    OpenMenu();
    for (const ui::ScreenName& screen : {ui::screens::jobs, ui::screens::firstBus, ui::screens::showroom}) {
        ui::GetScreenController(menuScreens)->UpdateScreen(screen, ui::ScreenParameter::OpenExclusive());
        Wait(1.5);
    }
    Tap("Buy");
    Tap("Buy");
    for (int i = 0; i < 30 && !Sees("What is its name?"); ++i) {
        Press(engine::Key::Enter);
    }
    Tap("Confirm");
    PressBack();
    Wait(1.5);
    EXPECT_TRUE(Sees("Contracts"));
}

// He can neither sell one nor get room for another.
TEST_F(ShowroomTest, WhoFillsHisGarageReadsFirstHowLong) {
    GarageSaveData::AddNumberOfTruckCanBuyCount(1);
    Give(100'000);
    for (const bool isLast : {false, true}) {
        OpenMenu();
        Tap("Buy a bus");
        Tap("Taro Town");
        Tap("Buy");
        EXPECT_EQ(Sees("headquarters level 2, from Master Level 6 on"), isLast);
        EXPECT_EQ(Sees("sold from Master Level 15 on"), isLast);
        Tap("No");
        AddBus(VehicleID::Private_Deluxe_3x2);
    }
}

TEST_F(ShowroomTest, WhoLacksMoneyAndASlotReadsWhatBothCostOrWhenItOpens) {
    struct Case {
        int slots, headquarters, level;
        const char* text;
        const char* opens = nullptr; // while it isn't for sale
    };
    Give(20'000);
    for (const Case& each :
         {Case{1, 1, 2, "25,000 more, with its slot"}, Case{2, 1, 2, "Next slot: Master Level 5 (skill)", "Level up"},
          Case{2, 1, 5, "Next slot: a skill for", "Skills"}, Case{3, 2, 8, "Next slot: HQ level 3", "Level up"},
          Case{4, 6, 15, "4,15,000 more, with its slot"}}) {
        GarageSaveData::Instance()->slots.first = each.slots;
        GarageSaveData::Save();
        company::HeadQuartersSaveData::Instance()->currentLevel = each.headquarters;
        company::HeadQuartersSaveData::Save();
        PlayerData::Instance()->gameLevel = each.level;
        PlayerData::Save();
        if (std::ssize(GetBuses()) < each.slots) {
            AddBus(VehicleID::Private_Deluxe_3x2);
        }
        OpenMenu();
        Tap("Buy a bus");
        Tap("Taro Town");
        EXPECT_TRUE(Sees(each.text)) << each.slots;
        EXPECT_EQ(Sees("Level up") || Sees("Skills"), each.opens != nullptr) << "money for the bus wouldn't help him";
        if (each.opens) {
            Tap(each.opens);
            EXPECT_TRUE(Sees("Your Master Level") || Sees("One more bus"));
        }
    }
}

// Also where the first tap puts another price under the finger, and before the question covers it.
TEST_F(ShowroomTest, WhoTapsTwicePaysOnce) {
    constexpr double twoFrames = 2 / 60.0;
    GarageSaveData::AddNumberOfTruckCanBuyCount(2);
    Give(100'000);
    OpenMenu();
    Tap("Buy a bus");
    Tap("Taro Town");
    TapTwice("Buy", twoFrames);
    TapTwice("Buy", twoFrames); // the answer
    EXPECT_EQ(PlayerData::Instance()->cash, 70'000);
    EXPECT_EQ(GetBuses().size(), 1u);

    PlayerData::Instance()->gems = 100;
    OpenMenu();
    Tap("My buses");
    Tap("Customize");
    Tap("Amenities");
    EXPECT_TRUE(Sees("Mobile Charging Port"));
    const int before = PlayerData::Instance()->cash;
    const garage::VehicleAmenitiesSO* offer = nullptr;
    garage::GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(GetBuses().front(), offer);
    TapTwice(CashFormatUtility::ToCashFormat(offer->price.buyingValue), twoFrames);
    TapTwice("Buy", twoFrames);
    EXPECT_EQ(PlayerData::Instance()->cash, before - offer->price.buyingValue);

    GarageSaveData::Instance()->slots = {.first = 1};
    GarageSaveData::Save();
    company::HeadQuartersSaveData::Instance()->currentLevel = 6; // all slots are open
    OpenMenu();
    Tap("My buses");
    Tap("Slots and sale");
    TapTwice("15,000");
    TapTwice("Buy");
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 2);
    EXPECT_TRUE(Sees("Slots and sale")) << "the free slot offers a bus where its price was";
}

TEST_F(ShowroomTest, ABusIsRentedForAnAdvertisementWhileThePlayerHasNone) {
    Tap("Buy a bus");
    Tap("Taro Town");
    TapTwice("Rent for one ride");
    PressBack();
    EXPECT_TRUE(Sees("Rent for one ride")) << "the way back leads through the advertisement";
    Wait(services::AdController::adSeconds); // the first of two
    VehicleID rented{};
    EXPECT_FALSE(GarageSaveData::TryGetRentedTruck(rented));
    EXPECT_TRUE(Sees("1/2"));
    ui::GetScreenController(menuScreens)->UpdateScreen(ui::screens::firstBus, ui::ScreenParameter::OpenExclusive());
    Wait();
    EXPECT_TRUE(Sees("1/2")) << "it counts wherever he watches it";
    Tap("Rent for a ride");
    Wait(services::AdController::adSeconds);
    EXPECT_TRUE(GarageSaveData::TryGetRentedTruck(rented));
    EXPECT_EQ(rented, VehicleID::TARO_Deluxe_3x2);
    EXPECT_EQ(GarageSaveData::Instance()->garageRentData.remainingAttempts, 1);
    OpenMenu();
    Tap("Buy a bus");
    EXPECT_FALSE(Sees("Rent for one ride"));
    EXPECT_TRUE(Sees("You have already rented a bus"));
    OpenMenu();
    Tap("Jobs");
    Tap("Contracts");
    EXPECT_TRUE(Sees("Taro Town")) << "the bus that will drive it";

    const auto left = std::make_shared<gameflow::CheckPointSaveDataItem>();
    left->isSaveDataAvailable = left->hasCheckPointPose = true;
    left->job = std::make_shared<jobs::JobLevelData>(jobs::JobSaveData::Instance()->jobLevelDatas.front());
    gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem = left;
    OpenMenu();
    Tap("Back to your ride");
    EXPECT_EQ(gameflow::GameData::Load()->vehicleSpawnData.truckBuildSaveData->truckID, rented);
    GarageSaveData::CompleteRent();
    EXPECT_FALSE(gameflow::JobHandOver::TryGetLeftRide()) << "the bus was given back";
}

TEST_F(ShowroomTest, ABusIsPaintedOnceForWhatWasShownAndKeepsItsColours) {
    AddBus(VehicleID::KARO_Deluxe);
    Give(6'500);
    OpenMenu();
    Tap("My buses");
    Tap("Customize");
    const auto getColors = [] {
        return GarageSaveData::Instance()->truckSaveDatas.front()->GetCurrentCustomization().customizationColorDatas;
    };
    const engine::Color factory = getColors()[1].color;
    Tap("Sunflower");
    Tap("Company"); // he has changed his mind
    TapTwice("Paint");
    EXPECT_EQ(PlayerData::Instance()->cash, 6'500);

    Tap("Sunflower");
    EXPECT_TRUE(Sees("6,000"));
    EXPECT_EQ(getColors()[1].color, factory) << "not paid yet";
    Tap("Second colour");
    Tap("Leaf");
    Tap("Amenities");
    PressBack();
    Tap("Inside");
    Tap("Outside"); // both are still tried on
    TapTwice("Paint");
    EXPECT_EQ(PlayerData::Instance()->cash, 500);
    Tap("Brick");
    Tap("Paint");
    EXPECT_TRUE(Sees("Insufficient Cash"));

    Restart();
    EXPECT_NEAR(getColors()[0].color.r, engine::Color::FromHex(0xF2D23C).r, 0.01f);
    EXPECT_NEAR(getColors()[1].color.g, engine::Color::FromHex(0x1E7A46).g, 0.01f);
}

TEST_F(ShowroomTest, ABusGetsANameAndSoundsThatArePaidForOnceAndCanBeChangedBack) {
    AddBus(VehicleID::KARO_Deluxe);
    Give(6'000);
    OpenMenu();
    Tap("My buses");
    Tap("Customize");
    Tap("Sunflower");
    Tap("Karo Express");
    engine::Input::InjectText(" <2>");
    Press(engine::Key::Enter);
    EXPECT_EQ(PlayerData::Instance()->cash, 6'000) << "Enter ends the writing, and buys no paint";
    Tap("Horn");
    Tap("Melody horn");
    Tap("Buy");
    Tap("Mount");
    const auto getHorn = [] { return GarageSaveData::Instance()->truckSaveDatas.front()->hornFileLocation; };
    EXPECT_EQ(getHorn(), "Sounds/Bus/Melody Horn");
    Tap("Air horn");
    Tap("Mount");
    EXPECT_EQ(getHorn(), "Sounds/Bus/Horn");
    Tap("Melody horn");
    Tap("Mount");
    EXPECT_EQ(PlayerData::Instance()->cash, 1'000);
    Tap("Reverse");
    Tap("Chime");
    Tap("Amenities");
    PressBack();
    Tap("Buy"); // the page is as he left it
    Tap("Mount");
    PressBack();
    ui::GetScreenController(menuScreens)
        ->UpdateScreen(ui::screens::customization,
                       ui::ScreenParameter::OpenExclusive().SetData(garage::CustomizationZoneType::Horn));
    Wait();
    Tap("Deep horn");
    Tap("Buy");
    EXPECT_TRUE(Sees("Insufficient Cash"));
    Restart();
    EXPECT_EQ(getHorn(), "Sounds/Bus/Melody Horn");
    EXPECT_EQ(GarageSaveData::Instance()->truckSaveDatas.front()->reverseSoundFileLocation, "Sounds/Bus/Reverse Chime");
    EXPECT_EQ(GarageSaveData::Instance()->truckSaveDatas.front()->truckName, "Karo Express 2>");
}

TEST_F(ShowroomTest, AModelIsNewUntilItWasLookedAt) {
    Tap("Buy a bus");
    EXPECT_TRUE(garage::NotificationSaveData::IsNew(VehicleID::KARO_Deluxe));
    Tap("Karo Express");
    Restart();
    EXPECT_FALSE(garage::NotificationSaveData::IsNew(VehicleID::KARO_Deluxe));
    EXPECT_TRUE(garage::NotificationSaveData::IsNew(VehicleID::Private_Deluxe_3x2));
}

TEST_F(ShowroomTest, TheArrowsOfTheGarageLeadFromBusToBusAndNotToTheShowroom) {
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    AddBus(VehicleID::KARO_Deluxe);
    AddBus(VehicleID::Private_Deluxe_3x2);
    OpenMenu();
    Tap("My buses");
    ASSERT_TRUE(Sees("Add a bus"));
    for (int i = 0; i < 3; ++i) {
        engine::Scenes::FindFirst<NewGarageScreen>()->_truckSelector->PreviousButtonListener();
        Wait();
        EXPECT_TRUE(Sees("Buses Owned: 2"));
    }
    Tap("Add a bus");
    EXPECT_FALSE(Sees("Buses Owned: 2"));
}

TEST_F(ShowroomTest, BusesAreSoldFromLevelFifteenOnButNeverTheLastOne) {
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    AddBus(VehicleID::KARO_Deluxe);
    AddBus(VehicleID::KARO_Deluxe);
    Give(0);
    OpenMenu();
    Tap("My buses");
    Tap("Slots and sale");
    const auto sell = [] { TapIcon("Trash"); };
    sell();
    EXPECT_TRUE(Sees("You need to reach Master Level 15 to sell buses."));
    Tap("Okay");
    PlayerData::Instance()->gameLevel = 15;
    const auto left = std::make_shared<gameflow::CheckPointSaveDataItem>();
    left->isSaveDataAvailable = left->hasCheckPointPose = true;
    left->job = std::make_shared<jobs::JobLevelData>();
    left->job->jobType = jobs::JobType::Freight;
    left->job->id = "left";
    left->job->sourceID = world::TerrainID::Chennai;
    left->job->destinationID = world::TerrainID::Vellore;
    left->job->noOfTerrains = 3;
    left->busID = GarageSaveData::Instance()->truckSaveDatas.front()->uniqueID;
    gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem = left;
    sell();
    EXPECT_TRUE(Sees("The ride that you left in it ends with the sale, unpaid."));
    TapTwice("Sell Bus");
    EXPECT_EQ(GetBuses().size(), 1u);
    const int paid = PlayerData::Instance()->cash;
    EXPECT_GT(paid, 44'000 * 0.5);
    EXPECT_LT(paid, 44'000 * 0.65);
    sell();
    EXPECT_TRUE(Sees("You cannot sell your last remaining bus!"));
    EXPECT_EQ(GetBuses().size(), 1u);
}

TEST_F(ShowroomTest, AWornBusIsMendedForWhatWasShown) {
    AddBus(VehicleID::KARO_Deluxe);
    const std::string id = GarageSaveData::Instance()->truckSaveDatas[0]->uniqueID;
    const auto getCondition = [&id] { return GarageSaveData::TryGetTruckSaveData(id)->GetBusCondition(); };
    GarageSaveData::SetBusCondition(id, 60);
    Give(1'000);
    OpenMenu();
    Tap("My buses");
    EXPECT_TRUE(Sees(" 60 %"));
    TapIcon("Wrench");
    EXPECT_TRUE(Sees("INSUFFICIENT CASH"));
    EXPECT_FALSE(Sees("REPAIR  "));
    PressBack();

    Give(3'000);
    TapIcon("Wrench");
    Tap("2,200");
    EXPECT_TRUE(Sees("Bus Condition: 100%"));
    Tap("OK");
    EXPECT_TRUE(Sees(" 100 %"));
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, 800);
    EXPECT_FLOAT_EQ(getCondition(), 100);
}

TEST_F(ShowroomTest, ADirtyBusIsWashedForWhatWasShownAndLessDirtCostsLess) {
    AddBus(VehicleID::KARO_Deluxe);
    const std::string id = GarageSaveData::Instance()->truckSaveDatas[0]->uniqueID;
    garage::VehicleDirtState dirt;
    dirt.SetVisibility(0.6f);
    GarageSaveData::SetDirt(id, dirt);
    Give(9'000);
    OpenMenu();
    Tap("My buses");
    TapIcon("Wash");
    EXPECT_TRUE(Sees("4,800"));
    Tap("Wash");
    Restart();
    EXPECT_EQ(PlayerData::Instance()->cash, 4'200);
    EXPECT_EQ(GarageSaveData::TryGetTruckSaveData(id)->dirt.visibility, 0.0f);
}

} // namespace menus
