#include "engine/input/TouchStates.h"

#include <algorithm>

namespace engine {

namespace {

bool IsOver(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; }

} // namespace

Touch* TouchStates::Find(int id) {
    const auto found = std::ranges::find(_touches, id, &Touch::id);
    return found == _touches.end() ? nullptr : &*found;
}

int TouchStates::GetFreeId() const {
    int id = 0;
    const auto isTaken = [&id](const Touch& touch) { return touch.id == id; };
    while (std::ranges::any_of(_touches, isTaken) || std::ranges::any_of(_changes, isTaken)) {
        ++id;
    }
    return id;
}

void TouchStates::CancelAll() {
    _changes.clear();
    for (const Touch& touch : _touches) {
        Change(touch.id, TouchPhase::Cancelled, touch.position);
    }
}

void TouchStates::BeginFrame() {
    std::erase_if(_touches, IsOver);
    for (Touch& touch : _touches) {
        touch.phase = TouchPhase::Stationary;
        touch.delta = {};
    }

    std::vector<Touch> waiting;
    for (const Touch& change : _changes) {
        const auto isOfSameFinger = [&](const Touch& other) { return other.id == change.id; };
        const bool isBehindAnother = std::ranges::any_of(waiting, isOfSameFinger);
        if (isBehindAnother || !TryApply(change)) {
            waiting.push_back(change);
        }
    }
    _changes = std::move(waiting);
}

bool TouchStates::TryApply(const Touch& change) {
    Touch* touch = Find(change.id);
    if (change.phase == TouchPhase::Began) {
        if (!touch) {
            _touches.push_back(change);
        }
        return !touch || !IsOver(*touch); // a finger that is down already can't come down
    }
    if (!touch) {
        return true;
    }
    if (touch->phase == TouchPhase::Began) {
        return false;
    }
    touch->delta += change.position - touch->position;
    touch->position = change.position;
    touch->phase = change.phase;
    return true;
}

} // namespace engine
