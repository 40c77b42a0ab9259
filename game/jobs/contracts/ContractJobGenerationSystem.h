#pragma once
// ContractJobGenerationSystem: keeps the board of contracts: rides that the player drives in a bus of his own, between
// cities where he has an office. It stands in the menu's scene.
//
//   a board of an older game, or of another region    made anew when the menu begins
//   another best bus, level or state                  at once, but what pays best of what he can drive stays
//   office, or a bus that isn't better                after the next ride; what they open and close shows at once
//   a contract that he has driven himself             with it all of them
//   a contract that a driver took                     that one alone, by another for the same class
//   an advertisement for other jobs                   at once

#include "engine/scene/Component.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/world/map/RouteInfo.h"

namespace career {
struct ExpAddEventData;
}

namespace jobs {

class ContractJobGenerationSystem : public engine::Component {
    COMPONENT(ContractJobGenerationSystem, Component)

public:
    engine::Ref<world::RouteInfo> _routeInfo;
    FIELDS(_routeInfo)

    static ContractJobGenerationSystem& Add(engine::SceneObject& object, engine::Ref<world::RouteInfo> routeInfo);

    void RefreshFreightMarket();            // something has changed: now, or after the next ride
    void RegenerateWholeBoard();            // now
    void WidenBoard(world::StateID opened); // there is more work, as in another state: now, and he loses no good offer
    void RemoveFreightJob();                // one was taken
    void OnLevelUp(std::shared_ptr<career::ExpAddEventData>) { RefreshFreightMarket(); }

    // The player was told what this one needs: it stays when others come, until he has driven it or wants another one.
    static void Want(const std::string& contractID);

    // Whether the next ride brings other contracts.
    static bool IsBoardRefreshPending();

private:
    using Board = std::vector<JobLevelData>;

    void WhenStarted() { HealStaleBoard(); }
    void HealStaleBoard();
    std::string FindFault(const Board& board) const; // none in a board that can be played
    std::string FindFaultOfCards(const Board& board) const;
    void MakeWholeBoard(const Board& kept = {}, world::StateID opened = world::StateID::Default);
    void Keep(const JobLevelData& card, const Board& last, Board& board, world::StateID opened) const;
    bool LeadsTo(world::StateID state, const JobLevelData& card) const;
    bool TryReplaceSingleFreightCard(const std::string& takenId);
};

} // namespace jobs
