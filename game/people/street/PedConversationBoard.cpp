/*
 * Holds the groups and tells each member his place and whose turn it is. The groups are owned by
 * `_conversations`, while `_byPed` points into them, so a person is in one group at most: Create
 * and Join take him out of his old one first. Leave is the way out for everybody, also for those
 * whom Tick sends off, and it removes a group with its last member. Tick has to be called
 * regularly, or turns stand still and lonely groups remain.
 */
#include "game/people/street/PedConversationBoard.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Vector3;

static constexpr double turnSeconds = 4.0;
static constexpr double lonelySeconds = 5.0;
static constexpr double graceSeconds = 2.0;

// --- A group ---

float PedConversation::GetRadius() const { return std::max(1.0f, 0.35f * static_cast<float>(GetCount())); }

bool PedConversation::Contains(int id) const { return std::ranges::find(Members, id) != Members.end(); }

// Places follow the order of Members, so they shift when somebody comes or goes. Four people stand
// on a circle of 0.35 * 4 = 1.4 metres, the second of them a quarter of the way round from
// BaseAngle; one or two stand at the least radius of 1 metre.
bool PedConversation::TryGetSlot(int id, Vector3& position) const {
    const auto member = std::ranges::find(Members, id);
    position = Centre;
    if (member == Members.end()) {
        return false;
    }
    const float share = static_cast<float>(member - Members.begin()) / static_cast<float>(GetCount());
    const float angle = BaseAngle + share * 2 * engine::pi;
    position += Vector3{std::cos(angle), 0, std::sin(angle)} * GetRadius();
    return true;
}

// --- All of them ---

PedConversation* PedConversationBoard::TryGetForPed(int id) {
    const auto found = _byPed.find(id);
    return found == _byPed.end() ? nullptr : found->second;
}

PedConversation* PedConversationBoard::TryFindNear(Vector3 position, float radius) {
    PedConversation* nearest = nullptr;
    for (const auto& group : _conversations) {
        const float distance = Distance(group->Centre, position);
        // The radius shrinks to the distance just found, so a later group has to be at least as
        // near to replace it.
        if (group->GetCount() < mostMembers && distance <= radius) {
            radius = distance;
            nearest = group.get();
        }
    }
    return nearest;
}

PedConversation& PedConversationBoard::Create(int founderId, Vector3 centre, double now, float baseAngle) {
    // Comes before the new entry in `_byPed`, which Leave would otherwise erase again.
    Leave(founderId);
    _conversations.push_back(std::make_unique<PedConversation>(PedConversation{.Id = _nextId++,
                                                                               .Centre = centre,
                                                                               .StartedAt = now,
                                                                               .BaseAngle = baseAngle,
                                                                               .Members = {founderId},
                                                                               .BelowTwoSince = now,
                                                                               .CurrentSpeakerId = founderId,
                                                                               .TurnEndsAt = now + turnSeconds}));
    _byPed[founderId] = _conversations.back().get();
    return *_conversations.back();
}

bool PedConversationBoard::Join(PedConversation* group, int id) {
    // A member of a full group isn't turned away. Whoever is refused hasn't left his old group
    // yet.
    if (!group || (!group->Contains(id) && group->GetCount() >= mostMembers)) {
        return false;
    }
    if (group->Contains(id)) {
        return true;
    }
    // May remove his old group and reorder the vector. `group` stays good even so, as each group
    // has its own allocation.
    Leave(id);
    group->Members.push_back(id);
    _byPed[id] = group;
    group->BelowTwoSince = group->IsLive() ? -1.0 : group->BelowTwoSince;
    return true;
}

void PedConversationBoard::Leave(int id) {
    PedConversation* group = TryGetForPed(id);
    if (!group) {
        return;
    }
    _byPed.erase(id);
    _leavingAt.erase(id);
    std::erase(group->Members, id);
    if (group->Members.empty()) {
        // Frees the group, so nothing may touch it afterwards.
        Remove(*group);
    } else if (group->CurrentSpeakerId == id) {
        // TurnEndsAt stays, so the first member speaks for the rest of the turn.
        group->CurrentSpeakerId = group->Members.front();
    }
}

void PedConversationBoard::LeaveSoon(int id, double now) {
    if (TryGetForPed(id)) {
        _leavingAt[id] = now + graceSeconds;
    }
}

void PedConversationBoard::Remove(const PedConversation& group) {
    const auto place = std::ranges::find(_conversations, &group, [](const auto& each) { return each.get(); });
    std::swap(*place, _conversations.back());
    _conversations.pop_back();
}

void PedConversationBoard::Tick(double now) {
    // The time starts as NaN, which equals nothing, so the first call gets through even at 0.
    if (now == _lastTickTime) {
        return;
    }
    _lastTickTime = now;
    // Gathered first, as Leave erases from the containers that the loops below walk over. An id
    // that gets in twice does no harm: the second Leave finds no group.
    std::vector<int> leaving;
    for (const auto& [id, time] : _leavingAt) {
        if (now >= time) {
            leaving.push_back(id);
        }
    }
    for (const auto& group : _conversations) {
        std::vector<int>& members = group->Members;
        if (!group->IsLive()) {
            // The 5 seconds alone count from the first Tick that finds him so.
            group->BelowTwoSince = group->BelowTwoSince < 0 ? now : group->BelowTwoSince;
            if (now - group->BelowTwoSince >= lonelySeconds) {
                leaving.insert(leaving.end(), members.begin(), members.end());
            }
            continue;
        }
        group->BelowTwoSince = -1.0;
        if (now >= group->TurnEndsAt) {
            const auto speaker = std::ranges::find(members, group->CurrentSpeakerId);
            group->CurrentSpeakerId =
                speaker == members.end() || speaker + 1 == members.end() ? members.front() : *(speaker + 1);
            // Counted from now and not from the old end, so after a long gap the turn passes on
            // once instead of racing to catch up.
            group->TurnEndsAt = now + turnSeconds;
        }
    }
    std::ranges::for_each(leaving, &PedConversationBoard::Leave); // the last one takes the group with him
}

float PedConversationBoard::AngleFromCentre(Vector3 centre, Vector3 position) {
    const Vector3 way = position - centre;
    // The limit is a squared length: within 1 centimetre of the centre a direction means nothing,
    // and 0 is given.
    return way.x * way.x + way.z * way.z > 1e-4f ? std::atan2(way.z, way.x) : 0.0f;
}

void PedConversationBoard::ResetStatics() {
    _conversations.clear();
    _byPed.clear();
    _leavingAt.clear();
    _nextId = 1;
    _lastTickTime = std::numeric_limits<double>::quiet_NaN();
}

} // namespace people
