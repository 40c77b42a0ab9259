#include "game/foundation/Registration.h"
#include "game/analytics/SessionClock.h"
#include "game/career/CareerCommands.h"
#include "game/career/CareerScreens.h"
#include "game/career/player/AvatarInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/services/ads/AdController.h"
#include "game/ui/widgets/PlayerLevelLock.h"

namespace career {

static void AnswerSessionClock() {
    analytics::SessionClock::askProgress = [] {
        const auto player = PlayerData::Instance();
        return analytics::SessionProgress{player->noOfTripFinishCount, player->cash};
    };
}

static void AnswerLevelLocks() {
    ui::ReachedLevels::askPlayer = [] { return PlayerData::Instance()->gameLevel; };
}

static void CountWatchedAds() {
    [[maybe_unused]] static const engine::Token listener = services::AdController::OnRewardAdWatched.Add([] {
        ++PlayerData::Instance()->lifeTimeAdWatched;
        PlayerData::Save();
    });
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AnswerSessionClock), STEP(AnswerLevelLocks), STEP(CountWatchedAds), STEP(AddCareerCommands),
                       STEP(AvatarInfo::Register), STEP(RegisterCareerScene)},
    .beforeFirstScene = {STEP(PlayerData::CountThisStart), STEP(PreparePlayer)},
};

} // namespace career
