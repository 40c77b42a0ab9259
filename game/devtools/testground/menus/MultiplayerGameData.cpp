#include "game/devtools/testground/menus/MultiplayerGameData.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"

#include <algorithm>

using namespace engine;

namespace devtools {

DATA_ASSET_CODE(MultiplayerGameData)
DATA_ASSET_CODE(MultiplayerLevelGenratorSO)

template <class Condition>
static const MultiplayerGameDataItem* Find(const MultiplayerGameData& data, const Condition& isWanted) {
    const auto found = std::ranges::find_if(data.multiplayerGameDataItems, isWanted);
    return found != data.multiplayerGameDataItems.end() ? &*found : nullptr;
}

const MultiplayerGameDataItem* MultiplayerGameData::TryGetGameDataItem(int id) const {
    return Find(*this, [id](const MultiplayerGameDataItem& player) { return player.playerId == id; });
}

const MultiplayerGameDataItem* MultiplayerGameData::TryGetGameDataItem(std::string_view name) const {
    return Find(*this, [name](const MultiplayerGameDataItem& player) {
        return player.playerName.find(name) != std::string::npos;
    });
}

const MultiplayerRideData& MultiplayerLevelGenratorSO::GetRandomMultiplayerRideData() const {
    const int count = static_cast<int>(_multiplayerRideDatas.size());
    return _multiplayerRideDatas.at(static_cast<std::size_t>(Random::Shared().Range(0, count)));
}

namespace {

std::string DescribePlayers() {
    const Ref<MultiplayerGameData> data = Resources::Load<MultiplayerGameData>("Ride/Players");
    std::vector<MultiplayerGameDataItem> players = data->multiplayerGameDataItems;
    std::ranges::sort(players, {}, &MultiplayerGameDataItem::finishPlace);
    std::string lines;
    for (const MultiplayerGameDataItem& player : players) {
        lines += player.multiplayerFinishState == MultiplayerFinishState::Finished
                     ? Format("{0}. {1}, {2}\n", player.finishPlace, player.playerName, player.rideTime)
                     : Format("{0}: {1}\n", player.playerName, ToText(player.multiplayerFinishState));
    }
    return lines;
}

void ShowPlayers(SceneObject& page) {
    TesterPanel& panel = TesterPanel::Add(page);
    panel.AddText(DescribePlayers());
    panel.AddButton("Next ride", &panel, [] {
        const jobs::JobLevelData& job = Resources::Load<MultiplayerLevelGenratorSO>("Ride/SharedRides")
                                            ->GetRandomMultiplayerRideData()
                                            .jobLevelData;
        RunCommand(Format("ride.start {0} {1}", ToText(job.sourceID), ToText(job.destinationID)));
    });
}

const TestPages pages = {
    {"players", TestBase::Menu, "how a ride against others ended, and the next one", &ShowPlayers}};

} // namespace

} // namespace devtools
