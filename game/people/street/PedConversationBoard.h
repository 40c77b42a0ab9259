#pragma once
// PedConversationBoard: who stands talking with whom in the street. Up to four people stand in a circle, and take
// turns.

#include "engine/maths/Vector.h"

#include <limits>
#include <memory>
#include <unordered_map>
#include <vector>

namespace people {

struct PedConversation {
    int Id = 0;
    engine::Vector3 Centre;
    double StartedAt = 0.0;      // seconds on the game's clock, as all of these
    float BaseAngle = 0.0f;      // radians, of the first one's place in the circle
    std::vector<int> Members;    // in the order in which they came
    double BelowTwoSince = -1.0; // -1 while there are two at least
    int CurrentSpeakerId = 0;
    double TurnEndsAt = 0.0;

    int GetCount() const { return static_cast<int>(Members.size()); }
    bool IsLive() const { return GetCount() > 1; }
    float GetRadius() const; // metres
    bool Contains(int id) const;
    // False, with the centre, for whoever isn't in it.
    bool TryGetSlot(int id, engine::Vector3& position) const;
};

class PedConversationBoard {
public:
    static constexpr int mostMembers = 4;

    // Null when there is none. Good until somebody comes or goes.
    static PedConversation* TryGetForPed(int id);
    static PedConversation* TryFindNear(engine::Vector3 position, float radius); // with a free place
    static PedConversation& Create(int founderId, engine::Vector3 centre, double now, float baseAngle);
    static bool Join(PedConversation* group, int id);
    static void Leave(int id);
    // Whoever has said enough keeps his place for a moment, in case he has some gossip left.
    static void LeaveSoon(int id, double now);
    static void Stay(int id) { _leavingAt.erase(id); }
    // Passes turns on and ends what is left of groups; once for each moment, however many call it.
    static void Tick(double now);
    static float AngleFromCentre(engine::Vector3 centre, engine::Vector3 position);
    static void ResetStatics();

private:
    static void Remove(const PedConversation& group);

    static inline std::vector<std::unique_ptr<PedConversation>> _conversations;
    static inline std::unordered_map<int, PedConversation*> _byPed;
    static inline std::unordered_map<int, double> _leavingAt;
    static inline int _nextId = 1;
    static inline double _lastTickTime = std::numeric_limits<double>::quiet_NaN();
};

} // namespace people
