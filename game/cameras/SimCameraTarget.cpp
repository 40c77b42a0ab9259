#include "game/cameras/SimCameraTarget.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <optional>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimCameraAnchor)
COMPONENT_CODE(SimCameraTarget)

Ref<SceneObject> SimCameraAnchor::GetPoint() const { return _point ? _point : Ref<SceneObject>(&GetObject()); }

// --- Signals ---

ISimVehicleSignals& SimCameraTarget::GetSignals() {
    if (!_signals) {
        const Ref<ISimVehicleSignals> source = _signalSource.As<ISimVehicleSignals>();
        _signals = source ? source : Ref<ISimVehicleSignals>(&SimVehicleSignals::Null());
    }
    return *_signals;
}

void SimCameraTarget::SetSignals(Ref<ISimVehicleSignals> signals) {
    _signals = signals ? signals : Ref<ISimVehicleSignals>(&SimVehicleSignals::Null());
}

bool SimCameraTarget::TryClaimSignals(Ref<ISimVehicleSignals> candidate) {
    if (!candidate || _signalSource) {
        return candidate && candidate.GetId() == _signalSource.GetId();
    }
    _signals = candidate;
    return true;
}

void SimCameraTarget::EachFrame() {
    const bool isReverse = GetSignals().GetGear() < 0;
    if (isReverse == _reverseCandidate) {
        _reverseHeldFor += Time::GetDelta();
    } else {
        _reverseCandidate = isReverse;
        _reverseHeldFor = 0.0f;
    }
    if (_reverseHeldFor >= _reverseDwell) {
        _isReversing = _reverseCandidate;
    }
}

// --- Anchors ---

void SimCameraTarget::Refresh() {
    _anchors.clear();
    for (const Ref<SimCameraAnchor>& anchor : GetObject().GetComponentsInChildren<SimCameraAnchor>(true)) {
        _anchors.try_emplace(anchor->GetViewId(), anchor->GetPoint()); // the first of an id wins
    }
    for (const auto& [id, point] : _overrides) {
        if (point) {
            _anchors[id] = point;
        }
    }
    Measure();
    _resolved = true;
}

void SimCameraTarget::EnsureResolved() {
    if (!_resolved) {
        Refresh();
    }
}

bool SimCameraTarget::HasAnchor(SimViewId id) {
    EnsureResolved();
    return _anchors.contains(id);
}

Ref<SceneObject> SimCameraTarget::TryGetAnchor(SimViewId id) {
    EnsureResolved();
    const auto anchor = _anchors.find(id);
    if (anchor != _anchors.end() && anchor->second) {
        return anchor->second;
    }
    if (id != SimViewId::Chase || !_allowChaseFallback) {
        return {};
    }
    return _fallbackFollowPoint ? _fallbackFollowPoint : Ref<SceneObject>(&GetObject());
}

void SimCameraTarget::SetAnchor(SimViewId id, Ref<SceneObject> point) {
    EnsureResolved();
    if (!point) {
        _overrides.erase(id);
        Refresh();
        return;
    }
    _overrides[id] = point;
    _anchors[id] = point;
}

// --- Size ---

void SimCameraTarget::Measure() {
    if (_lengthOverride > 0.0f) {
        _length = _lengthOverride;
        _localBounds = {{}, {1.25f, 1.5f, _lengthOverride / 2.0f}};
        return;
    }
    std::optional<Bounds> box;
    Ref<MeshRenderer> largestRenderer;
    float largest = 0.0f;
    float secondLargest = 0.0f;
    for (const Ref<MeshRenderer>& renderer : GetObject().GetComponentsInChildren<MeshRenderer>()) {
        const bool isMeasured = (_measurementLayers >> renderer->GetObject().GetLayer() & 1u) != 0;
        const Bounds world = renderer->GetWorldBounds();
        if (!renderer->IsEnabled() || !isMeasured || world.GetSize().SquareLength() < 1e-6f) {
            continue;
        }
        const Bounds local = world.Transformed(GetObject().GetWorldToLocal());
        box = box.value_or(local);
        box->Encapsulate(local);
        const float extent = world.extents.Length();
        if (extent > largest) {
            secondLargest = largest;
            largest = extent;
            largestRenderer = renderer;
        } else {
            secondLargest = std::max(secondLargest, extent);
        }
    }
    _localBounds = box.value_or(Bounds{{}, {0.5f, 0.5f, 0.5f}});
    _length = _localBounds.extents.z * 2.0f;
    if (secondLargest > 0.01f && largest > secondLargest * 3.0f) {
        WarnOfGiant(largestRenderer->GetObject(), largest / secondLargest);
    }
}

void SimCameraTarget::WarnOfGiant(const SceneObject& giant, float ratio) const {
    foundation::GameDebug::LogWarning(Format(
        "[SimCameraTarget] '{0}' on layer '{1}' is {2:F1}× larger than anything else on '{3}', and has "
        "stretched the measured length to {4:F1} m. Exclude its layer via Measurement Layers, or set a Length "
        "Override.",
        giant.GetName(), static_cast<foundation::Layer>(giant.GetLayer()), ratio, GetObject().GetName(), _length));
}

} // namespace cameras
