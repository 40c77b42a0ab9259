/*
 * Switches takesPointers off on canvases whose groups let pointers through, and on again when that
 * ends. Rescan collects the canvases with the groups above them now and then, while ManagedUpdate
 * reads the state of those groups on every call. DisabledByGate remembers which canvases were
 * switched off here, and only those are switched on again.
 */
#include "game/ui/guards/UIRaycasterGate.h"

#include "engine/core/Time.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

using namespace engine;

namespace ui {

static constexpr double rescanInterval = 3.0; // unscaled seconds

void UIRaycasterGate::Bootstrap() {
    if (!_instance) {
        _instance = std::make_unique<UIRaycasterGate>();
        foundation::ManagedUpdateHub::Register(_instance.get());
    }
}

void UIRaycasterGate::ManagedUpdate(float /*deltaTime*/) {
    // _nextRescan begins at 0, so the first call scans at once.
    if (Time::GetUnscaledNow() >= _nextRescan) {
        _nextRescan = Time::GetUnscaledNow() + rescanInterval;
        Rescan();
    }
    // Backwards, so that erasing an entry doesn't shift those still to be visited.
    for (std::size_t i = _entries.size(); i-- > 0;) {
        if (_entries[i]->Raycaster) {
            Update(*_entries[i]);
        } else {
            _byRaycaster.erase(_entries[i]->Raycaster);
            _entries.erase(_entries.begin() + static_cast<std::ptrdiff_t>(i));
        }
    }
}

void UIRaycasterGate::Update(Entry& entry) {
    bool& takesPointers = entry.Raycaster->takesPointers;
    if (!entry.DisabledByGate && !takesPointers) {
        return; // someone else's doing
    }
    const bool isHidden = IsHidden(entry.groups);
    if (isHidden && takesPointers) {
        takesPointers = false;
        entry.DisabledByGate = true;
    } else if (!isHidden && entry.DisabledByGate) {
        takesPointers = true;
        entry.DisabledByGate = false;
    }
}

// The nearest group that lets pointers through decides. One that ignores its parents ends the
// walk, so groups above it don't count; without groups nothing is hidden.
bool UIRaycasterGate::IsHidden(const Groups& groups) {
    for (const Ref<CanvasGroup>& group : groups) {
        if (!group || !group->IsActiveAndEnabled()) {
            continue;
        }
        if (!group->blocksPointers) {
            return true;
        }
        if (group->ignoresParentGroups) {
            return false;
        }
    }
    return false;
}

void UIRaycasterGate::Rescan() {
    for (const Ref<Canvas>& canvas : Canvas::GetAll()) {
        if (!canvas->takesPointers) {
            continue;
        }
        // A canvas not met before gets an empty pointer here, which is then filled and shared with
        // _entries.
        std::shared_ptr<Entry>& entry = _byRaycaster[canvas];
        if (!entry) {
            entry = std::make_shared<Entry>();
            entry->Raycaster = canvas;
            _entries.push_back(entry);
        }
        _groupScratch.clear();
        for (const SceneObject* object = &canvas->GetObject(); object; object = object->GetParent()) {
            if (const Ref<CanvasGroup> group = object->GetComponent<CanvasGroup>()) {
                _groupScratch.push_back(group);
            }
        }
        if (entry->groups != _groupScratch) {
            entry->groups = _groupScratch;
        }
    }
}

} // namespace ui
