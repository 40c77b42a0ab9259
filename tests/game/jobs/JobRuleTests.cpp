// The rules of jobs, and the tables that they go by.

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/AmenitiesSO.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/quick/CuratedQuickJobs.h"
#include "game/jobs/quick/QuickJobRewardEngine.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/records/SpecialJobSaveData.h"
#include "game/jobs/requirements/JobRequirementController.h"
#include "game/jobs/rules/JobLengthRule.h"
#include "game/jobs/rules/JobWeatherSelecter.h"
#include "game/jobs/rules/RouteDemand.h"
#include "tests/game/StoredRecords.h"
#include "tests/game/career/CareerTest.h"

#include <gmock/gmock.h>

using namespace engine;
using garage::BusType;
using garage::VehicleID;
using weather::WeatherType;

namespace jobs {

using Jobs = career::CareerTest;

// --- Records ---

TEST_F(Jobs, ABoardLosesOnlyTheJobsThatNobodyCouldDrive) {
    // A job that a reload must keep. The bad ones below are copies of it with a single field
    // changed, so a job that goes missing points to one rule. Its reward and xpCount stay at their
    // defaults.
    JobLevelData good;
    good.id = "a";
    good.sourceID = world::TerrainID::Chennai;
    good.destinationID = world::TerrainID::Salem;
    good.noOfTerrains = 5;
    JobLevelData toItself = good;
    toItself.destinationID = toItself.sourceID;
    JobLevelData unpaid = good;
    unpaid.reward = -5.0f;
    JobLevelData boundless = good;
    boundless.reward = 1e30f; // more than a purse can count
    // The good job has a bad one in front of it and two side by side behind it. A sweep that skips
    // the neighbour of what it has just erased would leave one of that pair.
    JobSaveData::Instance()->quickJobsData = {toItself, good, unpaid, boundless};
    // Two entries with the same id, told apart by xpCount: 0 in front, 7 behind. This shows which
    // of them a removal by id takes.
    JobSaveData::Instance()->jobLevelDatas = {good, good};
    JobSaveData::Instance()->jobLevelDatas[1].xpCount = 7;
    // This id matches nothing and has to leave both entries where they are. One too many removed
    // here would fail the size check after the restart.
    JobSaveData::RemoveJob("b");
    JobSaveData::RemoveJob("a");
    // The board is looked at after the restart, so the checks see what has come back from storage
    // and not the lists that were assigned above.
    Restart();
    ASSERT_EQ(JobSaveData::Instance()->quickJobsData.size(), 1u);
    EXPECT_EQ(JobSaveData::Instance()->quickJobsData[0].id, "a");
    ASSERT_EQ(JobSaveData::Instance()->jobLevelDatas.size(), 1u);
    EXPECT_EQ(JobSaveData::Instance()->jobLevelDatas[0].xpCount, 0); // the last one has gone
}

TEST_F(Jobs, ABoardOfTheFirstVersionIsStillThere) {
    // The old record has to be in place before Restart(), since the checks read what that reload
    // makes of it.
    tests::PutStoredRecord("JobSaveData2024");
    Restart();
    const auto& board = JobSaveData::Instance()->quickJobsData;
    // An ASSERT and not an EXPECT: the lines below index board[3], which must not be reached on a
    // shorter board.
    ASSERT_EQ(board.size(), 4u);
    EXPECT_EQ(board[3].destinationID, world::TerrainID::Neelekani);
    EXPECT_EQ(board[3].quickJobContractorName, "Peacock Lines");
    EXPECT_EQ(board[3].vehicleType, std::vector{BusType::Economy});
    EXPECT_TRUE(board[3].weatherAndTime);
    EXPECT_FALSE(board[3].jobRequirementInfo);
}

TEST_F(Jobs, SpecialJobsOfTheFirstVersionAreStillKnown) {
    tests::PutStoredRecord("SpecialJobSaveData2022");
    Restart();
    const SpecialJobSaveData& record = *SpecialJobSaveData::Instance();
    EXPECT_EQ(record.specialJobLevelType, SpecialJobLevelType::PlayThreeJobs);
    EXPECT_EQ(record.noOfJobsCompleted, 2);
    // This stops the test before the index below if the list came back empty.
    ASSERT_EQ(record.specialJobItems.size(), 2u);
    EXPECT_TRUE(record.specialJobItems[0].isCompleted);
}

// --- Rules ---

TEST_F(Jobs, LongWaysHaveRestStopsAndShortOnesNone) {
    // The pairs sit on both sides of the two edges: 4 is still Short and 5 already Medium, 7 is
    // still Medium and 8 already Long. A negative count falls in with Short instead of being
    // refused.
    const std::vector<std::pair<int, JobLength>> cases = {{-1, JobLength::Short},
                                                          {4, JobLength::Short},
                                                          {5, JobLength::Medium},
                                                          {7, JobLength::Medium},
                                                          {8, JobLength::Long}};
    for (const auto& [tiles, length] : cases) {
        EXPECT_EQ(JobLengthRule::Classify(tiles), length) << tiles;
    }
    // Long and Short have fixed answers, so one wrong answer in 200 fails. A way of 6 is Medium
    // and is drawn by chance.
    int stops = 0;
    for (int i = 0; i < 200; ++i) {
        EXPECT_TRUE(JobLengthRule::ShouldHaveRestStop(8));
        EXPECT_FALSE(JobLengthRule::ShouldHaveRestStop(4));
        stops += JobLengthRule::ShouldHaveRestStop(6);
    }
    // At even odds 200 draws give about 100 stops with a standard deviation near 7. The band of 60
    // to 140 is over five deviations wide on either side, so chance alone hardly ever fails it.
    EXPECT_NEAR(stops, 100, 40);
}

TEST_F(Jobs, NobodyDepartsAtNightOrInTheAfternoonsRain) {
    struct Case {
        WeatherType weather;
        int minute;
        WeatherType atStart;
    };
    // Minutes count from midnight, so 840 is 14:00, the edge for heavy rain: at 839 it becomes
    // light rain, at 840 clear sky. A storm at 600 and at 900 falls on the same two sides.
    for (const Case& each :
         {Case{WeatherType::Storm, 600, WeatherType::LightRain}, Case{WeatherType::Storm, 900, WeatherType::Clear},
          Case{WeatherType::HeavyRain, 839, WeatherType::LightRain},
          Case{WeatherType::HeavyRain, 840, WeatherType::Clear}, Case{WeatherType::Cloudy3, 900, WeatherType::Cloudy},
          Case{WeatherType::Foggy, 600, WeatherType::Clear}}) {
        EXPECT_EQ(weather::RideStartWeather::ForDeparture(each.weather, each.minute), each.atStart)
            << ToText(each.weather) << " at " << each.minute;
    }
    // Every slot of each length, the first and the last ones included.
    for (const DistanceType length : EnumValues<DistanceType>()) {
        int slots = 0;
        // The picker is handed the number of slots and returns the index of one. This first call
        // is made just to learn that number; the 0 it returns is merely a valid choice.
        JobStartTimePolicy::PickStartMinutes(length, [&](int count) {
            slots = count;
            return 0;
        });
        for (int slot = 0; slot < slots; ++slot) {
            // Now the picker ignores the count and returns the slot of this pass, so the outcome
            // is walked through in order and not left to chance.
            const int minute = JobStartTimePolicy::PickStartMinutes(length, [slot](int) { return slot; });
            const bool isInside =
                std::ranges::any_of(JobStartTimePolicy::Windows(length), [minute](const auto& window) {
                    // Both ends of a window belong to it, so a departure at exactly its last
                    // minute counts as inside.
                    return minute >= window.first && minute <= window.second;
                });
            EXPECT_TRUE(isInside && minute % 5 == 0) << ToText(length) << " " << minute;
        }
    }
}

TEST_F(Jobs, AnAdvertisementPaysByItsRule) {
    struct Case {
        AdJobBoostConfig config;
        float pay; // for a job of 1000 on a board where the best one pays 2000
        bool isWrong;
    };
    // The same pick mode serves for all the cases, since it is the reward mode and the numbers
    // after it that are compared here.
    const AdJobPickMode pick = AdJobPickMode::LowestReward;
    // Own pay times 1.55 is 1550, which rounds to 1600; the highest pay times 1.3 is 2600. In the
    // fifth case a last value of 9000 lifts what would be 3000. Pay and fault are judged apart:
    // factors of 0.5 and 0 both end at the job's own 1000, yet only the 0 counts as misconfigured.
    for (const Case& each : {Case{{pick, AdJobRewardMode::MultiplyOwnReward, 1.55f}, 1600, false},
                             Case{{pick, AdJobRewardMode::HighestRewardTimes, 1.3f}, 2600, false},
                             Case{{pick, AdJobRewardMode::HighestRewardTimes, 1.0f}, 2000, true},
                             Case{{pick, AdJobRewardMode::OwnPlusHighest, 0.5f, 2}, 3000, false},
                             Case{{pick, AdJobRewardMode::OwnPlusHighest, 0.5f, 2, 9000}, 9000, false},
                             Case{{pick, AdJobRewardMode::MultiplyOwnReward, 0.5f}, 1000, false}, // never less
                             Case{{pick, AdJobRewardMode::MultiplyOwnReward, 0}, 1000, true}}) {
        EXPECT_FLOAT_EQ(each.config.GetReward(1000, 2000, JobRewardRounding::Nearest), each.pay);
        EXPECT_EQ(each.config.IsMisconfigured(), each.isWrong);
    }
}

// --- Lengths ---

TEST_F(Jobs, TheTablesOfTheBoardsHaveNoFaults) {
    EXPECT_THAT(Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs")->Validate(), testing::IsEmpty());
    EXPECT_THAT(ContractJobConfigSO::Get().Validate(), testing::IsEmpty());
    EXPECT_THAT(CuratedBindingSO::Get().Validate(), testing::IsEmpty());

    // One bad band gives all four messages. Medium starts at 3, where Short still runs; its end of
    // 2 lies below its start; 1.5 is no probability; and from its end of 2 to Long's start at 6
    // there is a hole. Validate() goes on after the first fault, and the joined text pins the
    // order too.
    const JobBandTable wrong{
        {{DistanceType::Short, 1, 3}, {DistanceType::Medium, 3, 2, 1.5f}, {DistanceType::Long, 6, 8}}};
    EXPECT_EQ(engine::Join(wrong.Validate("A"), "\n"),
              "A: bands Short (1..3) and Medium (3..2) overlap.\n"
              "A: band Medium has an inverted range (3..2).\n"
              "A: band Medium restStopChance must be between 0 and 1 (got 1.5).\n"
              "A: gap between Medium (ends 2) and Long (starts 6).");
    // Lengths outside the table go to the nearest end: 0 lies below the first band and 40 above
    // the last. Classify() still answers on a table that fails validation.
    EXPECT_EQ(wrong.Classify(0), DistanceType::Short);
    EXPECT_EQ(wrong.Classify(40), DistanceType::Long);
}

// A text from afar changes the lengths as a whole, or not at all.
TEST_F(Jobs, BandsFromAfarAreTakenWholeOrRefused) {
    const JobBandTable& own = Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs")->bandTable;
    // These bands cover 5 to 9, so a short band has to end at 4 and a very long one to start at
    // 10. The names mix upper and lower case and an underscore, which the reader has to accept.
    const std::string rest = R"(,{"band":"medium","min":5,"max":6},{"band":"LONG","min":7,"max":9})";
    const std::string last = R"(,{"band":"Very_Long","min":10,"max":14})";
    // The spaces around the variant are there on purpose: a text that is taken must give "B"
    // without them.
    const auto makeBands = [](const std::string& bands) { return R"({"variant":" B ","bands":[)" + bands + "]}"; };
    const std::pair<std::string, bool> cases[] = {
        {makeBands(R"({"band":"short","min":2,"max":4})" + rest + last), true},
        {makeBands(R"({"band":"short","min":2,"max":4})" + rest), false},        // one is missing
        {makeBands(R"({"band":"xl","min":2,"max":4})" + rest + last), false},    // nobody knows it
        {makeBands(R"({"band":"short","min":2,"max":3})" + rest + last), false}, // a gap
        {makeBands(R"({"band":"short","min":0,"max":4})" + rest + last), false}, // no road at all
        {makeBands(R"({"band":"short","min":2,"max":4})" + rest + R"(,{"band":"verylong","min":10,"max":2000000000})"),
         false},
        {makeBands(""), false},
        {"{", false},
        {"", false}};
    for (const auto& [text, isGood] : cases) {
        // Both outputs start empty on each pass, so a refused text must leave them empty: no
        // half-merged bands and no variant name.
        JobBandTable merged;
        std::string variant;
        EXPECT_EQ(QuickJobBandOverride::TryResolveFromJson(text, own, merged, variant), isGood) << text;
        EXPECT_EQ(variant, isGood ? "B" : "");
        EXPECT_EQ(merged.Describe(), isGood ? "Short 2..4 | Medium 5..6 | Long 7..9 | VeryLong 10..14" : "(empty)");
    }
    // Builds a text with the four bands and the given piece in each of them. Doubled braces are
    // literal ones for Format, so short with a chance of 0.25 becomes
    // {"band":"short","chance":0.25}. An empty piece gives bands that lack the value.
    const auto makeChances = [&](const std::string& chance) {
        std::vector<std::string> bands;
        for (const char* band : {"short", "medium", "long", "very long"}) {
            bands.push_back(Format(R"({{"band":"{0}"{1}}})", band, chance));
        }
        return makeBands(engine::Join(bands, ","));
    };
    // The first element is spelled out as a pair because the type of the list is deduced from it;
    // the bare braces after it convert to that type. 1.01 lies just beyond the highest chance
    // allowed.
    for (const auto& [chance, isGood] :
         {std::pair(R"(,"chance":0.25)", true), {R"(,"chance":1.01)", false}, {"", false}}) {
        JobBandTable merged;
        std::string variant;
        EXPECT_EQ(QuickJobChanceOverride::TryResolveFromJson(QuickJobChanceTarget::DepotSpawn, makeChances(chance), own,
                                                             merged, variant),
                  isGood)
            << chance;
        // TryGetBand() returns a pointer that is followed at once, so the bands are read only
        // where the merge has filled the table.
        if (isGood) {
            EXPECT_EQ(merged.TryGetBand(DistanceType::Long)->depotSpawnChance, 0.25f);
            // The target was DepotSpawn, so the other chance of the same band must still be the
            // one from the board's own table.
            EXPECT_EQ(merged.TryGetBand(DistanceType::Long)->restStopChance, 0.7f);
        }
    }
}

TEST_F(Jobs, EqualPayIsDealtToEachLengthAndTieredPayGrows) {
    const QuickJobConfigSO& config = *Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs");
    const QuickJobRewardEngine equal(config, QuickJobRewardMode::Equal);
    std::vector<int> first = equal.BuildCategoryRewards(DistanceType::Short, {3, 3, 3, 3});
    std::vector<int> last = equal.BuildCategoryRewards(DistanceType::VeryLong, {9, 9, 9, 9});
    // The same amounts must come out for both lengths, 3 and 9, but their order is free.
    EXPECT_THAT(first, testing::UnorderedElementsAreArray(last));
    EXPECT_THAT(first, testing::Each(testing::AllOf(testing::Ge(6000), testing::Le(9900))));
    const QuickJobRewardEngine tiered(config, QuickJobRewardMode::Tiered);
    // The pay is drawn, so one call proves little. From 11'200 to 12'000 in steps of 100 there are
    // nine possible amounts.
    for (int i = 0; i < 50; ++i) {
        const int pay = tiered.ComputeTieredReward(DistanceType::VeryLong, 12);
        EXPECT_TRUE(pay >= 11'200 && pay <= 12'000 && pay % 100 == 0) << pay;
    }
}

// --- Companies ---

TEST_F(Jobs, EveryCompanyHasItsBusesAndAskingPrice) {
    const CompetitorInfoData& companies = CompetitorInfoData::Get();
    std::vector<std::string> problems;
    // The problems are printed on failure, so the log names the entries at fault and not just a
    // false result.
    EXPECT_TRUE(companies.ValidateQuickJobFleet(*garage::GarageInfo::Get().truckInfo, problems))
        << testing::PrintToString(problems);
    EXPECT_GE(companies.competitorInfos.size(), 3u);
    for (const CompetitorInfoItem& company : companies.competitorInfos) {
        EXPECT_TRUE(company.companyLogo) << company.competitorName;
        BusSkin* skin = nullptr;
        for (const CompetitorSkinData& bus : company.competitorSkins) {
            EXPECT_TRUE(company.TryGetBusSkin(bus.vehicleID, skin)) << company.competitorName;
        }
        EXPECT_FALSE(company.TryGetBusSkin(VehicleID::None, skin));
    }
    // Declared outside the loop because the check after it reads the value left by the last pass.
    // The differences therefore have to end with 2.0, the worst company.
    float percentage = 0.0f;
    for (const float difference : {-3.0f, -1.3f, 0.0f, 0.25f, 1.2f, 2.0f}) {
        EXPECT_TRUE(companies.TryGetCompetitorTicketPercentage(difference, percentage)) << difference;
        EXPECT_EQ(percentage, std::round(percentage));
    }
    EXPECT_LT(percentage, 0.0f); // a much worse company has to be cheaper
}

TEST_F(Jobs, ABrokenFleetSaysWhatIsWrong) {
    CompetitorInfoData& companies = CreateAsset<CompetitorInfoData>("Broken");
    QuickJobFleetInfoSO& fleet = CreateAsset<QuickJobFleetInfoSO>("Broken Fleet");
    // The fleet hangs on the companies by a plain pointer, so it has to live as long as they are
    // validated. At the end the companies go first and the fleet after them.
    companies.quickJobFleet = &fleet;
    companies.competitorInfos = {
        {.competitorName = "A", .competitorSkins = {{VehicleID::None, "x"}, {VehicleID::KARO_Deluxe, "x"}}},
        {.competitorName = "B", .competitorSkins = {{VehicleID::KARO_Deluxe, "y"}}}};
    // Entry 1 is the sound one and gives no message. Entry 2 repeats it, and entry 3 is reported
    // twice, so two faults in one entry do not hide each other. The messages are expected in the
    // order of the entries.
    fleet.entries = {{"A", "x"}, {"B", "y"}, {"B", "y"}, {"B", ""}};
    std::vector<std::string> problems;
    EXPECT_FALSE(companies.ValidateQuickJobFleet(*garage::GarageInfo::Get().truckInfo, problems));
    using testing::HasSubstr;
    EXPECT_THAT(problems, testing::ElementsAre(HasSubstr("[0] ('A') does not resolve"), // its first bus is unknown
                                               HasSubstr("[2] duplicates"), HasSubstr("[3] has no runtime texture"),
                                               HasSubstr("[3] ('B') does not resolve")));
    DestroyAsset(companies);
    DestroyAsset(fleet);
}

// --- What contracts ask for ---

TEST_F(Jobs, RequirementsGoByThePlayersBuses) {
    // A fixed seed makes the draws from the shared generator the same on each run, so the counts
    // below cannot change by chance.
    Random::Shared().Seed(5);
    JobRequirementController controller;
    const auto count = [](const JobRequirementController::Board& board, BusType type) {
        return std::ranges::count(board, type, &JobRequirementInfo::busType);
    };
    const auto countOpen = [](const JobRequirementController::Board& board) {
        return std::ranges::count(board, false, &JobRequirementInfo::isLocked);
    };
    // Without its table the controller has to manage by itself. The counts checked below are the
    // ones it gives in that case.
    controller._jobGenerationInputSO = nullptr;
    auto board = controller.GetJobRequirements(1); // nobody has a bus: all classes, from the first one up
    // The board has 15 places in groups of 8, 4, 2 and 1, one group for each class going up. With
    // no bus owned, not one of them is open.
    EXPECT_EQ(count(board, BusType::Economy), 8);
    EXPECT_EQ(count(board, BusType::Comfort), 4);
    EXPECT_EQ(count(board, BusType::Premium), 2);
    EXPECT_EQ(count(board, BusType::Luxury), 1);
    EXPECT_EQ(countOpen(board), 0);
    const auto hasLivery = [](const JobRequirementInfo& info) {
        return info.TryGetRequirement(JobRequirementType::Livery) != nullptr;
    };
    EXPECT_LE(std::ranges::count_if(board, hasLivery), 3);

    std::string id;
    const Ref<garage::VehicleSO> premium = garage::GarageInfo::Get().truckInfo->GetBusSO("Capela");
    // Owning this bus is what changes the second board, so the test stops here if it could not be
    // added.
    ASSERT_TRUE(garage::GarageSaveData::CreateTruckSaveData(premium->GenerateBaseTruck(), id));
    board = controller.GetJobRequirements(8);
    // The groups now start at the owned class: 8 for Premium and 4 for Luxury. No class lies above
    // that for the groups of 2 and 1, so they come back to Premium, which makes 11 and 4, again
    // 15.
    EXPECT_EQ(count(board, BusType::Premium), 8 + 2 + 1);
    EXPECT_EQ(count(board, BusType::Luxury), 4);
    EXPECT_GE(countOpen(board), 4);
    EXPECT_FALSE(board.front().isLocked);
    EXPECT_EQ(board.front().busType, BusType::Premium);
}

TEST_F(Jobs, AStoredRequirementIsLookedAtAgain) {
    JobRequirementInfo info;
    info.busType = BusType::Economy;
    info.isLocked = true;
    // The stored flags are partly out of date on purpose: Rating says open and Level says locked.
    // A refresh has to work them out again from the buses and the player's level, here 1, and not
    // keep what was saved.
    info.requirementTypeWithState = {{JobRequirementType::BusClass, true, ""},
                                     {JobRequirementType::Rating, false, "1.5"},
                                     {JobRequirementType::Level, true, "30"}};
    OwnedBuses().RefreshIsLocked(info, 1);
    EXPECT_TRUE(info.IsLocked(JobRequirementType::BusClass));
    EXPECT_FALSE(info.IsLocked(JobRequirementType::Level)); // levels lock nothing unless that is switched on
    std::string id;
    const Ref<garage::VehicleSO> plain = garage::GarageInfo::Get().truckInfo->GetBusSO("Ashvin Deluxe");
    ASSERT_TRUE(garage::GarageSaveData::CreateTruckSaveData(plain->GenerateBaseTruck(), id));
    // OwnedBuses() is asked anew after the purchase, so that the new bus counts. The class opens,
    // while a rating of 1 falls short of 1.5.
    OwnedBuses().RefreshIsLocked(info, 1);
    EXPECT_FALSE(info.IsLocked(JobRequirementType::BusClass));
    EXPECT_TRUE(info.IsLocked(JobRequirementType::Rating)); // it has one star only
    // One locked requirement is enough to keep the whole job locked, even though the class is now
    // met.
    EXPECT_TRUE(info.isLocked);
}

// --- Tables ---

TEST_F(Jobs, TablesAnswerForEverything) {
    for (const garage::AmenityType amenity : EnumValues<garage::AmenityType>()) {
        // Two truths are compared, so this works both ways: a real amenity must score above zero,
        // and None must not.
        EXPECT_EQ(AmenitiesSO::Get().GetAmenityScore(amenity) > 0.0f, amenity != garage::AmenityType::None)
            << ToText(amenity);
    }
    const auto demand = Resources::Load<RouteDemandInfo>("Jobs/RouteDemand");
    const auto buses = Resources::Load<BusRouteDemandRuleSetInfo>("Jobs/BusDemand");
    RouteDemandType type{};
    for (const DistanceType length : EnumValues<DistanceType>()) {
        // The two tables are chained: the demand found here is the key for the bus shares below. A
        // gap in either one fails for the length at hand.
        EXPECT_TRUE(demand->TryGetRouteDemandType(CityTier::Tier1, CityTier::Tier3, length, type));
        const DistanceBasedBusTier* tier = buses->TryGetDemandRuleSetData(type, length);
        ASSERT_TRUE(tier);
        float total = 0.0f;
        for (const BusTierPercentage& share : tier->busTierPercentages) {
            total += share.percentage;
        }
        // These shares are percentages and must add up to exactly 100, while the contract bands
        // further down are fractions that add up to 1.
        EXPECT_EQ(total, 100.0f);
    }
    // A city without a tier gets no answer of its own: the call returns false, and type reads High
    // afterwards.
    EXPECT_FALSE(demand->TryGetRouteDemandType(CityTier::None, CityTier::Tier1, DistanceType::Short, type));
    EXPECT_EQ(type, RouteDemandType::High);
    const auto contracts = Resources::Load<JobGenerationInputSO>("Jobs/Contracts");
    float parts[3];
    for (int level = 1; level <= 30; ++level) {
        EXPECT_TRUE(contracts->TryGetContractTierCounts(level));
        EXPECT_TRUE(contracts->TryGetContractBandPercentages(level, parts[0], parts[1], parts[2]));
        // Three fractions added as floats may miss 1 by a rounding error, hence the small
        // tolerance.
        EXPECT_NEAR(parts[0] + parts[1] + parts[2], 1.0f, 1e-5f) << level;
    }
}

} // namespace jobs
