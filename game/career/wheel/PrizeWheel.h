#pragma once
// PrizeWheel: the wheel of each day: six spins, of which the first is free, and the others take an advertisement. How
// many are left stands in the player's record.

#include "engine/assets/DataAsset.h"
#include "engine/core/DateTime.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/rewards/RewardData.h"

#include <vector>

namespace career {

struct WheelPiece {
    ItemBuyValueData itemBuyValueData;
    float Chance = 100.0f; // relative to the others
    RECORD(WheelPiece, itemBuyValueData, Chance)
};

// The data asset "Career/PrizeWheel".
class PrizeWheel : public engine::DataAsset {
    DATA_ASSET(PrizeWheel, DataAsset)

public:
    static constexpr int spinsADay = 6;

    std::vector<WheelPiece> wheelPieces; // in the order of drawing, clockwise
    std::int32_t spinDuration = 5;       // seconds
    FIELDS(wheelPieces, spinDuration)

    static const PrizeWheel& Get();

    int FindWinner(double share) const; // 0 to 1 of all chances
    int GetBest() const;                // the largest amount of cash

    struct Prize {
        int piece = 0;
        std::vector<ui::RewardData> cards;
    };
    // What it brings is in the player's account before the wheel turns: nothing is lost when the game ends meanwhile,
    // and nobody can spin again for a better prize. Ask before whether a spin is left.
    Prize Spin() const;

    static engine::TimeSpan GetWait(); // for the day after the last spins
    // A new day brings six, whatever was left. False before it.
    static bool RefreshDailySpins(engine::Ref<ui::NotificationDataSO> badge);
};

} // namespace career
