/*
 * Puts buses together part by part, then buys, mends and sells them, and compares prices, levels
 * and saved records. BuildModel takes a builder through its stages in order, and the tests that
 * need a finished bus start from what it returns; those on wear and retired models write into the
 * saved garage directly. The tests share the player's data, the catalogue and the table of
 * compensations, so a test that alters one of the last two puts it back. Restart comes between a
 * change and its check where the change has to outlast the session.
 */
#include "game/garage/deals/BusBuilder.h"

#include "game/career/currencies/CurrencyHelper.h"
#include "game/garage/GarageHelper.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/deals/PlayerCompensationSO.h"
#include "game/garage/record/GarageSaveData.h"
#include "tests/game/career/CareerTest.h"

namespace garage {
namespace {

using BusBuilderTest = career::CareerTest;

// Chooses what makes this model, and its own parts.
BusBuilder BuildModel(const VehicleSO& model) {
    BusBuilder builder;
    const VehicleBuildSaveData usual = model.GenerateBaseTruck();
    const BrandSO* brand = nullptr;
    GarageInfo::Get().brandInfo->TryGetBrandSO(model.vehicleID, brand);
    // The order is that of the stages: each Confirm moves the builder on, and GetItems then lists
    // the next kind of part. In another order an id would be looked for among the wrong items.
    for (const int id :
         {static_cast<int>(brand->brandID), static_cast<int>(usual.chasisSaveData.chasisID),
          static_cast<int>(usual.engineSaveData.engineID), static_cast<int>(usual.gearBoxSaveData.gearBoxID),
          static_cast<int>(usual.cabinSaveData.cabinID)}) {
        const std::vector<BuilderItem> items = builder.GetItems();
        const auto item = std::ranges::find(items, id, &BuilderItem::id);
        if (item == items.end()) {
            // An ASSERT can't be used in a function that returns a value, so the failure is noted
            // and the unfinished builder handed back. The callers' own checks then stop on it.
            ADD_FAILURE() << model.vehicleName << " can't be built";
            return builder;
        }
        builder.Select(*item);
        EXPECT_TRUE(builder.Confirm());
    }
    return builder;
}

TEST_F(BusBuilderTest, EachModelCanBePutTogetherForWhatItCostsInTheShowroom) {
    // Confirm refuses what is above the player's level, so the level is raised before models are
    // built.
    career::PlayerData::Instance()->gameLevel = 30;
    for (const engine::Ref<VehicleSO>& model : GarageInfo::Get().truckInfo->vehicleSOs) {
        const BusBuilder builder = BuildModel(*model);
        ASSERT_TRUE(builder.IsComplete());
        EXPECT_EQ(builder.GetModel(), model);
        // The price of the bus is summed up from parts, so a difference of up to 2 from the
        // showroom is allowed.
        EXPECT_NEAR(builder.GetTotalPrice().buyingValue, model->priceData.buyingValue, 2) << model->vehicleName;
    }
}

TEST_F(BusBuilderTest, NobodyEarnsByBuildingABusAndSellingIt) {
    career::PlayerData::Instance()->gameLevel = 30;
    for (const engine::Ref<VehicleSO>& model : GarageInfo::Get().truckInfo->vehicleSOs) {
        BusBuilder builder = BuildModel(*model);
        // The engine tried last stays in the build when the gear boxes have their turn, so they
        // are tested along with that one and not in every pairing.
        for (const BuilderStageID stage : {BuilderStageID::Engine, BuilderStageID::GearBox}) {
            ASSERT_TRUE(builder.GoTo(stage));
            for (const BuilderItem& item : builder.GetItems()) {
                builder.Select(item);
                // What the finished bus is worth must stay strictly below what its parts cost, or
                // building and selling would pay.
                EXPECT_LT(GarageHelper::GetTotalPriceOfTheTruck(*builder.GetModel(), {}, builder.GetBuild(), 1),
                          builder.GetTotalPrice().buyingValue)
                    << model->vehicleName << " with " << item.name;
            }
        }
    }
}

TEST_F(BusBuilderTest, AnotherEngineStaysInTheBusThatIsBought) {
    career::PlayerData::Instance()->gameLevel = 30;
    BusBuilder builder = BuildModel(*GarageInfo::Get().truckInfo->GetBusSO("Capela"));
    ASSERT_TRUE(builder.GoTo(BuilderStageID::Engine));
    builder.Select(builder.GetItems().at(1));
    const EngineID engine = builder.GetBuild().engineSaveData.engineID;
    ASSERT_TRUE(builder.GoTo(BuilderStageID::Carriage));
    // Exactly the price, so that the 0 left afterwards shows that neither more nor less was taken.
    career::PlayerData::Instance()->cash = builder.GetTotalPrice().buyingValue;
    career::CurrencyResolver wallet;
    ASSERT_FALSE(
        BusDeals::Buy(*builder.GetModel(), builder.GetBuild(), builder.GetTotalPrice(), wallet, [] {}).empty());
    Restart();
    EXPECT_EQ(career::PlayerData::Instance()->cash, 0);
    EXPECT_EQ(GarageSaveData::GetHomeScreenBus()->truckBuildSaveData.engineSaveData.engineID, engine);
    EXPECT_EQ(GarageSaveData::GetHomeScreenBus()->truckID, VehicleID::Bharat_Brenn_1824);
}

TEST_F(BusBuilderTest, WhatIsAboveHisLevelKeepsThePlayerWhereHeIs) {
    BusBuilder builder;
    const std::vector<BuilderItem> brands = builder.GetItems();
    const auto valda = std::ranges::find(brands, static_cast<int>(BrandID::Valda), &BuilderItem::id);
    // Three refusals in a row: nothing chosen, a brand above his level, and a jump to a later
    // stage. After them the builder must still be at the first stage.
    EXPECT_FALSE(builder.Confirm()) << "nothing is chosen";
    builder.Select(*valda);
    EXPECT_FALSE(builder.Confirm());
    EXPECT_EQ(builder.GetMissingLevel(), 11);
    EXPECT_FALSE(builder.GoTo(BuilderStageID::Engine));
    EXPECT_EQ(builder.GetStage(), BuilderStageID::Brand);
}

TEST_F(BusBuilderTest, WornPartsAreMendedAsFarAsTheyGoAndNewEnginesLastAgain) {
    std::string id;
    GarageSaveData::CreateTruckSaveData(GarageInfo::Get().truckInfo->GetBusSO("Capela")->GenerateBaseTruck(), id);
    career::CurrencyResolver wallet;
    EXPECT_FALSE(BusDeals::TryRenewPart(id, TruckPart::Engine, false, wallet)) << "it is as new";
    // A reference into the saved record, so the wear set here is what TryRenewPart finds. After
    // the restart the record is looked up again.
    PartsSaveData& engine = GarageSaveData::TryGetTruckSaveData(id)->partsSaveCollection.partsSaveDatas.front();
    engine.health = 0.5f;
    engine.maxHealth = 0.8f;
    // Enough for both steps: mending takes 500 and leaves 30'000, and the new engine takes the
    // rest.
    career::PlayerData::Instance()->cash = 30'500;
    ASSERT_TRUE(BusDeals::TryRenewPart(id, TruckPart::Engine, false, wallet));
    EXPECT_EQ(career::PlayerData::Instance()->cash, 30'000);
    // Mending goes from 0.5 up to maxHealth and no further; a new engine is what brings maxHealth
    // back to 1.
    EXPECT_FLOAT_EQ(engine.health, 0.8f);
    ASSERT_TRUE(BusDeals::TryRenewPart(id, TruckPart::Engine, true, wallet));
    Restart();
    EXPECT_EQ(career::PlayerData::Instance()->cash, 0);
    EXPECT_EQ(GarageSaveData::TryGetTruckSaveData(id)->partsSaveCollection.partsSaveDatas.front().maxHealth, 1.0f);
}

TEST_F(BusBuilderTest, ABusWhoseModelHasLeftTheCatalogueStaysWhatItWasAndIsOnlySold) {
    std::string id;
    ASSERT_TRUE(
        GarageSaveData::CreateTruckSaveData(GarageInfo::Get().truckInfo->GetBusSO("Capela")->GenerateBaseTruck(), id));
    const VehicleBuildSaveData build = GarageSaveData::TryGetTruckSaveData(id)->truckBuildSaveData;
    // Read while the model is still in the catalogue, as it can't be looked up there once it is
    // erased.
    const int price = GarageInfo::Get().truckInfo->GetBusSO("Capela")->priceData.buyingValue;
    auto& models = GarageInfo::Get().truckInfo->vehicleSOs;
    const auto before = models;
    std::erase_if(models, [&](const auto& model) { return model->vehicleID == build.truckID; });
    Restart();
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(id);
    EXPECT_EQ(bus->truckBuildSaveData, build);
    EXPECT_TRUE(IsRetired(bus->truckBuildSaveData));
    EXPECT_FALSE(bus->CanDrive());
    // Six tenths in whole numbers, rounded down: 10'005 would give 6'003.
    EXPECT_EQ(BusDeals::GetSalePrice(*bus).at(0).buyingValue, price * 6 / 10) << "as a used one at best";

    // Puts the catalogue back for the tests that follow, and also lets this one see the bus become
    // drivable again.
    models = before;
    Restart();
    const GarageSaveData::Bus again = GarageSaveData::TryGetTruckSaveData(id);
    EXPECT_EQ(again->truckID, build.truckID) << "the model came back";
    EXPECT_EQ(again->truckBuildSaveData, build);
    EXPECT_TRUE(again->CanDrive());
}

// His newer one can't be sold then: the last that he can drive stays.
TEST_F(BusBuilderTest, ABusOfARetiredModelIsSoldForWhatItsPartsWereWorth) {
    using career::ItemBuyValueData;
    career::PlayerData::Instance()->gameLevel = 30;
    const VehicleBuildSaveData build = GarageInfo::Get().truckInfo->GetBusSO("Capela")->GenerateBaseTruck();
    std::string old;
    std::string current;
    GarageSaveData::AddNumberOfTruckCanBuyCount();
    ASSERT_TRUE(GarageSaveData::CreateTruckSaveData(build, old));
    ASSERT_TRUE(GarageSaveData::CreateTruckSaveData(build, current));
    // Without a chassis the older bus counts as retired, while the catalogue and the newer bus of
    // the same build stay as they are.
    GarageSaveData::TryGetTruckSaveData(old)->truckBuildSaveData.chasisSaveData.chasisID = ChasisID::None;

    std::vector<PlayerCompensationData>& worths = PlayerCompensationSO::Get().playerCompensationDatas;
    const auto before = worths;
    // Gives a worth to two parts only, one in cash and one in gems, so the sums below show that
    // both are paid and that the unlisted parts add nothing.
    worths = {{build.truckID,
               {{std::string(engine::ToText(build.engineSaveData.engineID)), ItemBuyValueData::Cash(1'000)},
                {std::string(engine::ToText(build.cabinSaveData.cabinID)), ItemBuyValueData::Gems(3)}}}};
    // A copy, so that it keeps the amounts from before the sales.
    const career::PlayerData owner = *career::PlayerData::Instance();
    career::CurrencyResolver wallet;
    // The order matters: the newer bus is offered first and must be refused, being the only one he
    // can drive. The older one is then sold.
    BusDeals::Sell(current, wallet);
    BusDeals::Sell(old, wallet);
    worths = before;
    EXPECT_EQ(career::PlayerData::Instance()->cash, owner.cash + 1'000);
    EXPECT_EQ(career::PlayerData::Instance()->gems, owner.gems + 3);
    EXPECT_FALSE(GarageSaveData::TryGetTruckSaveData(old));
    EXPECT_TRUE(GarageSaveData::TryGetTruckSaveData(current));
}

} // namespace
} // namespace garage
