#pragma once
// MessageDisplayPriority: which of the messages that wait is shown first.

#include "engine/core/Enum.h"

#include <algorithm>
#include <vector>

namespace ui {

// A Mono message is shown alone: it clears what is there.
GAME_ENUM(MessageDisplayPriority, int, Low, Medium, High, Mono)

// 0 is shown first.
inline int GetRank(MessageDisplayPriority priority) {
    const int rank = static_cast<int>(MessageDisplayPriority::Mono) - static_cast<int>(priority);
    return rank < 0 || rank > 3 ? 3 : rank;
}

inline int ComparePriority(MessageDisplayPriority a, MessageDisplayPriority b) { return GetRank(a) - GetRank(b); }

// Behind all that are as important. T has a `priority`.
template <class T>
void InsertByPriority(std::vector<T>& queue, T item) {
    const auto place = std::ranges::find_if(
        queue, [&](const T& queued) { return ComparePriority(queued.priority, item.priority) > 0; });
    queue.insert(place, std::move(item));
}

} // namespace ui
