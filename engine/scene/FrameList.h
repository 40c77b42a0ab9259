#pragma once
// FrameList: the components that get one of the callbacks of each frame, by execution order and then by the order in
// which they were switched on.

#include "engine/scene/Component.h"

#include <vector>

namespace engine {

class FrameList {
public:
    using Callback = void (*)(Component&);

    // From the next run on.
    void Add(Component& component, Callback callback, std::uint32_t sequence);
    // At once, also during a run.
    void Remove(const Component& component, std::uint32_t sequence);
    void Clear();

    // Calls them all. What one throws is logged with `callbackName`, and the run goes on behind it.
    void Run(const char* callbackName);

    std::size_t GetCount() const { return _entries.size() + _newEntries.size(); }

private:
    struct Entry {
        Component* component; // null once it is removed
        Callback callback;
        int order;
        std::uint32_t sequence;
        ObjectId id;
    };

    static bool ComesBefore(const Entry& a, const Entry& b);
    void TakeInNewOnes();

    std::vector<Entry> _entries;
    std::vector<Entry> _newEntries; // by sequence
    bool _hasRemoved = false;
};

} // namespace engine
