/*
 * Keeps one view chosen out of a rig's views and gives its camera the picture. Creation indexes
 * the views, Bind hands them a target, and every later choice, by id or by step, ends in
 * SetViewInternal, which swaps the active view and raises OnViewChanged. The enabled directors
 * share one list, which a single blend override reads to decide where the brain cuts instead of
 * blending.
 */
#include "game/cameras/SimCameraDirector.h"

#include "engine/core/Format.h"
#include "game/cameras/CutsceneCameraTakeover.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <utility>

using namespace engine;
using foundation::GameDebug;

namespace cameras {

COMPONENT_CODE(SimCameraDirector)

static std::vector<Ref<SimCameraDirector>> enabledDirectors;

void SimCameraDirector::WhenCreated() {
    if (!_rig) {
        _rig = GetComponentInChildren<SimCameraRig>(true);
    }
    if (!_rig) {
        GameDebug::LogError("[SimCameraDirector] No SimCameraRig — the camera will not work.");
        SetEnabled(false);
        return;
    }
    IndexViews();
}

// The first view to claim an id wins. A later one gets into neither the map nor the cycle, so it
// is never bound or chosen here.
void SimCameraDirector::IndexViews() {
    _byId.clear();
    _cycle.clear();
    for (const Ref<SimCameraView>& view : _rig->GetViews()) {
        if (!view) {
            continue;
        }
        if (!_byId.try_emplace(view->GetViewId(), view).second) {
            GameDebug::LogError(Format("[{0}] Two views claim {1}; ignoring the one on '{2}'.", "SimCameraDirector",
                                       view->GetViewId(), view->GetObject().GetName()));
            continue;
        }
        _cycle.push_back(view);
        view->GetVirtualCamera()->priority = SimCameraView::InactivePriority;
    }
}

// Once, and for all directors: if each put in its own and took it out again in another order, two of them would end up
// asking each other.
void SimCameraDirector::InstallBlendOverride() {
    static bool isInstalled = false;
    if (std::exchange(isInstalled, true)) {
        return;
    }
    CameraBrain::BlendOverride& installed = CameraBrain::GetBlendOverride();
    // The capture copies the earlier override before the assignment replaces it. Captured by
    // reference, it would be this lambda itself, calling itself without end.
    installed = [previous = installed](VirtualCamera* from, VirtualCamera& to, CameraBlend usual) -> CameraBlend {
        const auto wantsCut = [&](const Ref<SimCameraDirector>& director) {
            return director && (director->WantsCut(from) || director->WantsCut(&to));
        };
        // Either end is enough: leaving a view that cuts is a cut too, just like entering it.
        if (CutsceneCameraTakeover::IsTaken(from) || CutsceneCameraTakeover::IsTaken(&to) ||
            std::ranges::any_of(enabledDirectors, wantsCut)) {
            return {0.0f};
        }
        return previous ? previous(from, to, usual) : usual;
    };
}

void SimCameraDirector::WhenEnabled() {
    InstallBlendOverride();
    enabledDirectors.emplace_back(this);
}

void SimCameraDirector::WhenDisabled() { std::erase(enabledDirectors, Ref<SimCameraDirector>(this)); }

void SimCameraDirector::WhenStarted() {
    if (_bindOnStart) {
        Bind(_bindOnStart);
    }
}

bool SimCameraDirector::WantsCut(const VirtualCamera* camera) const {
    return camera && std::ranges::any_of(_cycle, [camera](const Ref<SimCameraView>& view) {
               return view && view->CutTransitions() && view->GetVirtualCamera().Get() == camera;
           });
}

// Before a view is active this answers with the default one, though nothing shows it yet.
SimViewId SimCameraDirector::GetCurrentView() const { return _active ? _active->GetViewId() : _defaultView; }

SimViewId SimCameraDirector::GetCurrentVisibilityView() const {
    return _active ? _active->GetVisibilityView() : _defaultView;
}

bool SimCameraDirector::IsAvailable(SimViewId id) const {
    const auto view = _byId.find(id);
    return view != _byId.end() && view->second->IsAvailable(_target);
}

// --- Binding ---

void SimCameraDirector::BindViews() {
    for (const Ref<SimCameraView>& view : _cycle) {
        view->Bind(_target);
    }
}

bool SimCameraDirector::Bind(Ref<SimCameraTarget> target) {
    if (!target) {
        GameDebug::LogError("[SimCameraDirector] Bind called with no target.");
        return false;
    }
    _target = target;
    // Before the views are bound, because refreshing can change the length that they are sized by.
    _target->Refresh();
    BindViews();
    // Forced, so that a view that is already active is activated again for the new target, and
    // listeners hear of it.
    SetViewInternal(ResolveAvailable(_defaultView, true), true);
    if (IsActiveAndEnabled()) {
        // Only the latest binding is measured again.
        StopRoutine(_remeasure);
        _remeasure = StartRoutine(RemeasureWhenSettled(target));
    }
    return true;
}

void SimCameraDirector::Rebind() {
    if (!_target) {
        return;
    }
    BindViews();
    if (_active) {
        _active->Activate();
    }
}

void SimCameraDirector::Unbind() {
    for (const Ref<SimCameraView>& view : _cycle) {
        view->Unbind();
    }
    _active = nullptr;
    _target = nullptr;
}

// Buses are built and changed in the frames after they appear.
Routine SimCameraDirector::RemeasureWhenSettled(Ref<SimCameraTarget> target) {
    co_await NextFrame();
    co_await NextPhysicsStep();
    co_await NextFrame();
    // Unbind or another Bind may have come during the wait; then this target no longer matters.
    if (target && target == _target) {
        // Read before the refresh, to compare: 12 m that turn into 18 m rebind the views, an
        // unchanged length leaves them alone.
        const float length = target->GetLength();
        target->Refresh();
        if (!Approximately(length, target->GetLength())) {
            Rebind();
        }
    }
}

// --- Choosing ---

int SimCameraDirector::GetIndexOf(Ref<SimCameraView> view) const {
    const auto place = std::ranges::find(_cycle, view);
    return view && place != _cycle.end() ? static_cast<int>(place - _cycle.begin()) : -1;
}

// Looks at each place once, beginning beside the given one and ending on it. The double modulo
// keeps the index in range: with 4 views, one step back from 0 gives -1, then 3. From -1 forward
// it begins at 0. An empty cycle skips the loop, so nothing is divided by zero.
Ref<SimCameraView> SimCameraDirector::FindInCycle(int from, bool forward, bool onlyCurrentSet, bool skipActive) const {
    const int count = static_cast<int>(_cycle.size());
    for (int k = 1; k <= count; ++k) {
        const int index = ((forward ? from + k : from - k) % count + count) % count;
        const Ref<SimCameraView>& view = _cycle[static_cast<std::size_t>(index)];
        const bool isInSet = !onlyCurrentSet || view->GetCycleSet() == _cycleSet;
        if (view->IncludeInCycle() && isInSet && !(skipActive && view == _active) && view->IsAvailable(_target)) {
            return view;
        }
    }
    return {};
}

// Tries the wanted view, then the current set, then all sets. If none is available it returns the
// id unchanged, and SetViewInternal still takes that view if it is indexed.
SimViewId SimCameraDirector::ResolveAvailable(SimViewId id, bool forward) const {
    if (IsAvailable(id)) {
        return id;
    }
    const auto wanted = _byId.find(id);
    const int from = wanted == _byId.end() ? 0 : GetIndexOf(wanted->second);
    Ref<SimCameraView> view = FindInCycle(from, forward, true, false);
    if (!view) {
        view = FindInCycle(from, forward, false, false);
    }
    if (!view) {
        GameDebug::LogError("[SimCameraDirector] No view is available for '" +
                            (_target ? _target->GetObject().GetName() : std::string("null")) +
                            "'. Is a Chase anchor authored?");
        return id;
    }
    return view->GetViewId();
}

// With no other view available in the current set, nothing changes and no event is raised.
void SimCameraDirector::Step(bool forward) {
    if (const Ref<SimCameraView> next = FindInCycle(GetIndexOf(_active), forward, true, true)) {
        SetViewInternal(next->GetViewId(), false);
    }
}

void SimCameraDirector::SetView(SimViewId id) { SetViewInternal(ResolveAvailable(id, true), false); }

void SimCameraDirector::SetViewInternal(SimViewId id, bool force) {
    const auto chosen = _byId.find(id);
    if (chosen == _byId.end() || (!force && _active && _active->GetViewId() == id)) {
        return;
    }
    if (_active) {
        _active->Deactivate();
    }
    _active = chosen->second;
    // While suspended only the choice is kept; Suspend(false) activates it later.
    if (!_suspended) {
        _active->Activate();
    }
    // Last, so that a listener asking for the current view gets the new one.
    OnViewChanged.Raise(id);
}

void SimCameraDirector::Recenter() {
    if (_active) {
        _active->Recenter();
    }
}

void SimCameraDirector::Suspend(bool on) {
    // A flag, not a count: one Suspend(false) ends any number of Suspend(true).
    if (_suspended == on) {
        return;
    }
    _suspended = on;
    if (_active && on) {
        _active->Deactivate();
    } else if (_active) {
        _active->Activate();
    }
}

void SimCameraDirector::SetActive(bool on) {
    if (_rig) {
        _rig->SetActive(on);
    }
}

} // namespace cameras
