#pragma once
// PublicLinks: pages outside the game: the company's own ones, which pay whoever follows them, and those of other
// games. The data asset "Career/Links" lists them; as long as it has none, nothing is offered and nothing is paid.

#include "engine/assets/DataAsset.h"
#include "game/career/player/PlayerData.h"
#include "game/ui/rewards/RewardData.h"

#include <string>
#include <vector>

namespace career {

struct SocialData {
    std::string url;
    MediaName mediaName = MediaName::instagram;
    bool isEnabled = true; // counts for the last reward
    RECORD(SocialData, url, mediaName, isEnabled)
};

struct GamePromotion {
    std::string GameName;
    std::string UrlLink;
    RECORD(GamePromotion, GameName, UrlLink)
};

class PublicLinks : public engine::DataAsset {
    DATA_ASSET(PublicLinks, DataAsset)

public:
    std::vector<SocialData> _socialMedias;
    std::vector<GamePromotion> GamePromotions;
    std::string reviewURL;
    std::string termsURL;
    std::string policyURL;
    FIELDS(_socialMedias, GamePromotions, reviewURL, termsURL, policyURL)

    static PublicLinks& Get();

    // --- Following: both pay once, and give the cards of it ---

    static constexpr int cashReward = 2500;

    static std::string GetDisplayName(MediaName media); // "Youtube"
    static bool IsAllreadyinSavelist(MediaName media);
    std::vector<ui::RewardData> UpdateReward(MediaName media);
    // When all that count are followed.
    bool CanClaimFinalReward() const;
    std::vector<ui::RewardData> GrantFinalReward();

    struct Progress {
        int enabled = 0;
        int completed = 0;
    };
    Progress GetProgress() const;
};

} // namespace career
