/*
 * Keeps callbacks sorted by order and then sequence, and calls them in one pass. Run first folds
 * the additions and removals made since the last pass into the sorted list, then walks it by
 * index. In between, additions wait in a second list and removals only blank an entry, so a
 * callback may add or remove components without shifting what is being walked.
 */
#include "engine/scene/FrameList.h"

#include "engine/scene/Lifecycle.h"

#include <algorithm>

namespace engine {

bool FrameList::ComesBefore(const Entry& a, const Entry& b) {
    return a.order != b.order ? a.order < b.order : a.sequence < b.sequence;
}

void FrameList::Add(Component& component, Callback callback, std::uint32_t sequence) {
    _newEntries.push_back({&component, callback, component.GetType().executionOrder, sequence, component.GetId()});
}

void FrameList::Remove(const Component& component, std::uint32_t sequence) {
    // New entries stand in the order of their sequences, so a binary search finds one. Erasing is
    // fine here because Run walks only the other list.
    const auto isNew = std::ranges::lower_bound(_newEntries, sequence, {}, &Entry::sequence);
    if (isNew != _newEntries.end() && isNew->sequence == sequence) {
        _newEntries.erase(isNew);
        return;
    }
    const Entry place{nullptr, nullptr, component.GetType().executionOrder, sequence, 0};
    const auto entry = std::lower_bound(_entries.begin(), _entries.end(), place, &FrameList::ComesBefore);
    if (entry != _entries.end() && entry->sequence == sequence) {
        entry->component = nullptr; // the list may be running
        _hasRemoved = true;
    }
}

void FrameList::Run(const char* callbackName) {
    TakeInNewOnes();
    Entry current{};
    for (std::size_t i = 0; i < _entries.size(); ++i) {
        try { // outside the inner loop, as entering costs more than an idle component
            for (; i < _entries.size(); ++i) {
                // A copy, because the callback may blank the entry while the handler below still
                // needs component and id.
                current = _entries[i];
                if (current.component) {
                    current.callback(*current.component);
                }
            }
        } catch (...) {
            // A throw at index 3 leaves i at 3, and the outer loop's increment moves on to 4.
            Lifecycle::LogFailure(Ref<Component>(current.component, current.id), callbackName);
        }
    }
}

void FrameList::Clear() {
    _entries.clear();
    _newEntries.clear();
    _hasRemoved = false;
}

void FrameList::TakeInNewOnes() {
    if (_hasRemoved) {
        std::erase_if(_entries, [](const Entry& entry) { return !entry.component; });
        _hasRemoved = false;
    }
    if (_newEntries.empty()) {
        return;
    }
    std::ranges::sort(_newEntries, &FrameList::ComesBefore);
    const auto middle = _entries.insert(_entries.end(), _newEntries.begin(), _newEntries.end());
    // Both halves are sorted by now: (0,1), (5,2) and a new (0,3) become (0,1), (0,3), (5,2).
    std::inplace_merge(_entries.begin(), middle, _entries.end(), &FrameList::ComesBefore);
    _newEntries.clear();
}

} // namespace engine
