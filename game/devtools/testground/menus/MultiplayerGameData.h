#pragma once
// MultiplayerGameData: how a ride against others has ended for each of them. MultiplayerLevelGenratorSO: the rides on
// which they can be sent together. Nobody can play against others yet; the test page "players" shows both.

#include "engine/assets/DataAsset.h"
#include "game/career/player/AvatarID.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/world/routes/TerrainGenData.h"

#include <string>
#include <string_view>
#include <vector>

namespace devtools {

GAME_ENUM(MultiplayerFinishState, int, Disconnected, Finished, DNF)

struct MultiplayerGameDataItem {
    career::AvatarID playerAvatarID = career::AvatarID::AvatarOne;
    std::int32_t playerId = 0;
    std::string playerName;
    MultiplayerFinishState multiplayerFinishState = MultiplayerFinishState::Disconnected;
    std::int32_t finishPlace = 0;
    std::string rideTime; // as it is read
    RECORD(MultiplayerGameDataItem, playerAvatarID, playerId, playerName, multiplayerFinishState, finishPlace, rideTime)
};

// The data asset "Ride/Players".
class MultiplayerGameData : public engine::DataAsset {
    DATA_ASSET(MultiplayerGameData, DataAsset)

public:
    std::vector<MultiplayerGameDataItem> multiplayerGameDataItems;
    FIELDS(multiplayerGameDataItems)

    bool IsDataAvailable() const { return !multiplayerGameDataItems.empty(); }
    // The first one with this number, or whose name holds these letters; null when there is none.
    const MultiplayerGameDataItem* TryGetGameDataItem(int id) const;
    const MultiplayerGameDataItem* TryGetGameDataItem(std::string_view name) const;
};

struct MultiplayerRideData {
    jobs::JobLevelData jobLevelData;
    std::vector<world::TerrainGenData> terrainGenData; // of a route made by hand
    RECORD(MultiplayerRideData, jobLevelData, terrainGenData)
};

// The data asset "Ride/SharedRides".
class MultiplayerLevelGenratorSO : public engine::DataAsset {
    DATA_ASSET(MultiplayerLevelGenratorSO, DataAsset)

public:
    std::vector<MultiplayerRideData> _multiplayerRideDatas; // at least one
    FIELDS(_multiplayerRideDatas)

    const MultiplayerRideData& GetRandomMultiplayerRideData() const;
};

} // namespace devtools
