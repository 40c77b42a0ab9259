#include "game/ai_vehicles/boards/NarrowPassages.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Body;
using engine::Ref;

namespace {

// Seconds.
constexpr double lifetime = 1.2;      // of what somebody has asked; a resting vehicle asks each half second
constexpr double formingTime = 0.6;   // until those who come the other way have heard of it
constexpr double longestTurn = 27.0;  // of those who have to get round him,
constexpr double longestOther = 13.0; // and of those who only drive by
constexpr double timeToStart = 4.0;   // else somebody else may
constexpr double apart = 2.5;         // between two who pull out
constexpr double untilNextOne = 5.0;  // comes up behind him: until then it is known whose turn it is

} // namespace

void NarrowPassages::Sweep(double now) {
    for (Passage& passage : _passages) {
        std::erase_if(passage.Askers, [now](const Known& each) { return now - each.Seen > lifetime; });
        if (std::ranges::any_of(passage.Askers, &Asker::IsLaneTaken)) {
            passage.LastNeeded = now;
        }
    }
    std::erase_if(_passages, [now](const Passage& passage) {
        return !passage.Obstacle || now - passage.LastNeeded > untilNextOne;
    });
}

bool NarrowPassages::MayPass(const Ref<Body>& obstacle, const Asker& asker, double now) {
    Sweep(now);
    auto passage = std::ranges::find_if(_passages, [&](const Passage& each) { return each.Obstacle == obstacle; });
    if (passage == _passages.end()) {
        if (!asker.IsLaneTaken) {
            return true;
        }
        passage = _passages.insert(passage, {.Obstacle = obstacle, .TurnBegan = now, .Opened = now, .LastNeeded = now});
    }
    auto own = std::ranges::find(passage->Askers, asker.Id, &Asker::Id);
    if (own == passage->Askers.end()) {
        own = passage->Askers.insert(own, Known{});
    }
    static_cast<Asker&>(*own) = asker;
    own->Seen = now;
    if (asker.IsInside) {
        own->Began = own->Began < 0 ? now : own->Began;
        own->LastInside = now;
        if (asker.IsLaneTaken && !passage->IsTurnOfTaken) {
            passage->TurnBegan = now; // those who come the other way wait for him, though it is their turn
        }
        return true;
    }
    if (own->Began >= 0 && now - std::max(own->Began, own->LastInside) < timeToStart) {
        return true;
    }
    own->Began = -1;

    bool areOthersInside = false, doOthersWait = false;
    for (const Known& other : passage->Askers) {
        const bool isInside = other.Began >= 0;
        if (other.IsLaneTaken != asker.IsLaneTaken) {
            (isInside ? areOthersInside : doOthersWait) = true;
        } else if (asker.IsLaneTaken && isInside && now - other.Began < apart) {
            return false; // he is just pulling out
        }
    }
    const bool isOwnTurn = passage->IsTurnOfTaken == asker.IsLaneTaken;
    const bool isTurnOver = now - passage->TurnBegan > (passage->IsTurnOfTaken ? longestTurn : longestOther);
    if (areOthersInside || now - passage->Opened < formingTime || (doOthersWait && isOwnTurn == isTurnOver)) {
        return false;
    }
    if (!isOwnTurn) {
        passage->IsTurnOfTaken = asker.IsLaneTaken;
        passage->TurnBegan = now;
    }
    own->Began = now;
    return true;
}

void NarrowPassages::Leave(VehicleId id) {
    for (Passage& passage : _passages) {
        std::erase_if(passage.Askers, [id](const Known& each) { return each.Id == id; });
    }
}

bool NarrowPassages::IsAsking(VehicleId id) {
    return std::ranges::any_of(_passages, [id](const Passage& passage) {
        return std::ranges::find(passage.Askers, id, &Asker::Id) != passage.Askers.end();
    });
}

std::vector<Ref<Body>> NarrowPassages::GetObstacles(double now) {
    Sweep(now);
    std::vector<Ref<Body>> obstacles;
    for (const Passage& passage : _passages) {
        obstacles.push_back(passage.Obstacle);
    }
    return obstacles;
}

} // namespace ai_vehicles
