#pragma once
// SimCameraDirector: decides which view of its rig is live. Binds the views to a target, walks the cycle when the view
// button is tapped, and steps aside while something else owns the screen.

#include "game/cameras/SimCameraRig.h"

#include <map>

namespace cameras {

class SimCameraDirector : public engine::Component {
    COMPONENT(SimCameraDirector, Component)

public:
    static constexpr int executionOrder = -50;
    static constexpr bool isOnePerObject = true;

    engine::Event<SimViewId> OnViewChanged;

    engine::Ref<SimCameraRig> GetRig() const { return _rig; }
    engine::Ref<SimCameraTarget> GetTarget() const { return _target; }
    SimViewId GetCurrentView() const;
    SimViewId GetCurrentVisibilityView() const;
    bool IsBound() const { return _target && _active; }
    bool IsSuspended() const { return _suspended; }
    SimCycleSet GetCycleSet() const { return _cycleSet; }
    void SetCycleSet(SimCycleSet set) { _cycleSet = set; } // the live view stays

    // Shows a target: its default view, or the next one that it offers. False for none.
    bool Bind(engine::Ref<SimCameraTarget> target);
    void Rebind(); // after the target's parts or anchors changed
    void Unbind();

    void SetView(SimViewId id);
    void NextView() { Step(true); }
    void PreviousView() { Step(false); }
    void Recenter();
    bool IsAvailable(SimViewId id) const;

    // Steps aside or comes back. The choice of view survives, and may change meanwhile.
    void Suspend(bool on);
    void SetActive(bool on);

    FIELDS(_rig, _defaultView, _bindOnStart)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void WhenStarted();

    void IndexViews();
    void BindViews();
    SimViewId ResolveAvailable(SimViewId id, bool forward) const;
    engine::Ref<SimCameraView> FindInCycle(int from, bool forward, bool onlyCurrentSet, bool skipActive) const;
    void Step(bool forward);
    void SetViewInternal(SimViewId id, bool force);
    int GetIndexOf(engine::Ref<SimCameraView> view) const;
    engine::Routine RemeasureWhenSettled(engine::Ref<SimCameraTarget> target);
    bool WantsCut(const engine::VirtualCamera* camera) const;
    static void InstallBlendOverride();

    engine::Ref<SimCameraRig> _rig;
    SimViewId _defaultView = SimViewId::Chase;
    engine::Ref<SimCameraTarget> _bindOnStart;

    std::map<SimViewId, engine::Ref<SimCameraView>> _byId;
    std::vector<engine::Ref<SimCameraView>> _cycle; // every indexed view, in the rig's order
    engine::Ref<SimCameraView> _active;
    engine::Ref<SimCameraTarget> _target;
    SimCycleSet _cycleSet = SimCycleSet::Normal;
    bool _suspended = false;
    engine::RoutineRef _remeasure;
};

} // namespace cameras
