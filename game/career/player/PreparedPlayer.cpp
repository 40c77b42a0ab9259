#include "game/career/player/PreparedPlayer.h"

#include "game/career/player/PlayerData.h"

namespace career {

static constexpr int firstPay = 5000;

void PreparePlayer() {
    const auto player = PlayerData::Instance();
    if (player->isFirstTutorialFinished) {
        return;
    }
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
