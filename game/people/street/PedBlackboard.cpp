/*
 * Keeps one request for each blocker and finds it through a map from his id to its place.
 * RequestYield writes, TryGetRequest reads and drops what has grown too old, and Clear keeps both
 * vectors and the map in step.
 */
#include "game/people/street/PedBlackboard.h"

#include "engine/core/Time.h"

namespace people {

static float GetNow() { return static_cast<float>(engine::Time::GetNow()); }

void PedBlackboard::RequestYield(int blockerId, int requesterId, engine::Vector3 requesterPosition) {
    if (blockerId == requesterId || blockerId == 0 || requesterId == 0) {
        return;
    }
    // Renewing a request skips the sweep. It has to run before `_requests.size()` is taken as the
    // new place, since it shortens the vectors.
    if (!_index.contains(blockerId)) {
        ClearOld();
    }
    const auto [place, isNew] = _index.try_emplace(blockerId, _requests.size());
    if (isNew) {
        _requests.emplace_back();
        _ids.push_back(blockerId);
    }
    _requests[place->second] = {requesterPosition, GetNow()};
}

bool PedBlackboard::TryGetRequest(int pedestrianId, PedYieldRequest& request) {
    request = {};
    const auto found = _index.find(pedestrianId);
    if (found == _index.end()) {
        return false;
    }
    if (GetNow() - _requests[found->second].RequestedAt > lifetime) {
        Clear(pedestrianId);
        return false;
    }
    request = _requests[found->second];
    return true;
}

// Some never look: vehicles, and people who have gone meanwhile.
void PedBlackboard::ClearOld() {
    // From the back, because Clear fills a gap with the last entry, and that one has been looked
    // at already.
    for (std::size_t i = _requests.size(); i-- > 0;) {
        if (GetNow() - _requests[i].RequestedAt > lifetime) {
            Clear(_ids[i]);
        }
    }
}

void PedBlackboard::Clear(int pedestrianId) {
    const auto found = _index.find(pedestrianId);
    if (found == _index.end()) {
        return;
    }
    const std::size_t place = found->second;
    _index.erase(found);
    // With three entries, clearing place 0 moves the entry from place 2 there and corrects its
    // index. The last entry needs no move.
    if (place + 1 < _requests.size()) {
        _requests[place] = _requests.back();
        _ids[place] = _ids.back();
        _index[_ids[place]] = place;
    }
    _requests.pop_back();
    _ids.pop_back();
}

void PedBlackboard::ResetStatics() {
    _requests.clear();
    _ids.clear();
    _index.clear();
}

} // namespace people
