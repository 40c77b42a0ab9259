#pragma once
// MoverManager: moves all movers, once a frame: along their paths, past each other, and over the ground.

#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/traffic/movers/IMover.h"
#include "game/traffic/movers/ObstacleAvoidance.h"

#include <span>
#include <vector>

namespace traffic {

class MoverManager : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(MoverManager, Component)

public:
    int _groundChecksPerFrame = 32; // in turn, as rays cost the most; whoever is near is looked at each time
    FIELDS(_groundChecksPerFrame)

    // The one there is comes with the first mover.
    static void Register(IMover& mover);
    static void Unregister(IMover& mover);
    static std::span<const engine::Ref<IMover>> GetMovers();
    static float GetLookAhead(); // metres beyond two bodies from which on they evade each other
    static bool Knows(int moverId);

    // Below this place; the place itself where there is none.
    static engine::Vector3 GetGround(engine::Vector3 place);
    // Whether somebody can stand there: no tree, stall or wall does.
    static bool HasRoom(engine::Vector3 place);
    // Whether vehicles drive there: people only cross it.
    static bool IsCarriageway(engine::Vector3 place);

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void WhenDestroyed();
    void ManagedUpdate(float deltaTime) override;
    void AvoidEachOther(float deltaTime);
    void StandOnGround();
    static void FeelGround(IMover& mover, bool isNear);

    std::vector<engine::Ref<IMover>> _movers;
    std::vector<AvoidanceAgent> _agents; // of those who avoid others
    std::vector<IMover*> _avoiders;      // the same, within a frame
    ObstacleAvoidance _avoidance;
    std::size_t _groundCursor = 0;
};

} // namespace traffic
