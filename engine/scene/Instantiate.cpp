// Copies trees of scene objects.

#include "engine/core/Fields.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// First the whole new tree is made without callbacks, then the fields are copied, as they may refer to any part of it.
struct Cloner {
    Counterparts counterparts;

    void Note(Object& original, Object& copy) {
        const auto shift = reinterpret_cast<std::intptr_t>(&copy) - reinterpret_cast<std::intptr_t>(&original);
        counterparts.emplace(original.GetId(), Counterpart{&copy, shift});
    }

    std::unique_ptr<SceneObject> MakeTree(const SceneObject& original) {
        std::unique_ptr<SceneObject> copy = SceneObject::CreateDetached(original._name);
        copy->_tag = original._tag;
        copy->_layer = original._layer;
        copy->_isActiveSelf = original._isActiveSelf;
        copy->_localPosition = original._localPosition;
        copy->_localRotation = original._localRotation;
        copy->_localScale = original._localScale;
        Note(const_cast<SceneObject&>(original), *copy);

        copy->_components.reserve(original._components.size());
        for (const auto& component : original._components) {
            if (component->_isBeingDestroyed) {
                continue;
            }
            std::unique_ptr<Component> twin(static_cast<Component*>(component->GetType().create().release()));
            twin->_object = copy.get();
            twin->_isEnabled = component->_isEnabled;
            Note(*component, *twin);
            copy->_components.push_back(std::move(twin));
        }
        copy->_children.reserve(original._children.size());
        for (const auto& child : original._children) {
            if (!child->_isBeingDestroyed) {
                copy->_children.push_back(MakeTree(*child));
                copy->_children.back()->_parent = copy.get();
            }
        }
        return copy;
    }

    void CopyFieldsOfTree(const SceneObject& original) const {
        for (const auto& component : original._components) {
            if (!component->_isBeingDestroyed) {
                const Object* source = component.get();
                Object* target = counterparts.at(component->GetId()).object;
                CopyFields(component->GetType().fields, source, target, counterparts);
            }
        }
        for (const auto& child : original._children) {
            if (!child->_isBeingDestroyed) {
                CopyFieldsOfTree(*child);
            }
        }
    }

    static SceneObject& Clone(const SceneObject& original, SceneObject* parent, const Vector3* position,
                              const Quaternion* rotation) {
        Cloner cloner;
        std::unique_ptr<SceneObject> tree = cloner.MakeTree(original);
        cloner.CopyFieldsOfTree(original);
        SceneObject& copy = *tree;
        copy._name += "(Clone)";
        if (position) { // before it wakes: whoever does must find it in its place
            copy._localPosition = parent ? parent->InverseTransformPoint(*position) : *position;
            copy._localRotation = parent ? parent->GetRotation().Inverse() * *rotation : *rotation;
        }
        copy.Enter(parent ? parent->_scene : &Scenes::GetForNewObjects(), parent, std::move(tree), position != nullptr);
        return copy;
    }
};

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent) {
    return Cloner::Clone(original, parent, nullptr, nullptr);
}

SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent) {
    return Cloner::Clone(original, parent, &position, &rotation);
}

} // namespace engine
