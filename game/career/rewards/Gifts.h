#pragma once
// Gifts: what the player is given besides money: buses, parts of them, offices. career/ knows none of them: whoever
// keeps things of a kind says how one is given. CreditReward gives them, together with money and experience.

#include "game/ui/rewards/RewardData.h"

#include <functional>
#include <optional>
#include <string>

namespace career {

GAME_ENUM(GiftKind, int, Bus, HomeState, BusPart)

struct Gift {
    GiftKind kind = GiftKind::Bus;
    std::string name = {}; // as "Private_Deluxe_3x2", or "Exterior Body Front_Guard Type1" of a part
    RECORD(Gift, kind, name)
};

class Gifts {
public:
    // Changes its record in one write, which then becomes a part of the whole reward's, and describes the card. Nothing
    // when the player can't have it, or has it already.
    using Giver = std::function<std::optional<ui::RewardData>(const std::string& name)>;

    static void Register(GiftKind kind, Giver giver);
    static std::optional<ui::RewardData> Give(const Gift& gift);
};

} // namespace career
