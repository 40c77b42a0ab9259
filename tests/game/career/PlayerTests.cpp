#include "engine/core/Log.h"
#include "tests/game/career/CareerTest.h"

#include "engine/assets/Resources.h"
#include "engine/core/DateTime.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/Names.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/player/PreparedPlayer.h"
#include "tests/game/StoredRecords.h"

using namespace engine;

namespace career {

using PlayerTest = CareerTest;

TEST_F(PlayerTest, BeginsWithNothingAndKeepsWhatHeGets) {
    EXPECT_EQ(PlayerData::Instance()->ToString(), "Cash : 0\nGems : 0\nSkill points : 0\nkeys : 0\nTripScore : 0\n"
                                                  "GameLevel : 1\nGameExp : 0\nPlayerName : Player\nCompanyName : \n");
    PlayerData::UpdateCash(300);
    PlayerData::UpdateCash(-500); // he doesn't have it
    PlayerData::UpdateGem(20);
    PlayerData::UpdateKeys(2);
    PlayerData::UpdateSkillPoints(7);
    PlayerData::UpdateSkillPoints(-3);
    PlayerData::UpdateSleepinessAmount(1.4f);
    PlayerData::UpdatePlayerAvatarID(AvatarID::AvatarSeven);
    PlayerData::UpdateCash(std::numeric_limits<int>::max());
    Restart();
    const auto player = PlayerData::Instance();
    EXPECT_EQ(player->cash, std::numeric_limits<int>::max()) << "no balance runs over";
    EXPECT_EQ(player->gems, 20);
    EXPECT_EQ(player->keys, 2);
    EXPECT_EQ(player->gameExp, 7);
    EXPECT_EQ(player->sleepinessAmount, 1.0f);
    EXPECT_EQ(player->avatarSaveItem.playerAvatarID, AvatarID::AvatarSeven);
}

TEST_F(PlayerTest, ImpossibleValuesGiveAPlayableCompany) {
    PreparePlayer();
    const auto spoilt = PlayerData::Instance();
    spoilt->cash = -250;
    spoilt->gameLevel = 4000;
    spoilt->skillPoints = std::numeric_limits<std::int32_t>::max();
    spoilt->companyName = "";
    spoilt->playerName = " ";
    spoilt->onBoardingStep = static_cast<OnBoardingStep>(77);
    spoilt->brandColor = {.r = std::nanf(""), .b = 1e30f};
    PlayerData::Save();
    Restart();
    const LogRecorder log;
    const auto player = PlayerData::Instance();
    EXPECT_EQ(player->cash, 0);
    EXPECT_EQ(player->gameLevel, 30);
    EXPECT_EQ(player->skillPoints, LevelSystemSO::Get().GetCumulativeXPFor(30)) << "enough for all levels";
    EXPECT_EQ(player->playerName, "Player");
    EXPECT_EQ(player->companyName, "Player Travels");
    EXPECT_EQ(player->onBoardingStep, OnBoardingStep::ShowroomIntro);
    EXPECT_EQ(player->brandColor.ToColor(), Color(0, 1, 1));
    EXPECT_TRUE(log.Contains("[PlayerData] cash was -250"));
    EXPECT_TRUE(log.Contains("[PlayerData] gameLevel was 4000"));
}

TEST_F(PlayerTest, CanBePreparedForTheYardOnce) {
    PreparePlayer();
    const auto player = PlayerData::Instance();
    EXPECT_EQ(player->cash, 5000);
    EXPECT_EQ(player->onBoardingStep, OnBoardingStep::ShowroomIntro);
    EXPECT_FALSE(player->IsTutorialRunning);
    PlayerData::UpdateCash(-4000);
    Restart();
    PreparePlayer();
    EXPECT_EQ(PlayerData::Instance()->cash, 1000);
    EXPECT_EQ(PlayerData::Instance()->companyName, "Marigold Travels");
}

// What the game wrote when these records were new. It must be readable for ever.
TEST_F(PlayerTest, RecordsOfTheFirstVersionAreStillRead) {
    tests::PutStoredRecord("PlayerData2022");
    tests::PutStoredRecord("PlayerStatsData2022");
    tests::PutStoredRecord("DriveDistanceSaveData2022");
    tests::PutStoredRecord("StatePermitData2022");
    const LogRecorder log;
    const auto player = PlayerData::Instance();
    EXPECT_EQ(player->cash, 123456);
    EXPECT_EQ(player->gameLevel, 4);
    EXPECT_EQ(player->companyName, "Kaveri Travels");
    EXPECT_EQ(player->CompanyCreatedDate, DateTime::FromDate(2026, 12, 22, 10, 30));
    EXPECT_EQ(player->avatarSaveItem.companyAvatarID, AvatarID::AvatarFour);
    ASSERT_EQ(player->socialMediaSaveData.size(), 1u);
    EXPECT_EQ(player->socialMediaSaveData[0].mediaName, MediaName::discord);
    EXPECT_EQ(player->brandColor.g, 0.25f);
    EXPECT_EQ(PlayerStatsData::Instance()->totalDistanceDriven, 812);
    EXPECT_EQ(PlayerStatsData::Instance()->statValues, (std::vector<std::int64_t>{5'000'000'000}));
    EXPECT_EQ(DriveDistanceSaveData::Instance()->driveableDistanceInMeter, 300'000);
    EXPECT_TRUE(StatePermitData::IsStatePermitBought(world::StateID::Kerala));
    EXPECT_FALSE(StatePermitData::IsStatePermitBought(world::StateID::Goa));
    EXPECT_TRUE(log.GetLines().empty()) << log.GetLines().front().text;
}

TEST_F(PlayerTest, TakesOverWhatAnotherDeviceHasReached) {
    const auto own = PlayerData::Instance();
    own->gameLevel = 3;
    own->gameExp = 200;
    own->cash = 1000;
    own->gems = 10;
    own->keys = 1;
    own->patternId = 4;
    own->socialMediaSaveData = {{MediaName::youtube, false}};
    PlayerData::Save();
    PlayerData cloud;
    cloud.gameLevel = 2;
    cloud.gameExp = 900;
    cloud.cash = 500;
    cloud.gems = 40;
    cloud.keys = 9;
    cloud.companyName = "Kaveri";
    cloud.playerName = "Asha";
    cloud.isPlayerInfoCreated = true;
    cloud.CompanyCreatedDate = engine::DateTime::FromDate(2026, 3, 1);
    cloud.IsTutorialRunning = false;
    cloud.brandColor = {0.5f, 0.5f, 0.5f, 1.0f};
    cloud.socialMediaSaveData = {{MediaName::youtube, true}, {MediaName::discord, true}};
    PlayerData::ValidateOnlineData(nullptr);
    PlayerData::ValidateOnlineData(&cloud);
    const auto merged = PlayerData::Instance();
    EXPECT_EQ(merged->gameLevel, 3);
    EXPECT_EQ(merged->gameExp, 200) << "what counts towards level 3 counts nothing towards level 4";
    EXPECT_EQ(merged->cash, 1000);
    EXPECT_EQ(merged->gems, 40);
    EXPECT_EQ(merged->keys, 1);
    EXPECT_EQ(merged->patternId, 4);
    EXPECT_EQ(merged->companyName, "Kaveri");
    EXPECT_EQ(merged->playerName, "Asha");
    EXPECT_EQ(merged->CompanyCreatedDate, engine::DateTime::FromDate(2026, 3, 1));
    EXPECT_FALSE(merged->IsTutorialRunning); // the first steps are made once, not on each machine
    EXPECT_EQ(merged->brandColor.r, 0.5f);
    ASSERT_EQ(merged->socialMediaSaveData.size(), 2u) << "neither is paid again";
    EXPECT_TRUE(merged->socialMediaSaveData[0].hasJoined);

    merged->brandings = 1;
    merged->brandColor.r = 0.25f;
    PlayerData::Save();
    PlayerData::ValidateOnlineData(&cloud);
    EXPECT_EQ(PlayerData::Instance()->brandColor.r, 0.25f) << "he has paid for it since";
    cloud.brandings = 2;
    cloud.companyName = "Cauvery";
    PlayerData::ValidateOnlineData(&cloud);
    EXPECT_EQ(PlayerData::Instance()->companyName, "Cauvery") << "there, too, and later";
}

TEST_F(PlayerTest, ACompanyThatWasRenamedOnBothDevicesHasOneOfTheTwoBrandsOnBoth) {
    const auto getBrand = [](const PlayerData& player) {
        return std::tuple(player.companyName, player.companyShortName, player.companyWebsiteName, player.patternId,
                          player.brandColor.r);
    };
    PlayerData desk;
    desk.companyName = desk.companyShortName = desk.companyWebsiteName = "Kaveri";
    desk.brandings = 1;
    desk.patternId = 3;
    PlayerData lap = desk;
    lap.companyName = "Kaveri Express";
    lap.patternId = 0;
    lap.brandColor.r = 0.25f;
    for (const auto& [own, other] : {std::pair(desk, lap), std::pair(lap, desk)}) {
        *PlayerData::Instance() = own;
        PlayerData::Save();
        PlayerData::ValidateOnlineData(&other);
        EXPECT_EQ(getBrand(*PlayerData::Instance()), getBrand(lap));
    }
}

TEST_F(PlayerTest, TheOffersOfBothDevicesStandInOneLog) {
    PlayerStatsData::LogOffer("store", "keys", OfferOutcome::Shown);
    PlayerStatsData cloud = *PlayerStatsData::Instance();
    PlayerStatsData::LogOffer("store", "keys", OfferOutcome::Taken);
    cloud.offerTicks.push_back(1);
    cloud.offerTypes.push_back("store");
    cloud.offerIds.push_back("gems");
    cloud.offerOutcomes = {0, 0, 7}; // damaged: there is no third row
    for (int i = 0; i < 2; ++i) {
        PlayerStatsData::ValidateOnlineData(&cloud);
        EXPECT_EQ(PlayerStatsData::Instance()->offerIds, (std::vector<std::string>{"gems", "keys", "keys"}));
    }
    for (int i = 0; i < 300; ++i) {
        PlayerStatsData::LogOffer("store", std::to_string(i), OfferOutcome::Shown);
    }
    Restart();
    EXPECT_EQ(PlayerStatsData::Instance()->offerIds.size(), 200u);
    EXPECT_EQ(PlayerStatsData::Instance()->offerIds.back(), "299");
}

TEST_F(PlayerTest, PermitsAreNeverLost) {
    using world::StateID;
    StatePermitData::GrantPermit(StateID::Kerala);
    StatePermitData cloud;
    cloud.statePermitVerifierDatas = {{StateID::Kerala, false}, {StateID::Goa, true}, {StateID::Delhi, false}};
    StatePermitData::ValidateOnlineData(&cloud);
    Restart();
    EXPECT_EQ(StatePermitData::GetPermitedStates(), (std::vector{StateID::Kerala, StateID::Goa}));
    EXPECT_NE(StatePermitData::TryGetPermitSaveData(StateID::Delhi), nullptr);
}

// --- Installation and sessions ---

class SessionDates : public CareerTest {
protected:
    ~SessionDates() override { WallClock::UseSystemClock(); }
    static void StartOn(int year, int month, int day, std::string_view version = "1.0") {
        WallClock::Set(DateTime::FromDate(year, month, day, 12, 0, 0, ClockKind::Utc));
        PlayerData::CountThisStart();
        PlayerData::RecordVersionSession(version);
    }
};

TEST_F(SessionDates, AreCountedFromTheInstallation) {
    StartOn(2026, 3, 1);
    EXPECT_EQ(PlayerData::GetSessionNumber(), 2);
    EXPECT_EQ(PlayerData::GetDaysSinceLastSession(), 0);
    PlayerData::RecordSessionDate();
    StartOn(2026, 3, 3);
    EXPECT_EQ(PlayerData::GetSessionNumber(), 3);
    EXPECT_EQ(PlayerData::GetDaysSinceInstall(), 2);
    PlayerData::RecordSessionDate();
    EXPECT_EQ(PlayerData::GetDaysSinceLastSession(), 2) << "this session's date doesn't change it";
    StartOn(2026, 3, 2); // the clock was put back
    EXPECT_EQ(PlayerData::GetDaysSinceLastSession(), -1);
}

TEST_F(SessionDates, ThatCannotBeTrueAreKnown) {
    struct Case {
        const char* stored;
        int days;
        int daysForAnalytics;
    };

    const auto onDay = [](int year) { return std::to_string(DateTime::FromDate(year, 3, 1).ticks); };
    WallClock::Set(DateTime::FromDate(2026, 3, 1, 0, 0, 0, ClockKind::Utc));
    const std::string in2023 = onDay(2023);
    const std::string in2025 = onDay(2025);
    const std::string in2030 = onDay(2030);
    for (const Case& each : {Case{"yesterday", 0, -1}, Case{in2023.c_str(), 1096, -1}, Case{in2025.c_str(), 365, 365},
                             Case{in2030.c_str(), -1461, -1}, Case{"-5", 0, -1}, Case{"9223372036854775807", 0, -1}}) {
        StoredSettings::SetText("zel_install_date_ticks", each.stored);
        EXPECT_EQ(PlayerData::GetDaysSinceInstall(), each.days) << each.stored;
        EXPECT_EQ(PlayerData::GetDaysSinceInstallForAnalytics(), each.daysForAnalytics) << each.stored;
    }
}

TEST_F(SessionDates, StartAnewWithEachVersion) {
    PlayerData::RecordVersionSession("1.0");
    PlayerData::RecordVersionSession("1.0");
    EXPECT_EQ(PlayerData::GetSessionsInVersion(), 2);
    EXPECT_EQ(PlayerData::GetPreviousVersion(), "");
    PlayerData::RecordVersionSession("1.1");
    EXPECT_EQ(PlayerData::GetSessionsInVersion(), 1);
    EXPECT_EQ(PlayerData::GetPreviousVersion(), "1.0");
}

TEST_F(PlayerTest, NamesAreSuggestedAndCursesFound) {
    for (const char* table : {"Career/NamesOfMen", "Career/NamesOfWomen", "Career/CompanyNames"}) {
        const auto names = engine::Resources::Load<DefaultNamesData>(table);
        EXPECT_GT(std::ranges::count(names->_defaultNames, names->GetRandom()), 0);
    }
    WordFilterSO filter;
    EXPECT_FALSE(filter.IsCurseWord("Banyan"));
    filter.curseWord = {"Drat", "holy smoke", "shit"};
    for (const char* name : {"DRAT", "Oh drat!", "holy  Smoke Travels", "shit-happens"}) {
        EXPECT_TRUE(filter.IsCurseWord(name)) << name;
    }
    for (const char* name : {"Banyan", "", "Harshit Travels", "Shital", "हर्षित"}) {
        EXPECT_FALSE(filter.IsCurseWord(name)) << name;
    }
}

} // namespace career
