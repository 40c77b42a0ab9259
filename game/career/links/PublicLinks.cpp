/*
 * Pays the player once for each page he follows and once more when he follows all that count. Both
 * rewards go through Pay, which hands CreditReward the cash together with a function that marks
 * the reward as paid in the player's record. Those marks are what IsAllreadyinSavelist and
 * CanClaimFinalReward check before the next payment.
 */
#include "game/career/links/PublicLinks.h"

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/rewards/CreditReward.h"

#include <algorithm>

using engine::StoredSettings;

namespace career {

DATA_ASSET_CODE(PublicLinks)

static constexpr const char* finalReward = "PromotionFinalReward"; // stored setting of older versions: 1 once paid

PublicLinks& PublicLinks::Get() {
    // Without the asset an empty one stands in, so callers needn't check; its lists are empty, and
    // CanClaimFinalReward is false.
    static auto& none = engine::CreateAsset<PublicLinks>("Links"); // nobody needs them to play
    const auto links = engine::Resources::Load<PublicLinks>("Career/Links");
    return links ? *links : none;
}

std::string PublicLinks::GetDisplayName(MediaName media) {
    std::string name(engine::ToText(media));
    // Through unsigned char, because toupper is undefined for negative values.
    name.front() = static_cast<char>(std::toupper(static_cast<unsigned char>(name.front())));
    return name;
}

bool PublicLinks::IsAllreadyinSavelist(MediaName media) {
    return std::ranges::count(PlayerData::Instance()->socialMediaSaveData, media, &SocialMediaSaveData::mediaName) > 0;
}

static std::vector<ui::RewardData> Pay(const std::string& id, const std::function<void(PlayerData&)>& remember) {
    return CreditReward({.amounts = {ItemBuyValueData::Cash(PublicLinks::cashReward)},
                         .arg = ResourceArg::ItemTypeAndID("SocialFollow", id),
                         .alongside = remember})
        .cards;
}

std::vector<ui::RewardData> PublicLinks::UpdateReward(MediaName media) {
    // The list is both the record of what he follows and the guard against paying twice.
    if (IsAllreadyinSavelist(media)) {
        return {};
    }
    std::vector<ui::RewardData> cards = Pay(std::string(engine::ToText(media)), [media](PlayerData& player) {
        player.socialMediaSaveData.push_back({.mediaName = media, .hasJoined = true});
        MilestoneManager::OnTaskCompleted.Raise(TaskType::FollowUs, 1);
    });
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"JoinUs", GetDisplayName(media)}));
    return cards;
}

PublicLinks::Progress PublicLinks::GetProgress() const {
    Progress progress;
    for (const SocialData& media : _socialMedias) {
        progress.enabled += media.isEnabled ? 1 : 0;
        // A page that is followed but not enabled counts on neither side: of three, one of them
        // disabled, two are needed.
        progress.completed += media.isEnabled && IsAllreadyinSavelist(media.mediaName) ? 1 : 0;
    }
    return progress;
}

bool PublicLinks::CanClaimFinalReward() const {
    const Progress progress = GetProgress();
    // Without the first condition an empty list would pay, as 0 of 0 are followed. The stored
    // setting keeps those who were paid under it from being paid again.
    return progress.enabled > 0 && progress.completed >= progress.enabled &&
           !PlayerData::Instance()->isPaidForFollowingAll && StoredSettings::GetInt(finalReward) == 0;
}

std::vector<ui::RewardData> PublicLinks::GrantFinalReward() {
    // Checked here as well, so that a second call gives no cards, whatever the caller asked
    // before.
    if (!CanClaimFinalReward()) {
        return {};
    }
    return Pay("all", [](PlayerData& player) { player.isPaidForFollowingAll = true; });
}

} // namespace career
