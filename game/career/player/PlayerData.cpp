#include "game/career/player/PlayerData.h"

#include "engine/core/Log.h"

namespace career {

std::shared_ptr<PlayerData> PlayerData::Instance() {
    static const auto instance = std::make_shared<PlayerData>();
    return instance;
}

void PlayerData::AnnounceStandIn() {
    engine::Log::Info("PlayerData is a stand-in: cash, gems, keys and level begin anew at each start.");
}

} // namespace career
