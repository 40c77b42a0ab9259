#include "engine/scene/Component.h"

#include "engine/core/Log.h"
#include "engine/scene/Lifecycle.h"

namespace engine {

const ComponentType& Component::GetStaticType() {
    static const ComponentType& type = []() -> const ComponentType& {
        static ComponentType made;
        made.name = "Component";
        made.fields.name = made.name;
        TypeInfo::Register(made);
        return made;
    }();
    return type;
}

void Component::SetEnabled(bool enabled) {
    if (_isEnabled == enabled) {
        return;
    }
    _isEnabled = enabled;
    if (!_object || !_object->IsActive() || !_isCreated) {
        return;
    }
    if (enabled) {
        Lifecycle::BeginCallsTo(*this);
    } else {
        Lifecycle::EndCallsTo(*this);
    }
}

bool Component::IsActiveAndEnabled() const { return _isEnabled && _object && _object->IsActive(); }

void Component::Destroy() { Lifecycle::DestroyAtEndOfFrame(*this); }

RoutineRef Component::StartRoutine(Routine routine) {
    if (!_object->IsActive()) {
        Log::Error(Describe() + ": a routine was not started, because the object is inactive");
        return {};
    }
    _hasRoutines = true;
    return Routines::Start(this, std::move(routine));
}

void Component::StopRoutine(RoutineRef routine) { Routines::Stop(routine); }

void Component::StopAllRoutines() {
    if (_hasRoutines) {
        _hasRoutines = false;
        Routines::StopAllOf(GetId());
    }
}

std::string Component::Describe() const {
    std::string text(GetType().name);
    if (_object) {
        text += " on " + _object->GetName();
    }
    return text;
}

std::string_view Component::GetDisplayName() const {
    return _object ? std::string_view(_object->GetName()) : GetType().name;
}

} // namespace engine
