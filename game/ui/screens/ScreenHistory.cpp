/*
 * Keeps the way back as a vector with the oldest entry in front; a screen can stand in it more
 * than once.
 */
#include "game/ui/screens/ScreenHistory.h"

#include <algorithm>

using namespace engine;

namespace ui {

bool ScreenHistory::Contains(Ref<CanvasScreenIdSO> screenId) const {
    return std::ranges::find(_entries, screenId, &Entry::screenId) != _entries.end();
}

void ScreenHistory::Push(Ref<CanvasScreenIdSO> screenId, ScreenParameter parameter) {
    _entries.push_back({screenId, std::move(parameter)});
}

void ScreenHistory::Trim(int count) {
    // With 5 entries and a count of 3 the first 2 go; a larger count drops none, a negative one
    // all.
    const int surplus = std::clamp(GetCount() - count, 0, GetCount());
    _entries.erase(_entries.begin(), _entries.begin() + surplus);
}

void ScreenHistory::Remove(Ref<CanvasScreenIdSO> screenId) {
    std::erase_if(_entries, [&](const Entry& entry) { return entry.screenId == screenId; });
}

} // namespace ui
