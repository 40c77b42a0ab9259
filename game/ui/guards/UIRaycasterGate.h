#pragma once
// UIRaycasterGate: canvases below a canvas group that lets pointers through aren't searched for what lies under a
// finger, so that hidden screens cost nothing there. It leaves canvases alone that others switched off.

#include "engine/ui/Canvas.h"
#include "game/foundation/updates/IManagedUpdatable.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace ui {

class UIRaycasterGate final : public engine::Object, public foundation::IManagedUpdatable {
public:
    // Once, after the first scene stands.
    static void Bootstrap();

    int GetUpdateOrder() const override { return -100; }
    void ManagedUpdate(float deltaTime) override;

    // Looks for new canvases, and for groups that have changed. Runs by itself every few seconds.
    void Rescan();

    using Groups = std::vector<engine::Ref<engine::CanvasGroup>>; // of a canvas and all above it, the nearest first
    static bool IsHidden(const Groups& groups);

private:
    struct Entry {
        engine::Ref<engine::Canvas> Raycaster;
        Groups groups;
        bool DisabledByGate = false;
    };

    static void Update(Entry& entry);

    std::vector<std::shared_ptr<Entry>> _entries;
    std::unordered_map<engine::Ref<engine::Canvas>, std::shared_ptr<Entry>> _byRaycaster;
    Groups _groupScratch;
    double _nextRescan = 0.0; // unscaled seconds since the start

    static inline std::unique_ptr<UIRaycasterGate> _instance;
};

} // namespace ui
