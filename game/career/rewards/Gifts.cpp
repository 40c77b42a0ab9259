#include "game/career/rewards/Gifts.h"

#include "engine/core/Log.h"

#include <map>

namespace career {

static std::map<GiftKind, Gifts::Giver>& GetGivers() {
    static std::map<GiftKind, Gifts::Giver> givers;
    return givers;
}

void Gifts::Register(GiftKind kind, Giver giver) { GetGivers()[kind] = std::move(giver); }

std::optional<ui::RewardData> Gifts::Give(const Gift& gift) {
    const auto giver = GetGivers().find(gift.kind);
    if (giver == GetGivers().end()) {
        engine::Log::Error("Nobody gives a " + std::string(engine::ToText(gift.kind)));
        return std::nullopt;
    }
    return giver->second(gift.name);
}

} // namespace career
