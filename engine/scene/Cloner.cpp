#include "engine/scene/Cloner.h"

#include "engine/core/FrameBudget.h"
#include "engine/scene/Scene.h"

#include <ranges>

namespace engine {

Cloner::Cloner(const std::vector<SceneObject*>& originals) : _originals(originals.begin(), originals.end()) {
    for (const SceneObject* original : std::views::reverse(originals)) {
        _toMake.push_back({original, nullptr});
    }
}

bool Cloner::GoOn() {
    constexpr int pieceSize = 32; // some 20 microseconds: the clock is asked between two pieces
    for (const Ref<SceneObject>& original : _originals) {
        original.operator->(); // throws when it was destroyed meanwhile
    }
    FrameBudget::StartWatch();
    while (FrameBudget::HasTimeLeft()) {
        for (int i = 0; i < pieceSize; ++i) {
            if (!CopyNext()) {
                return true;
            }
        }
    }
    return false;
}

void Cloner::Finish() {
    while (CopyNext()) {
    }
}

bool Cloner::CopyNext() {
    if (!_toMake.empty()) {
        const ObjectPair next = _toMake.back();
        _toMake.pop_back();
        MakeObject(*next.original, next.parent);
        return true;
    }
    if (_filled < _components.size()) {
        const auto& [original, copy] = _components[_filled++];
        CopyFields(original->GetType().fields, static_cast<const Object*>(original), static_cast<Object*>(copy),
                   _counterparts);
        return true;
    }
    return false;
}

void Cloner::MakeObject(const SceneObject& original, SceneObject* parent) {
    std::unique_ptr<SceneObject> made = SceneObject::CreateDetached(original._name);
    SceneObject& copy = *made;
    copy._tag = original._tag;
    copy._layer = original._layer;
    copy._isActiveSelf = original._isActiveSelf;
    copy._localPosition = original._localPosition;
    copy._localRotation = original._localRotation;
    copy._localScale = original._localScale;
    copy._parent = parent;
    (parent ? parent->_children : _copies).push_back(std::move(made));
    Note(original, copy);

    copy._components.reserve(original._components.size());
    for (const auto& component : original._components) {
        if (component->_isBeingDestroyed) {
            continue;
        }
        std::unique_ptr<Component> twin(static_cast<Component*>(component->GetType().create().release()));
        twin->_object = &copy;
        twin->_isEnabled = component->_isEnabled;
        Note(*component, *twin);
        _components.push_back({component.get(), twin.get()});
        copy._components.push_back(std::move(twin));
    }
    copy._children.reserve(original._children.size());
    for (const auto& child : std::views::reverse(original._children)) {
        if (!child->_isBeingDestroyed) {
            _toMake.push_back({child.get(), &copy});
        }
    }
}

void Cloner::Note(const Object& original, Object& copy) {
    const auto shift = reinterpret_cast<std::intptr_t>(&copy) - reinterpret_cast<std::intptr_t>(&original);
    _counterparts.emplace(original.GetId(), Counterpart{&copy, shift});
}

SceneObject& Cloner::Place(std::unique_ptr<SceneObject> copy, SceneObject* parent, const Vector3* position,
                           const Quaternion* rotation) {
    SceneObject& placed = *copy;
    placed._name += "(Clone)";
    if (position) { // before it wakes: whoever does must find it in its place
        placed._localPosition = parent ? parent->InverseTransformPoint(*position) : *position;
        placed._localRotation = parent ? parent->GetRotation().Inverse() * *rotation : *rotation;
    }
    placed.Enter(parent ? parent->_scene : &Scenes::GetForNewObjects(), parent, std::move(copy), position != nullptr);
    return placed;
}

} // namespace engine
