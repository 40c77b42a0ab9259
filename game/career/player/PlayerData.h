#pragma once
// PlayerData: the player's record: his money, level and experience, the names and colours of his company, how far he
// has come in the tutorial, and what he has done so far.
//
// It is the only owner of these balances. Nobody keeps a copy: a screen that shows one reads it here. Money is earned
// and spent through ICurrencyResolver or CurrencyHelper, which report it; experience through LevelSystemSO, which
// raises levels. What belongs together, like the pay and the experience of one ride, goes through CreditReward.
//
// Operations work on the one record, and save it.

#include "engine/core/DateTime.h"
#include "engine/maths/Color.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/career/player/AvatarID.h"
#include "game/foundation/AppVersion.h"
#include "game/foundation/saving/SaveRecord.h"

#include <algorithm>

namespace career {

GAME_ENUM(OnBoardingStep, int, TermsAndCondition, OnlineSaveDataCheck, PlayerInfo, CitySelection, FirstLevelTutorial,
          AfterFirstLevel, CompanySelection, BrandSelection, HeadquatersIntro, HeadquatersIntro2, GarageIntro,
          ShowroomIntro, QuickJonIntro, GetYourFirstTruck, MilestonesIntro, Completed)

GAME_ENUM(MediaName, int, instagram, facebook, youtube, discord, whatsapp)

// A window of two hours, and the rides finished in it.
struct SeasionInfo {
    std::int32_t tripCount = 0;
    engine::DateTime seasonEndTime; // local
    RECORD(SeasionInfo, tripCount, seasonEndTime)
};

struct ColorData {
    float r = 1.0f;
    float b = 1.0f;
    float g = 1.0f;
    float a = 1.0f;

    static ColorData FromColor(const engine::Color& color) { return {color.r, color.b, color.g, color.a}; }
    engine::Color ToColor() const { return {r, g, b, a}; }

    RECORD(ColorData, r, b, g, a)
};

struct SocialMediaSaveData {
    MediaName mediaName = MediaName::instagram;
    bool hasJoined = false;
    RECORD(SocialMediaSaveData, mediaName, hasJoined)
};

// What his last ride has earned, until he takes it on the end screen. A player who leaves the game there gets it in the
// menu.
struct UnclaimedPay {
    std::int32_t cash = 0;
    std::int32_t experience = 0;
    std::string report; // of that ride, which goes out with the pay
    RECORD(UnclaimedPay, cash, experience, report)
};

// An item of the store that he got for an advertisement.
struct FreeItemSaveData {
    std::string purchaseId;
    engine::DateTime takenAt; // UTC, the last time
    RECORD(FreeItemSaveData, purchaseId, takenAt)
};

struct PlayerData : foundation::SaveRecord<PlayerData> {
    static constexpr RecordFile file{Slot::PlayerData, 2022, "fresh player data"};

    // --- Money and level ---

    std::int32_t cash = 0;
    std::int32_t gems = 0;
    std::int32_t tripScore = 0;
    std::int32_t gameLevel = 1; // the master level
    std::int32_t gameExp = 0;   // gathered since that level was reached
    std::int32_t skillPointsSpent = 0;
    std::int32_t skillPoints = 0; // experience that the menu has yet to credit
    std::int32_t keys = 0;
    UnclaimedPay unclaimedPay;

    // --- Names, and the way into the game ---

    std::string playerName = "Player";
    std::string companyName;
    std::string companyShortName;
    std::string companyWebsiteName;
    OnBoardingStep onBoardingStep = OnBoardingStep::TermsAndCondition;
    bool isFirstTutorialFinished = false;
    bool isAgreedToTermsAndCondition = false;
    bool isPlayerInfoCreated = false;
    bool isCompanyInfoCreated = false;
    bool isFirstTime = true;                     // until the first ride has ended
    bool isWeightCheckCertificateBought = false; // for the present ride
    bool IsTutorialRunning = true;               // until he has a company with a look of its own

    // --- What he has done ---

    float sleepinessAmount = 1.0f;        // 0..1, 1 is well rested
    std::int32_t noOfTripFinishCount = 0; // rides of all kinds
    std::int32_t noOfJobFinished = 0;     // the newcomer's, quick ones and contracts
    std::int32_t noOfQuickJobsFinished = 0;
    std::int32_t noOfCustomTripFinished = 0;
    bool isReviewAsked = false;
    bool canPlayAdAtTerrrainLoading = false;
    engine::DateTime watchAdsReward; // when the store's free reward was last taken, local
    AvatarSaveItem avatarSaveItem;
    engine::DateTime CompanyCreatedDate;       // local
    std::int32_t remainingSpinCount = 6;       // of the prize wheel, today
    engine::DateTime spinnerExhaustedDateTime; // when they were last reset, UTC
    std::int32_t gameVersionNumber = 0;        // of the data in this record
    std::string buildNumber;                   // the game's version at the last start
    SeasionInfo seasionInfo;
    bool shouldRewardAdNeedToPlayCustomMode = false;
    std::int32_t lifeTimeAdWatched = 0;
    std::vector<SocialMediaSaveData> socialMediaSaveData;
    bool isPaidForFollowingAll = false;
    std::vector<FreeItemSaveData> freeItems;

    // --- The look of his buses ---

    std::int32_t patternId = 0;
    ColorData brandColor;
    ColorData skinColor;
    ColorData textColor;
    std::int32_t brandings = 0; // how often he paid to change them: of two copies, the newest has more

    RECORD(PlayerData, cash, gems, tripScore, gameLevel, gameExp, skillPointsSpent, skillPoints, keys, playerName,
           companyName, companyShortName, companyWebsiteName, onBoardingStep, isFirstTutorialFinished,
           isAgreedToTermsAndCondition, isPlayerInfoCreated, isCompanyInfoCreated, isFirstTime,
           isWeightCheckCertificateBought, IsTutorialRunning, sleepinessAmount, noOfTripFinishCount, noOfJobFinished,
           noOfQuickJobsFinished, noOfCustomTripFinished, isReviewAsked, canPlayAdAtTerrrainLoading, watchAdsReward,
           avatarSaveItem, CompanyCreatedDate, remainingSpinCount, spinnerExhaustedDateTime, gameVersionNumber,
           buildNumber, seasionInfo, shouldRewardAdNeedToPlayCustomMode, lifeTimeAdWatched, socialMediaSaveData,
           patternId, brandColor, skinColor, textColor, unclaimedPay, isPaidForFollowingAll, freeItems, brandings)

    void Check(foundation::RecordCheck& check);

    void TakeBrand(const PlayerData& other); // its company's names, colours and pattern

    // The newcomer's ride counts as a job, and is neither quick nor a contract.
    std::int32_t GetFinishedContracts() const { return std::max(noOfJobFinished - noOfQuickJobsFinished - 1, 0); }

    // The older names of Load and Save, which new code calls.
    static void DeSerializedPlayerData() { Load(); }
    static void SerializedPlayerData() { Save(); }

    // --- Balances. A change that would leave less than nothing is refused ---

    static void UpdateCash(std::int32_t amount);
    static void UpdateGem(std::int32_t amount);
    static void UpdateKeys(std::int32_t amount);
    static void UpdateSkillPoints(std::int32_t amount); // experience, without raising the level
    // By the size of the amount, whatever its sign.
    static void UpdateCurrency(const ItemBuyValueData& data, bool add);

    // --- Tutorial ---

    static void UpdateOnBoardingStep(OnBoardingStep step);
    static void UpdateTutorialStatus(bool isRunning);
    static void UpdateFirstTutorialStatus(bool isFinished);
    static void SetTutorialAsCompleted();
    static void ResetTutorial();

    // --- The rest ---

    static void UpdateWeightCheckLicence(bool isBought);
    static void UpdatePlayerAvatarID(AvatarID id);
    static void UpdateCompanyAvatarID(AvatarID id);
    static void CompanyCreatedData(); // the naming screen saves it together with the name
    static void UpdateSleepinessAmount(float amount);
    static void UpdateGameVersion(std::int32_t version);
    static void RecordBuildNumber(std::string_view version = foundation::appVersion);
    static void SetCurrentSessionEndTime(); // begins a new window
    static bool IsCurrentSessionExpired();
    static void UpdateTripCount();
    static std::string GetMonetizationSegment();
    std::string ToString() const;

    // Takes over what another device of the same player has reached. Null changes nothing.
    static void ValidateOnlineData(const PlayerData* cloudCopy);

    // --- Installation and starts of the game: stored settings of this device, not part of the record ---

    static void RecordInstallDateIfFirstLaunch();
    static int GetDaysSinceInstall();
    static int GetSecondsSinceInstall();          // 0 when the date isn't known
    static int GetDaysSinceInstallForAnalytics(); // -1 when the date can't be true
    static int GetDaysSinceLastSession();         // the one before this one; -1 when the date can't be true
    static void RecordSessionDate();
    static void RecordVersionSession(std::string_view version = foundation::appVersion);
    static int GetSessionsInVersion();
    static std::string GetPreviousVersion();
    static int IncrementAndGetSessionNumber();
    static int GetSessionNumber(); // 2 in the first session
    // At start-up: what the three that count are for.
    static void CountThisStart();
};

} // namespace career
