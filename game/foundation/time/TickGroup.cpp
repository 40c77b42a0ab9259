/*
 * Keeps callbacks and calls them when told that the interval is over. A group signs up with the
 * TickManager in its constructor and leaves it in Dispose.
 */
#include "game/foundation/time/TickGroup.h"

#include "engine/core/Format.h"
#include "game/foundation/time/TickManager.h"

#include <algorithm>
#include <cmath>

namespace foundation {

bool GroupParams::operator==(const GroupParams& other) const {
    return name == other.name && std::abs(interval - other.interval) <= 0.0001f && enabled == other.enabled &&
           realTime == other.realTime;
}

std::string GroupParams::ToString() const {
    return engine::Format("[name: {0}, interval: {1}, enabled: {2}, realTime: {3}]", name, interval, enabled, realTime);
}

TickGroup::TickGroup(const GroupParams& parameters)
    : Name(parameters.name), Interval(parameters.interval), Enabled(parameters.enabled), RealTime(parameters.realTime) {
    TickManager::Add(*this);
}

void TickGroup::Add(engine::Event<> callback) {
    if (std::ranges::find(_callbacks, callback) == _callbacks.end()) {
        _callbacks.push_back(std::move(callback));
    }
}

void TickGroup::Invoke() {
    if (!Enabled) {
        return;
    }
    const engine::Ref<TickGroup> self = this; // a callback may end the group, or take callbacks away
    // Backwards, so a callback that takes itself away shifts none that are still to come. If the
    // last of three clears the list, the size check skips the other two.
    for (std::size_t i = _callbacks.size(); i-- > 0 && self;) {
        if (i < _callbacks.size()) {
            // A copy, since the callback may erase its own entry while it runs.
            const engine::Event<> callback = _callbacks[i];
            callback.Raise();
        }
    }
}

void TickGroup::Dispose() {
    TickManager::Remove(*this);
    _callbacks.clear();
}

} // namespace foundation
