#include "game/career/player/PlayerData.h"

#include "game/career/levels/LevelSystemSO.h"
#include "game/foundation/time/SteadyClock.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <tuple>

using engine::WallClock;
using foundation::SteadyClock;

namespace career {

static constexpr double sessionHours = 2.0;

static void CheckColor(foundation::RecordCheck& check, std::string_view field, ColorData& color) {
    for (float* part : {&color.r, &color.g, &color.b, &color.a}) {
        check.Range(field, *part, 0.0f, 1.0f);
    }
}

void PlayerData::Check(foundation::RecordCheck& check) {
    // All levels at once: each pays, and the last one again and again.
    const std::int32_t mostExperience = LevelSystemSO::Get().GetCumulativeXPFor(LevelSystemSO::Get().GetMaxLevel());
    check.Range("cash", cash, 0);
    check.Range("gems", gems, 0);
    check.Range("keys", keys, 0);
    check.Range("skillPoints", skillPoints, 0, mostExperience);
    check.Range("unclaimedPay.cash", unclaimedPay.cash, 0);
    check.Range("unclaimedPay.experience", unclaimedPay.experience, 0, mostExperience);
    check.Range("gameLevel", gameLevel, 1, LevelSystemSO::Get().GetMaxLevel());
    check.Range("gameExp", gameExp, 0, mostExperience);
    check.Range("sleepinessAmount", sleepinessAmount, 0.0f, 1.0f);
    check.Range("noOfTripFinishCount", noOfTripFinishCount, 0);
    check.Range("remainingSpinCount", remainingSpinCount, 0);
    check.Range("brandings", brandings, 0, 1'000'000'000);
    check.Member("onBoardingStep", onBoardingStep, OnBoardingStep::ShowroomIntro);
    check.Member("playerAvatarID", avatarSaveItem.playerAvatarID, AvatarID::AvatarOne);
    check.Member("companyAvatarID", avatarSaveItem.companyAvatarID, AvatarID::AvatarOne);
    SteadyClock::Check(check, "spinnerExhaustedDateTime", spinnerExhaustedDateTime);
    for (FreeItemSaveData& item : freeItems) {
        SteadyClock::Check(check, "takenAt", item.takenAt);
    }
    CheckColor(check, "brandColor", brandColor);
    CheckColor(check, "skinColor", skinColor);
    CheckColor(check, "textColor", textColor);
    check.NotEmpty("playerName", playerName, "Player");
    if (isCompanyInfoCreated) {
        check.NotEmpty("companyName", companyName, playerName + " Travels");
        check.NotEmpty("companyShortName", companyShortName, companyName);
    }
}

// --- Balances ---

static bool Change(std::int32_t& balance, std::int32_t amount) {
    const std::int64_t changed = std::int64_t(balance) + amount;
    if (changed < 0) {
        return false;
    }
    balance = static_cast<std::int32_t>(std::min<std::int64_t>(changed, std::numeric_limits<std::int32_t>::max()));
    return true;
}

static void ChangeAndSave(std::int32_t PlayerData::* balance, std::int32_t amount) {
    if (Change((*PlayerData::Instance()).*balance, amount)) {
        PlayerData::Save();
    }
}

void PlayerData::UpdateCash(std::int32_t amount) { ChangeAndSave(&PlayerData::cash, amount); }

void PlayerData::UpdateGem(std::int32_t amount) { ChangeAndSave(&PlayerData::gems, amount); }

void PlayerData::UpdateKeys(std::int32_t amount) { ChangeAndSave(&PlayerData::keys, amount); }

void PlayerData::UpdateSkillPoints(std::int32_t amount) {
    if (amount > 0) {
        ChangeAndSave(&PlayerData::gameExp, amount);
    }
}

void PlayerData::UpdateCurrency(const ItemBuyValueData& data, bool add) {
    const auto size = static_cast<std::int32_t>(
        std::min<std::int64_t>(std::abs(std::int64_t(data.buyingValue)), std::numeric_limits<std::int32_t>::max()));
    const std::int32_t amount = add ? size : -size;
    InOneWrite([&] {
        switch (data.itemBuyValue) {
        case ItemBuyValue::Gems:
            return UpdateGem(amount);
        case ItemBuyValue::Cash:
            return UpdateCash(amount);
        case ItemBuyValue::Key:
            return UpdateKeys(amount);
        case ItemBuyValue::SkillPoint:
            return UpdateSkillPoints(amount);
        default:
            return;
        }
    });
}

// --- Tutorial ---

template <class T>
static void SetAndSave(T PlayerData::* field, T value) {
    (*PlayerData::Instance()).*field = value;
    PlayerData::Save();
}

void PlayerData::UpdateOnBoardingStep(OnBoardingStep step) { SetAndSave(&PlayerData::onBoardingStep, step); }

void PlayerData::UpdateTutorialStatus(bool isRunning) { SetAndSave(&PlayerData::IsTutorialRunning, isRunning); }

void PlayerData::UpdateFirstTutorialStatus(bool isFinished) {
    SetAndSave(&PlayerData::isFirstTutorialFinished, isFinished);
}

void PlayerData::SetTutorialAsCompleted() {
    const auto player = Instance();
    player->onBoardingStep = OnBoardingStep::ShowroomIntro; // the steps from here on are hints in the menus
    player->IsTutorialRunning = false;
    player->isFirstTutorialFinished = true;
    Save();
}

void PlayerData::ResetTutorial() {
    const auto player = Instance();
    player->onBoardingStep = OnBoardingStep::TermsAndCondition;
    player->IsTutorialRunning = true;
    Save();
}

// --- The rest ---

void PlayerData::UpdateWeightCheckLicence(bool isBought) {
    SetAndSave(&PlayerData::isWeightCheckCertificateBought, isBought);
}

void PlayerData::UpdatePlayerAvatarID(AvatarID id) {
    Instance()->avatarSaveItem.playerAvatarID = id;
    Save();
}

void PlayerData::UpdateCompanyAvatarID(AvatarID id) {
    Instance()->avatarSaveItem.companyAvatarID = id;
    Save();
}

void PlayerData::CompanyCreatedData() { Instance()->CompanyCreatedDate = WallClock::GetNow(); }

void PlayerData::UpdateSleepinessAmount(float amount) {
    SetAndSave(&PlayerData::sleepinessAmount, std::clamp(amount, 0.0f, 1.0f));
}

void PlayerData::UpdateGameVersion(std::int32_t version) { SetAndSave(&PlayerData::gameVersionNumber, version); }

void PlayerData::RecordBuildNumber(std::string_view version) {
    if (Instance()->buildNumber != version) {
        SetAndSave(&PlayerData::buildNumber, std::string(version));
    }
}

void PlayerData::SetCurrentSessionEndTime() {
    Instance()->seasionInfo = {.tripCount = 0, .seasonEndTime = WallClock::GetNow().AddHours(sessionHours)};
    Save();
}

// Also one that would last longer than any: the clock was set back.
bool PlayerData::IsCurrentSessionExpired() {
    const engine::DateTime end = Instance()->seasionInfo.seasonEndTime;
    const engine::DateTime now = WallClock::GetNow();
    return end <= now || end > now.AddHours(sessionHours);
}

void PlayerData::UpdateTripCount() {
    ++Instance()->seasionInfo.tripCount;
    Save();
}

std::string PlayerData::GetMonetizationSegment() {
    const int watched = Instance()->lifeTimeAdWatched;
    return watched > 99 ? "HighEngager" : watched >= 10 ? "AdWatcher" : "FreeUser";
}

std::string PlayerData::ToString() const {
    return "Cash : " + std::to_string(cash) + "\nGems : " + std::to_string(gems) +
           "\nSkill points : " + std::to_string(skillPoints) + "\nkeys : " + std::to_string(keys) +
           "\nTripScore : " + std::to_string(tripScore) + "\nGameLevel : " + std::to_string(gameLevel) +
           "\nGameExp : " + std::to_string(gameExp) + "\nPlayerName : " + playerName +
           "\nCompanyName : " + companyName + "\n";
}

// --- The copy of another device ---

static void TakeIfEmpty(std::string& own, const std::string& other) {
    if (own.empty()) {
        own = other;
    }
}

template <class T>
static void TakeLarger(T& own, const T& other) {
    own = std::max(own, other);
}

// What was given there isn't given here again.
static void TakeOverGifts(PlayerData& own, const PlayerData& cloud) {
    for (const SocialMediaSaveData& media : cloud.socialMediaSaveData) {
        const auto known = std::ranges::find(own.socialMediaSaveData, media.mediaName, &SocialMediaSaveData::mediaName);
        if (known == own.socialMediaSaveData.end()) {
            own.socialMediaSaveData.push_back(media);
        } else {
            known->hasJoined |= media.hasJoined;
        }
    }
    own.isPaidForFollowingAll |= cloud.isPaidForFollowingAll;
    for (const FreeItemSaveData& item : cloud.freeItems) {
        const auto known = std::ranges::find(own.freeItems, item.purchaseId, &FreeItemSaveData::purchaseId);
        if (known == own.freeItems.end()) {
            own.freeItems.push_back(item);
        } else {
            TakeLarger(known->takenAt, item.takenAt);
        }
    }
    if (own.spinnerExhaustedDateTime.GetDate() == cloud.spinnerExhaustedDateTime.GetDate()) {
        own.remainingSpinCount = std::min(own.remainingSpinCount, cloud.remainingSpinCount);
    } else if (own.spinnerExhaustedDateTime < cloud.spinnerExhaustedDateTime) {
        own.spinnerExhaustedDateTime = cloud.spinnerExhaustedDateTime;
        own.remainingSpinCount = cloud.remainingSpinCount;
    }
}

void PlayerData::TakeBrand(const PlayerData& other) {
    brandColor = other.brandColor;
    textColor = other.textColor;
    skinColor = other.skinColor;
    patternId = other.patternId;
    companyName = other.companyName;
    companyShortName = other.companyShortName;
    companyWebsiteName = other.companyWebsiteName;
}

// All of it when he has paid for it. Where he did so on both devices, both get the same one.
static void TakeNewestBrand(PlayerData& own, const PlayerData& cloud) {
    const auto getRank = [](const PlayerData& player) {
        return std::tie(player.brandings, player.companyName, player.companyShortName, player.companyWebsiteName);
    };
    if (cloud.brandings == 0 && own.brandings == 0) {
        own.brandColor = cloud.brandColor;
        own.textColor = cloud.textColor;
        own.skinColor = cloud.skinColor;
        own.patternId = cloud.patternId != 0 ? cloud.patternId : own.patternId;
    } else if (getRank(cloud) >= getRank(own)) {
        own.TakeBrand(cloud);
        own.brandings = cloud.brandings;
    }
}

void PlayerData::ValidateOnlineData(const PlayerData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    const PlayerData& cloud = *cloudCopy;
    Load();
    PlayerData& own = *Instance();
    if (!own.isPlayerInfoCreated && cloud.isPlayerInfoCreated) { // until then he has the name that everybody has
        own.playerName = cloud.playerName;
        own.avatarSaveItem = cloud.avatarSaveItem;
    }
    if (own.companyName.empty() || own.CompanyCreatedDate == engine::DateTime()) {
        own.CompanyCreatedDate = cloud.CompanyCreatedDate;
    }
    TakeLarger(own.onBoardingStep, cloud.onBoardingStep);
    own.IsTutorialRunning &= cloud.IsTutorialRunning;
    own.isFirstTutorialFinished |= cloud.isFirstTutorialFinished;
    own.isAgreedToTermsAndCondition |= cloud.isAgreedToTermsAndCondition;
    if (std::tie(own.gameLevel, own.gameExp) < std::tie(cloud.gameLevel, cloud.gameExp)) {
        own.gameLevel = cloud.gameLevel;
        own.gameExp = cloud.gameExp; // since that level
    }
    TakeLarger(own.cash, cloud.cash);
    TakeLarger(own.gems, cloud.gems);
    TakeIfEmpty(own.companyName, cloud.companyName);
    TakeIfEmpty(own.companyShortName, cloud.companyShortName);
    TakeIfEmpty(own.companyWebsiteName, cloud.companyWebsiteName);
    TakeIfEmpty(own.playerName, cloud.playerName);
    TakeNewestBrand(own, cloud);
    own.isCompanyInfoCreated = own.companyName.empty() || own.isCompanyInfoCreated || cloud.isCompanyInfoCreated;
    own.isPlayerInfoCreated = own.playerName.empty() || own.isPlayerInfoCreated || cloud.isPlayerInfoCreated;
    TakeLarger(own.noOfTripFinishCount, cloud.noOfTripFinishCount);
    TakeLarger(own.noOfJobFinished, cloud.noOfJobFinished);
    TakeLarger(own.noOfCustomTripFinished, cloud.noOfCustomTripFinished);
    TakeLarger(own.noOfQuickJobsFinished, cloud.noOfQuickJobsFinished);
    own.isFirstTime = false;
    TakeOverGifts(own, cloud);
    Save();
}

} // namespace career
