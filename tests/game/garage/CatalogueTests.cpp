// The catalogues as they are shipped.

#include "game/garage/GarageHelper.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/TruckCustomizationSO.h"
#include "game/world/builders/BusAssembly.h"

#include "engine/assets/Resources.h"

#include <gtest/gtest.h>

#include <set>

using engine::Ref;

namespace garage {
namespace {

class Catalogue : public testing::Test {
protected:
    static const GarageInfo& Load() { return GarageInfo::Get(); }

    // Declared before `buses`, which is taken from it: members are initialized in this order, and
    // the other way round an unset reference would be followed.
    const GarageInfo& garage = Load();
    const VehicleInfoSO& buses = *garage.truckInfo;
};

TEST_F(Catalogue, HasAPartForEachMountOfABus) {
    for (const world::BusMount& mount : world::GetBusModel().measures.mounts) {
        // The mounts of the bus model are matched with the part types by their text. Renaming
        // either one alone leaves a mount for which no part can be sold.
        EXPECT_TRUE(engine::FromText<CustomizablePartType>(mount.name)) << mount.name;
    }
}

TEST_F(Catalogue, KnowsEverythingOfEachModel) {
    std::set<VehicleID> models;
    std::set<std::string> shapes;
    for (const Ref<VehicleSO>& model : buses.vehicleSOs) {
        SCOPED_TRACE(model->vehicleName);
        // `insert` reports false in `second` if the id is already there, so this also finds two
        // models with one id.
        EXPECT_TRUE(models.insert(model->vehicleID).second);
        EXPECT_TRUE(shapes.insert(model->design.name).second) << "buses of one name share their shape";

        const BrandSO* brand = nullptr;
        const ChasisSO* chasis = nullptr;
        const CabinSO* cabin = nullptr;
        const VehicleSeatsSO* seats = nullptr;
        const VehicleAmenitiesSO* amenities = nullptr;
        EXPECT_TRUE(garage.brandInfo->TryGetBrandSO(model->vehicleID, brand));
        // An ASSERT where its neighbours only EXPECT, because the chassis is followed through its
        // pointer further down. The same goes for the engine and the seats.
        ASSERT_TRUE(garage.chasisInfo->TryGetChasis(model->chasisID, chasis));
        EXPECT_TRUE(garage.cabinInfo->TryGetCabin(model->cabinID, cabin));
        EXPECT_TRUE(garage.vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(model->vehicleID, amenities));
        EXPECT_TRUE(engine::Resources::Load<TruckCustomizationSO>(model->vehicleCustomizationPath));
        for (const EnginePriceData& offer : model->enginePriceData) {
            const EngineSO* engine = nullptr;
            ASSERT_TRUE(garage.engineInfo->TryGetEngineSO(offer.engineID, engine));
            // Exactly one entry: with 0 the shop would offer an engine that the chassis doesn't
            // take, and with 2 the list would name it twice.
            EXPECT_EQ(std::ranges::count(chasis->compatableEngineIDs, offer.engineID), 1);
            EXPECT_GT(engine->healthReduceFactorPerKM, 0) << "would never wear";
        }
        for (const GearBoxPriceData& offer : model->gearBoxPriceData) {
            const GearBoxSO* gearBox = nullptr;
            EXPECT_TRUE(garage.gearBoxInfo->TryGetGearBoxSO(offer.gearBoxID, gearBox));
        }
        ASSERT_TRUE(garage.vehicleSeatsInfo->TryGetVehicleSeatsSO(model->vehicleID, seats));
        // The seats in the catalogue and those in the bus's shape come from two sources. They have
        // to agree, or tickets and places to sit would differ in number.
        EXPECT_EQ(static_cast<std::size_t>(seats->GetTotalSeats()), world::GetBusModel(model->design).seats.size());
        EXPECT_GE(model->priceData.buyingValue, 25'000);
    }
    EXPECT_TRUE(models.contains(VehicleID::Bharat_Brenn_1624)) << "the tutorial's bus";
    // What older versions stored is replaced by these.
    for (int id = 16; id <= 24; ++id) {
        const GearBoxSO* gearBox = nullptr;
        EXPECT_TRUE(garage.gearBoxInfo->TryGetGearBoxSO(static_cast<GearBoxID>(id), gearBox)) << id;
    }
}

// However little it was driven: nobody earns by buying and selling.
TEST_F(Catalogue, AUsedBusBringsLessThanANewOneCosts) {
    for (const Ref<VehicleSO>& model : buses.vehicleSOs) {
        const VehicleBuildSaveData build = model->GenerateBaseTruck();
        const auto cost = static_cast<float>(model->priceData.buyingValue);
        // The price for a health between 0 and 1, with nothing but the standard build on the bus.
        const auto worth = [&](float health) {
            return static_cast<float>(GarageHelper::GetTotalPriceOfTheTruck(*model, {}, build, health));
        };
        // For a bus of 47,000 this is 0.6 * 47,200 = 28,320 in full health and 0.36 * 47,200 =
        // 16,992 in none. The margin of 2 leaves room for rounding to whole amounts.
        EXPECT_NEAR(worth(1), 0.6f * (cost + 200), 2) << model->vehicleName;
        EXPECT_NEAR(worth(0), 0.36f * (cost + 200), 2) << model->vehicleName;
    }
    // A model without any data must come out as worth nothing rather than fail.
    VehicleSO& plain = engine::CreateAsset<VehicleSO>("Without looks");
    EXPECT_EQ(GarageHelper::GetTotalPriceOfTheTruck(plain, {}, {}, 1), 0);
}

// What opens at the player's very level is both what he may choose and what comes next.
TEST_F(Catalogue, OffersPartsByLevelAndTier) {
    EngineInfo& engines = engine::CreateAsset<EngineInfo>("Engines");
    // Makes three engines for the levels 4, 5 and 6 with the tiers 0, 1 and 2. Each level has one
    // digit, so a result can be written as a short text like "45".
    for (int level = 4; level <= 6; ++level) {
        EngineSO& row = engines.engineSOs.emplace_back();
        row.engineID = static_cast<EngineID>(level);
        row.unLocksAtPlayerLevel = level;
        row.tier = level - 4;
    }
    const auto print = [](const std::vector<const EngineSO*>& rows) {
        std::string text;
        for (const EngineSO* row : rows) {
            text += std::to_string(row->unLocksAtPlayerLevel);
        }
        return text;
    };
    EXPECT_EQ(print(engines.GetLevelBasedEngineSOs(5)), "45");
    EXPECT_EQ(print(engines.GetHigherLevelEngineSOs(5)), "56");
    EXPECT_EQ(print(engines.GetLowPowerEngineSO()), "4");
    // Asked for 6 and then 4, it answers "46": the rows come in the order of the catalogue and not
    // in that of the request.
    EXPECT_EQ(print(engines.GetEngineSOs({static_cast<EngineID>(6), static_cast<EngineID>(4)})), "46");
}

TEST_F(Catalogue, OpensClassAfterClass) {
    EXPECT_EQ(buses.GetRequiredLevelFor(BusType::Luxury), 11);
    EXPECT_EQ(buses.GetRequiredLevelFor(BusType::None), 1);

    const TruckTypeAndLevelData* data = nullptr;
    // The two names differ by one word but not in what they find. "For" gives Premium at 6 and
    // nothing at 7, so it wants the very level at which a class opens. "By" looks ahead: at 7 it
    // finds Luxury, which opens at 11, and at 11 nothing is left above.
    EXPECT_TRUE(buses.TryGetNextCategoryForMasterLevel(6, data));
    EXPECT_EQ(data->truckType, BusType::Premium);
    EXPECT_FALSE(buses.TryGetNextCategoryForMasterLevel(7, data));
    EXPECT_TRUE(buses.TryGetNextCategoryByMasterLevel(7, data));
    EXPECT_EQ(data->truckType, BusType::Luxury);
    EXPECT_FALSE(buses.TryGetNextCategoryByMasterLevel(11, data));

    int level = 0;
    EXPECT_TRUE(buses.TryGetNextBusClassLevel(BusType::Comfort, level));
    EXPECT_EQ(level, 6);
    // Luxury still gets a next level, 30, though no class was found above it. For None the answer
    // is false and the level is set to 1, not left at the 30 of the call before.
    EXPECT_TRUE(buses.TryGetNextBusClassLevel(BusType::Luxury, level));
    EXPECT_EQ(level, 30);
    EXPECT_FALSE(buses.TryGetNextBusClassLevel(BusType::None, level));
    EXPECT_EQ(level, 1);

    std::vector<Ref<VehicleSO>> models;
    for (const TruckTypeAndLevelData& type : buses.truckTypeAndLevelDatas) {
        EXPECT_TRUE(buses.TryGetTruckSOList(type.truckType, models)) << engine::ToText(type.truckType);
    }
    EXPECT_FALSE(buses.TryGetTruckSOList(BusType::None, models));
}

} // namespace
} // namespace garage
