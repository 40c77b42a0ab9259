/*
 * Checks the garage's record: buses are bought, changed and merged, and most tests then call
 * Restart and look at what was loaded. What is read back may differ from what was stored, as
 * loading also repairs values that can't be. Others work on the pieces of the record directly,
 * such as dirt, the health of parts and the history of paints. A fresh garage has a single slot,
 * so a test that needs more buses adds them to the list itself, gets one as a gift or loads an old
 * record.
 */
#include "game/garage/record/GarageSaveData.h"

#include "engine/World.h"
#include "engine/core/Text.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/rewards/CreditReward.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/VehicleBuilder.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/BusPurchases.h"
#include "game/garage/record/NotificationSaveData.h"
#include "game/garage/record/RatingSystem.h"
#include "tests/game/StoredRecords.h"
#include "tests/game/career/CareerTest.h"

#include <cmath>
#include <limits>

namespace garage {
namespace {

class GarageRecord : public career::CareerTest {
protected:
    // The standard build of a model, as the shop sells it. The id has to be in the catalogue, for
    // the model is used without a check.
    static VehicleBuildSaveData GetBuild(VehicleID id) {
        engine::Ref<VehicleSO> model;
        GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
        return model->GenerateBaseTruck();
    }
    // Buys through the same call as the game and returns the new bus's id. It fails the test if no
    // slot is free, so it works once per garage unless slots are added.
    static std::string Buy(VehicleID id) {
        std::string uniqueID;
        EXPECT_TRUE(GarageSaveData::CreateTruckSaveData(GetBuild(id), uniqueID));
        return uniqueID;
    }
};

TEST_F(GarageRecord, ABusIsThereAfterARestartWithAllThatBelongsToIt) {
    const std::string id = Buy(VehicleID::Bharat_Brenn_1624);
    std::string none;
    EXPECT_FALSE(GarageSaveData::CreateTruckSaveData(GetBuild(VehicleID::KARO_Deluxe), none)) << "no free slot";
    GarageSaveData::TryGetTruckSaveData(id)->ApplyDamage(150, 0);
    GarageSaveData::SaveColorData(id, ColorCustomizablePart::Truck, CustomizationType::Type2, {0.5f, 1.0f, 0.5f});
    const GarageCustomizationsParameter option = {CustomizationAreaType::Exterior, CustomizationZoneType::Props,
                                                  CustomizablePartType::Mirror, CustomizationType::Type1};
    const CustomizationSlot mirrors = {option.customizablePartType, {{option.customizationType}}};
    // The state of an option is found by going through area, zone and slot. The branch is built by
    // hand here, so that the lookup below has an entry to mark.
    GarageSaveData::TryGetTruckSaveData(id)->customizationAreaSaveItems = {
        {option.customizationAreaType, {{option.customizationZoneType, {mirrors}, {}}}}};
    GarageSaveData::TryGetTruckSaveData(id)->TryGetExteriorCustomizationState(option)->customizationItemState =
        CustomizationItemState::AddedToCart;
    GarageSaveData::SetTruckName(id, "Night Queen");
    // Below the least that a bus is left with: 0.01 goes in, and 0.05 is expected after the
    // restart.
    GarageSaveData::SetNormalizedFuelPercent(id, 0.01f);
    const auto& countAmenities = career::MilestoneManager::TaskResolvers.at(career::TaskType::BuyAmenities);
    // The task counts only what was bought separately. Amenities that come with the model are
    // marked as bought too, as the AC shows below, yet they don't count.
    EXPECT_EQ(countAmenities(), 0) << "it came with the others";
    GarageSaveData::SetAmenityAsBought(id, AmenityType::Toilet);
    EXPECT_EQ(countAmenities(), 1);

    Restart();
    const auto bus = GarageSaveData::TryGetTruckSaveData(id);
    ASSERT_TRUE(bus);
    // Compares the pointers: the home screen must hold the very bus from the list and not a copy,
    // or changes to one would be missing in the other.
    EXPECT_EQ(GarageSaveData::GetHomeScreenBus(), bus);
    EXPECT_EQ(bus->truckName, "Night Queen");
    EXPECT_EQ(bus->truckBuildSaveData, GetBuild(VehicleID::Bharat_Brenn_1624));
    EXPECT_EQ(bus->kilometersDriven, 150);
    EXPECT_EQ(bus->fuelPercentage, 0.05f);
    EXPECT_TRUE(bus->TryGetAmenity(AmenityType::Toilet)->isBought);
    EXPECT_TRUE(bus->TryGetAmenity(AmenityType::AC)->isBought) << "comes with the model";
    EXPECT_FALSE(bus->TryGetAmenity(AmenityType::HandwashBasin)->isBought);
    ASSERT_EQ(bus->partsSaveCollection.partsSaveDatas.size(), 5u);
    EXPECT_NEAR(bus->partsSaveCollection.partsSaveDatas[2].health, 0.98f, 1e-5f) << "suspension";

    const TruckCustomizationPreset look = bus->GetCurrentCustomization();
    // The colour has gone through the record and back into red, green and blue, so a small margin
    // is allowed.
    EXPECT_NEAR(look.customizationColorDatas[0].color.b, 0.5f, 0.01f);
    EXPECT_EQ(bus->TryGetColor(ColorCustomizablePart::Truck)->customizationType, CustomizationType::Type2);
    EXPECT_EQ(bus->TryGetExteriorCustomizationState(option)->customizationItemState,
              CustomizationItemState::AddedToCart);
    EXPECT_FALSE(look.hornId.empty());
}

TEST_F(GarageRecord, ABusWearsItsCompanyUnlessItsOwnPaintWasBought) {
    const auto bus = GarageSaveData::TryGetTruckSaveData(Buy(VehicleID::Bharat_Brenn_1624));
    career::PlayerData& player = *career::PlayerData::Instance();
    player.companyName = "Night Queen <3";
    const world::BusLivery standard = GetOutfit(*bus).livery;
    // Without a design of the company's own, the colours of a default livery are used, while the
    // name is already the player's. The "<3" checks that the name comes through unchanged.
    EXPECT_EQ(standard.body, world::BusLivery().body) << "a company that was never designed isn't white";
    EXPECT_EQ(standard.name, "Night Queen <3");

    const engine::Color red = engine::Color::FromHex(0xFF0000);
    player.brandColor = career::ColorData::FromColor(red);
    player.patternId = 3;
    EXPECT_EQ(GetOutfit(*bus).livery.body, red);
    EXPECT_EQ(GetOutfit(*bus).livery.pattern, world::BusPattern::Feathers);

    // A bought paint replaces the colour of the body and leaves the pattern to the company, so
    // Feathers stays. A default paint, as given below, lifts it again.
    bus->Paint({{1.0f / 3, 1, 1, CustomizationType::Type1}});
    EXPECT_NEAR(GetOutfit(*bus).livery.body.g, 1.0f, 0.01f);
    EXPECT_EQ(GetOutfit(*bus).livery.pattern, world::BusPattern::Feathers);
    bus->Paint({{}});
    EXPECT_EQ(GetOutfit(*bus).livery.body, red) << "the way back";
}

TEST_F(GarageRecord, DirtGathersOnTheRoadAndInTheYardAndIsKept) {
    const std::string id = Buy(VehicleID::KARO_Deluxe);
    VehicleDirtState dirt;
    // The first call has no earlier day to count from. It only notes the day, which is a change
    // and so returns true, but adds no dirt.
    EXPECT_TRUE(dirt.ProcessIdleDays(1000));
    EXPECT_EQ(dirt.Pack(), 0u) << "nobody knows how long it has stood";
    dirt.AddDriving(80);
    // The same day again changes nothing, hence false. Two days later there is dirt to add, hence
    // true.
    EXPECT_FALSE(dirt.ProcessIdleDays(1000));
    EXPECT_TRUE(dirt.ProcessIdleDays(1002));
    // An earlier day adds nothing and takes nothing away. It becomes the new day to count from, or
    // the bus would gather no dirt until the old date came round again.
    EXPECT_TRUE(dirt.ProcessIdleDays(900)) << "the clock was set back";
    EXPECT_NEAR(dirt.visibility, 0.3f, 1e-5f);
    EXPECT_NEAR(dirt.mudguard, 0.45f, 1e-5f);
    GarageSaveData::SetDirt(id, dirt);

    Restart();
    VehicleDirtState kept = GarageSaveData::TryGetTruckSaveData(id)->dirt;
    // Each share takes six bits as a number from 0 to 63: the mudguards' 0.45 * 63 = 28.35 becomes
    // 28, and 0.3 * 63 = 18.9 becomes 19. The shift binds tighter than the bar, so no brackets are
    // needed.
    EXPECT_EQ(kept.Pack(), 28u | 19u << 6 | 19u << 12);
    EXPECT_EQ(kept.idleDay, 900);
    kept.AddDriving(5000);
    kept.RunWipers(0.75f);
    // So long a drive fills the shares up to their limit of 63, and they don't run over into the
    // next six bits. The wipers leave the fourth share at about half, 32.
    EXPECT_EQ(kept.Pack(), 63u | 63u << 6 | 63u << 12 | 32u << 18);
    EXPECT_EQ(kept.PackWheels(), 63u | 63u << 6 | 1u << 12);
    kept.GatherOnWindscreen(0.2f);
    // Setting the visible dirt to 0 also clears the windscreen that has just been soiled, so the
    // whole number is 0.
    kept.SetVisibility(0);
    EXPECT_EQ(kept.Pack(), 0u);
}

TEST_F(GarageRecord, RainWashesDustOffAndThrowsMudAgainstTheGuards) {
    VehicleDirtState dirt;
    dirt.SetVisibility(0.6f);
    const float mud = dirt.mudguard;
    // The rain takes half of the dust on the body, from 0.6 to 0.3, but nothing from the
    // mudguards. They gain 0.03 from the drive that follows.
    dirt.RunRain(1.0f, 27.0f);
    dirt.AddDrivingInRain(8.0f);
    EXPECT_NEAR(dirt.body, 0.3f, 1e-5f);
    EXPECT_NEAR(dirt.mudguard, mud + 0.03f, 1e-5f);
    // Bit 31 lies above the shares and is set once it has rained.
    EXPECT_NE(dirt.Pack() & 1u << 31, 0u);
    dirt.RunRain(1.0f, 1000.0f);
    // Visible dirt and the overall share part here: the first is gone, while the mud keeps the
    // second above one half.
    EXPECT_EQ(dirt.visibility, 0.0f);
    EXPECT_GT(dirt.GetShare(), 0.5f) << "the mud is still to be washed off";
}

// A player who leaves while the brushes still turn has a clean bus.
TEST_F(GarageRecord, AWashedBusIsCleanAtOnceAndLooksSoInTheEnd) {
    const std::string id = Buy(VehicleID::KARO_Deluxe);
    VehicleDirt& dirt = VehicleDirt::Attach(engine::SceneObject::Create("Bus"), id);
    dirt.SetVisibility(0.6f);
    // Set before the wash begins. A long fade leaves time to look at it halfway: after 15 of 30
    // seconds 0.6 has come down to 0.3.
    dirt.WashFadeSeconds = 30.0f;
    dirt.Wash();
    EXPECT_FLOAT_EQ(dirt.GetVisibility(), 0.6f);
    // The record is clean at the start of the fade, while the bus still shows the old dirt. The
    // last check makes sure that the fade hasn't written any of it back.
    EXPECT_EQ(GarageSaveData::TryGetTruckSaveData(id)->dirt.Pack(), 0u);
    engine::World::StepFor(15);
    EXPECT_NEAR(dirt.GetVisibility(), 0.3f, 0.01f);
    // Slightly more than the 15 seconds that are left, so that the rounding of steps can't leave a
    // trace of dirt.
    engine::World::StepFor(15.2);
    EXPECT_EQ(dirt.GetVisibility(), 0.0f);
    EXPECT_EQ(GarageSaveData::TryGetTruckSaveData(id)->dirt.mudguard, 0.0f);
}

TEST_F(GarageRecord, ABusIsRatedByItsLastFiveRides) {
    const std::string id = Buy(VehicleID::Bharat_Brenn_1624);
    // A bus without rides counts as having five of 3 stars. One ride with 5 gives (4 * 3 + 5) / 5
    // = 3.4, and the next, raised from 0 to 1, gives (3 * 3 + 5 + 1) / 5 = 3.0.
    EXPECT_EQ(RatingSystem::GetVehicleRating(id), 3.0f);
    RatingSystem::ApplyTripRating(id, 5);
    EXPECT_FLOAT_EQ(RatingSystem::GetVehicleRating(id), 3.4f);
    RatingSystem::ApplyTripRating(id, 0); // counts as 1
    EXPECT_FLOAT_EQ(RatingSystem::GetVehicleRating(id), 3.0f);
    for (int ride = 0; ride < 5; ++ride) {
        RatingSystem::ApplyTripRating(id, 5);
    }
    // An id that isn't in the garage has no place for a rating, so this 1 must not pull down the
    // company's.
    RatingSystem::ApplyTripRating("a lent bus", 1);
    Restart();
    EXPECT_EQ(RatingSystem::GetVehicleRating(id), 5.0f);
    EXPECT_EQ(RatingSystem::GetCompanyRating(), 5.0f);
}

TEST_F(GarageRecord, BusesOfTheFirstVersionAreStillThere) {
    // Put in place before the restart, which then loads it like a record of the player's own. Two
    // buses need two slots, and each must have its five parts, whatever the old record says of
    // them.
    tests::PutStoredRecord("GarageSaveData2022");
    Restart();
    const auto garage = GarageSaveData::Instance();
    ASSERT_EQ(garage->truckSaveDatas.size(), 2u);
    EXPECT_EQ(garage->truckSaveDatas[0]->truckName, "Capela");
    EXPECT_EQ(garage->truckSaveDatas[1]->truckBuildSaveData, GetBuild(VehicleID::KARO_Deluxe));
    EXPECT_EQ(garage->truckSaveDatas[1]->partsSaveCollection.partsSaveDatas.size(), 5u);
    EXPECT_EQ(garage->equippedTruckUniqueId, garage->truckSaveDatas[1]->uniqueID);
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 2);
}

TEST_F(GarageRecord, TheNewsOfTheFirstVersionAreStillKnown) {
    tests::PutStoredRecord("NotificationSaveData2022");
    Restart();
    EXPECT_TRUE(NotificationSaveData::IsNew(VehicleID::KARO_Deluxe));
    EXPECT_FALSE(NotificationSaveData::IsNew(VehicleID::Private_Deluxe_3x2));
}

TEST_F(GarageRecord, PartsAgeWithTheirKilometres) {
    PartsSaveCollection parts = PartsSaveCollection::MakeNew({0.03f, 0.015f}, {0.03f, 0.015f});
    EXPECT_NEAR(parts.GetOverAllHealth(), 1, 1e-6f);
    // References into the collection, so the checks see each change. They hold as long as no part
    // is added or removed.
    PartsSaveData& engine = parts.partsSaveDatas[0];
    const PartsSaveData& tyres = parts.partsSaveDatas[4];

    // The first number is the distance just driven, the second what the bus has on the clock. At
    // 800 the engine loses health but its ceiling `maxHealth` stays at 1; at 900 the ceiling
    // begins to sink, by 0.01.
    parts.ApplyDamage(150, 800);
    EXPECT_NEAR(engine.health, 0.97f, 1e-6f);
    EXPECT_EQ(engine.maxHealth, 1) << "run in";
    parts.ApplyDamage(100, 900);
    EXPECT_NEAR(engine.maxHealth, 0.99f, 1e-6f);
    // The order within a call matters: the ceiling sinks by the factor in force before, and only
    // then does the factor rise to 0.03 for the next time.
    parts.ApplyDamage(100, 30'000);
    EXPECT_NEAR(engine.maxHealth, 0.98f, 1e-6f) << "still by the old factor";
    EXPECT_NEAR(engine.maxHealthReduceFactor, 0.03f, 1e-6f);
    EXPECT_EQ(tyres.maxHealth, 1);

    // Far more than a part can bear: health stops at 0 and doesn't go below.
    parts.ApplyDamage(1e6f, 1e6f);
    EXPECT_EQ(engine.health, 0);
    // The overall health is back at 1 although the engine's ceiling had sunk, so a repair makes up
    // for the ageing too.
    parts.RepairAllParts();
    EXPECT_NEAR(parts.GetOverAllHealth(), 1, 1e-6f);
}

TEST_F(GarageRecord, ImpossibleValuesLeaveAGarageToPlayWith) {
    const std::string id = Buy(VehicleID::KARO_Deluxe);
    {
        GarageSaveData& garage = *GarageSaveData::Instance();
        GarageSaveItem& bus = *garage.truckSaveDatas[0];
        bus.truckBuildSaveData.gearBoxSaveData.gearBoxID = GearBoxID::FourGearKARO; // of an older version
        bus.fuelPercentage = -3;
        bus.truckName = " ";
        // Not a number, far too large and below zero: these three are dropped when loaded, and
        // only the 0.4 of the windscreen is left.
        bus.damageDatas = {{"Engine", std::nanf("")}, {"Windscreen", 0.4f}, {"Front Left", 1e9f}, {"Rear Left", -1}};
        garage.truckSaveDatas.push_back(std::make_shared<GarageSaveItem>(bus)); // the same once more
        auto unknown = std::make_shared<GarageSaveItem>();
        unknown->truckID = static_cast<VehicleID>(77);
        garage.truckSaveDatas.push_back(unknown);
        garage.slots.first = -1;
        garage.currentlyOwnedTruckCount = 99;
        garage.garageRentData = {.isRented = true, .truckID = static_cast<VehicleID>(78), .refreshTime = {}};
        GarageSaveData::Save();
    }
    Restart();
    const auto garage = GarageSaveData::Instance();
    // Of the three entries two remain, since the same id may not occur twice. The count follows
    // the list and becomes 2 instead of 99, and the -1 slots still give the player one.
    ASSERT_EQ(garage->truckSaveDatas.size(), 2u);
    const GarageSaveItem& bus = *garage->truckSaveDatas[0];
    EXPECT_EQ(bus.uniqueID, id);
    // The gearbox of an older version gives way to the model's own, the blank name to the model's
    // name, and the fuel of -3 to the minimum of 0.05.
    EXPECT_EQ(bus.truckBuildSaveData.gearBoxSaveData.gearBoxID, GearBoxID::KARO_Deluxe);
    EXPECT_EQ(bus.fuelPercentage, 0.05f);
    EXPECT_EQ(bus.truckName, "Karo Express");
    ASSERT_EQ(bus.damageDatas.size(), 1u) << "what can't be is whole";
    EXPECT_EQ(bus.damageDatas[0].DamageId, "Windscreen");
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 1);
    EXPECT_EQ(garage->currentlyOwnedTruckCount, 2);
    VehicleID rented{};
    EXPECT_FALSE(GarageSaveData::TryGetRentedTruck(rented));

    // With this count believed, a slot would seem free. It has to be set right from the list when
    // the record is loaded, where two buses stand against one slot.
    garage->currentlyOwnedTruckCount = 0;
    GarageSaveData::Save();
    Restart();
    EXPECT_FALSE(GarageSaveData::CanBuy()) << "more buses than slots";

    // The largest number there is, so adding the other slots to it must not overflow. The result
    // is capped at 20.
    GarageSaveData::Instance()->noOfTruckCanBuy2 = std::numeric_limits<std::int32_t>::max();
    GarageSaveData::Save();
    Restart();
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 20) << "the garage shows each of them";

    // The second entry must be usable as well: it needs an id to be found by and stages to be
    // built from.
    const GarageSaveItem& replaced = *garage->truckSaveDatas[1];
    EXPECT_FALSE(replaced.uniqueID.empty());
    EXPECT_FALSE(
        TruckResourcePathManager::GenerateTruckBuilderInput(replaced.truckBuildSaveData).truckStageDatas.empty())
        << "can't be built";
}

TEST_F(GarageRecord, ARentCountsAsOwningItsClassUntilTheRideIsOver) {
    const VehicleInfoSO& models = *GarageInfo::Get().truckInfo;
    GarageSaveData::RentTruck(VehicleID::KARO_Deluxe);
    GarageSaveData::RentTruck(VehicleID::KARO_Deluxe);
    GarageSaveData::RentTruck(VehicleID::KARO_Deluxe);
    // Three rents of the same model use up its attempts, and the count ends at 0.
    EXPECT_EQ(GarageSaveData::Instance()->garageRentData.remainingAttempts, 0);
    // A rented bus opens its class to the player without counting as bought, so the two questions
    // get different answers until the rent is completed.
    EXPECT_TRUE(GarageSaveData::IsTruckTypeBoughtOrRented(BusType::Economy));
    EXPECT_FALSE(GarageSaveData::IsTruckTypeBought(BusType::Economy));
    EXPECT_EQ(models.GetTruckTypesOwnedByPlayer(), std::vector{BusType::Economy});
    GarageSaveData::CompleteRent();
    EXPECT_TRUE(models.GetTruckTypesOwnedByPlayer().empty());
}

TEST_F(GarageRecord, AGivenBusTakesNoneOfTheSlotsForSale) {
    Buy(VehicleID::KARO_Deluxe); // the garage is full
    // Points into the list of slots for sale. The same pointer is expected after the restart,
    // which shows that the gift brought its own slot and didn't use up the next one to buy.
    const company::SlotData* next = BusDeals::FindNextSlot();
    career::CreditReward({.things = {{career::GiftKind::Bus, "Private_Deluxe_3x2"}}});
    Restart();
    EXPECT_EQ(GarageSaveData::Instance()->truckSaveDatas.size(), 2u);
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 2);
    EXPECT_EQ(BusDeals::FindNextSlot(), next);
}

TEST_F(GarageRecord, TheCopyOfAnotherDeviceAddsItsBuses) {
    const std::string shared = Buy(VehicleID::SELO_AC_Semi_Sleeper);
    GarageSaveData cloud = *GarageSaveData::Instance();
    // Copying the garage copies only pointers to the buses. Without a bus of its own here, the new
    // name would also change the player's, and the last check would prove nothing.
    cloud.truckSaveDatas[0] = std::make_shared<GarageSaveItem>(*cloud.truckSaveDatas[0]);
    cloud.truckSaveDatas[0]->truckName = "theirs";
    for (int i = 0; i < 9; ++i) {
        const auto bus = std::make_shared<GarageSaveItem>();
        bus->uniqueID = engine::NewGuid();
        bus->truckID = VehicleID::Valda_9400B11R;
        bus->truckBuildSaveData = GetBuild(VehicleID::Valda_9400B11R);
        // Marked as not available there. With 12 slots for 10 buses there is room for it, so it is
        // expected to be available after the merge.
        bus->truckAvailableState = GarageItemAvailableState::NotAvailable;
        cloud.truckSaveDatas.push_back(bus);
    }
    cloud.slots.first = 12;
    GarageSaveData::ValidateOnlineData(&cloud);
    GarageSaveData::ValidateOnlineData(&cloud); // nothing comes twice
    Restart();

    const auto garage = GarageSaveData::Instance();
    // The player's one bus and nine new ones. The bus both sides know is matched by its id, is not
    // added again and keeps the name it has on this device.
    ASSERT_EQ(garage->truckSaveDatas.size(), 10u);
    EXPECT_EQ(garage->currentlyOwnedTruckCount, 10);
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 12) << "free ones stay";
    EXPECT_EQ(garage->truckSaveDatas[0]->truckAvailableState, GarageItemAvailableState::Available);
    EXPECT_EQ(garage->truckSaveDatas[9]->uniqueID, shared) << "by model";
    EXPECT_NE(garage->truckSaveDatas[9]->truckName, "theirs");
}

TEST_F(GarageRecord, OfTwoCopiesOfABusTheNewestPaintStays) {
    // The values 0, 1 and 2 are used in `paint` to make three colours that differ.
    enum Paint {
        White,
        Red,
        Blue
    };
    struct Case {
        const char* what;
        std::vector<Paint> here; // one after the other
        std::vector<Paint> there;
        bool isOlderVersion; // there, which keeps no former paints
        Paint expected;
    };
    // A paint that the other copy has among its former ones is the older. With {White, Red} here
    // and {White, Red, White} there, the second White wins, because Red is in the history there. A
    // copy without history is judged by its present paint: White is known here as a former one and
    // loses to Red, while Blue is unknown here, must be newer and wins.
    const Case cases[] = {{"painted here", {White, Red}, {White}, false, Red},
                          {"painted there", {White, Red}, {White, Red, White}, false, White},
                          {"an older version hasn't heard of it", {White, Red}, {White}, true, Red},
                          {"an older version has painted it since", {White, Red}, {White, Red, Blue}, true, Blue},
                          {"only the older version has painted it", {White}, {White, Blue}, true, Blue}};
    GarageSaveItem bus = *GarageSaveData::TryGetTruckSaveData(Buy(VehicleID::KARO_Deluxe));
    // Starts from a copy of the same bus each time, so that the histories differ only by the
    // paints given. Painting one after the other is what fills the former paints.
    const auto paint = [&bus](const std::vector<Paint>& paints) {
        GarageSaveItem copy = bus;
        for (const Paint each : paints) {
            copy.Paint({{0.1f, 0.1f * static_cast<float>(each), 1.0f, CustomizationType::Custom}});
        }
        return copy;
    };
    for (const Case& each : cases) {
        GarageSaveItem here = paint(each.here);
        GarageSaveItem there = paint(each.there);
        if (each.isOlderVersion) {
            there.formerPaints.clear();
        }
        // Merged in both directions, as each device does it for itself. Both must end with the
        // same paint, or the two copies would go on exchanging colours.
        AddPurchases(here, there);
        AddPurchases(there, here);
        EXPECT_EQ(here.GetPaint(), paint({each.expected}).GetPaint()) << each.what;
        EXPECT_EQ(there.GetPaint(), here.GetPaint()) << each.what;
    }
}

} // namespace
} // namespace garage
