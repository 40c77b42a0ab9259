#pragma once
// ScreenHistory: the screens that had the focus, with the parameters by which they got it: the way back.

#include "game/ui/screens/CanvasScreenIdSO.h"
#include "game/ui/screens/ScreenParameter.h"

#include <vector>

namespace ui {

class ScreenHistory {
public:
    struct Entry {
        engine::Ref<CanvasScreenIdSO> screenId;
        ScreenParameter parameter;
    };

    int GetCount() const { return static_cast<int>(_entries.size()); }
    bool IsEmpty() const { return _entries.empty(); }
    bool Contains(engine::Ref<CanvasScreenIdSO> screenId) const;
    const Entry& GetNewest() const { return _entries.back(); }

    void Push(engine::Ref<CanvasScreenIdSO> screenId, ScreenParameter parameter);
    void Pop() { _entries.pop_back(); }
    // Drops the oldest.
    void Trim(int count);
    void Remove(engine::Ref<CanvasScreenIdSO> screenId);
    void Clear() { _entries.clear(); }

private:
    std::vector<Entry> _entries; // the newest is the last one
};

} // namespace ui
