#include "game/career/player/PreparedPlayer.h"

#include "engine/core/Log.h"
#include "game/career/player/PlayerData.h"

namespace career {

static constexpr int firstPay = 5000;

void PreparePlayer() {
    const auto player = PlayerData::Instance();
    if (player->isFirstTutorialFinished) {
        return;
    }
    engine::Log::Info("PreparedPlayer is a stand-in: a new player has the first steps behind him.");
    PlayerData::InOneWrite([&] {
        player->isAgreedToTermsAndCondition = true;
        player->isPlayerInfoCreated = true;
        player->isCompanyInfoCreated = true;
        player->companyName = "Marigold Travels";
        player->companyShortName = "Marigold";
        player->companyWebsiteName = "marigold-travels.example";
        PlayerData::CompanyCreatedData();
        player->cash += firstPay;
        player->noOfTripFinishCount = 1;
        player->noOfJobFinished = 1;
        PlayerData::SetTutorialAsCompleted();
    });
}

} // namespace career
