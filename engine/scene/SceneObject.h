#pragma once
// SceneObject: a thing in the world with a name, a place in the tree, a pose and components.
//
//   SceneObject& gate = SceneObject::Create("Gate");       // in the active scene
//   SceneObject& wing = gate.AddChild("Wing");
//   Door& door = wing.AddComponent<Door>();                // its WhenCreated and WhenEnabled have run
//   SceneObject& copy = Instantiate(gate);                 // with references inside the tree pointing into the copy
//   copy.Destroy();                                        // at the end of the frame
//
// Searches go through the tree depth first, the object itself first, children and components in their order, and skip
// what is being destroyed. They find a class, a base class or an interface.

#include "engine/core/Object.h"
#include "engine/maths/Matrix4x4.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

class Scene;

class SceneObject final : public Object {
    friend class Component;
    friend class Scene;
    friend class Scenes;
    friend class Lifecycle;
    friend struct Cloner;

public:
    // A new object at the top of the active scene, or of the scene that is being built.
    static SceneObject& Create(std::string name);
    // A tree outside all scenes, whose components get no callbacks: what templates are made of.
    static std::unique_ptr<SceneObject> CreateDetached(std::string name);
    ~SceneObject() override;

    const std::string& GetName() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    std::string_view GetDisplayName() const override { return _name; }

    // "Bus/Body/Door", from the top of the scene.
    std::string GetPath() const;

    // 0..31; the table of layers is in engine/physics/Layers.h.
    int GetLayer() const { return _layer; }
    void SetLayer(int layer);
    void SetLayerOfTree(int layer);

    // A word that marks what the object is, as "Bus Stand". Empty for most.
    const std::string& GetTag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }

    // Removes the object with all below it at the end of the frame, or right now.
    void Destroy();
    void DestroyNow();
    bool IsBeingDestroyed() const;

    // --- Activity ---

    // The object's own switch, and whether all above it are switched on too.
    bool IsActiveSelf() const { return _isActiveSelf; }
    bool IsActive() const { return _isActive; }
    void SetActive(bool active);

    // --- Tree ---

    Scene* GetScene() const { return _scene; } // null for templates
    SceneObject* GetParent() const { return _parent; }
    SceneObject& GetRoot();
    bool IsChildOf(const SceneObject& ancestor) const; // also true for itself
    int GetDepth() const;                              // how many objects are above it

    SceneObject& AddChild(std::string name);
    // Moves the object below another one, or to the top of its scene; it becomes the last child. It keeps its place in
    // the world, or else its local pose. Throws std::invalid_argument for what can't be: below itself, a template's top
    // below anything, or a part of a template to the top.
    void SetParent(SceneObject* parent, bool keepWorldPose = true);

    int GetChildCount() const;
    SceneObject& GetChild(int index) const; // throws std::out_of_range
    std::vector<SceneObject*> GetChildren() const;
    // By name or path, as "Body/Door"; inactive ones too. Null when there is none.
    SceneObject* FindChild(std::string_view path) const;

    int GetSiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    // --- Components ---

    template <class T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(T::GetStaticType()));
    }

    Component& AddComponent(const ComponentType& type);

    template <class T>
    T& GetOrAddComponent() {
        const Ref<T> found = GetComponent<T>();
        return found ? *found : AddComponent<T>();
    }

    template <class T>
    Ref<T> GetComponent() const {
        for (const auto& component : _components) {
            if (T* match = component->_isBeingDestroyed ? nullptr : CastTo<T>(*component)) {
                return Ref<T>(match, component->GetId());
            }
        }
        return {};
    }

    template <class T>
    Ref<T> GetComponentInChildren(bool withInactive = false) const {
        Ref<T> found;
        VisitTree(withInactive, [&](const SceneObject& object) {
            found = object.GetComponent<T>();
            return !found;
        });
        return found;
    }

    template <class T>
    Ref<T> GetComponentInParents(bool withInactive = false) const {
        for (const SceneObject* object = this; object; object = object->_parent) {
            if (!withInactive && !object->_isActive) {
                continue;
            }
            if (Ref<T> found = object->GetComponent<T>()) {
                return found;
            }
        }
        return {};
    }

    template <class T>
    std::vector<Ref<T>> GetComponents() const {
        std::vector<Ref<T>> found;
        CollectComponents(found);
        return found;
    }

    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(bool withInactive = false) const {
        std::vector<Ref<T>> found;
        VisitTree(withInactive, [&](const SceneObject& object) {
            object.CollectComponents(found);
            return true;
        });
        return found;
    }

    const std::vector<std::unique_ptr<Component>>& GetAllComponents() const { return _components; }

    // Calls `visit` for this object and all below, depth first, until it returns false.
    template <class Visit>
    bool VisitTree(bool withInactive, Visit&& visit) const {
        if (_isBeingDestroyed || (!withInactive && !_isActive)) {
            return true;
        }
        if (!visit(*this)) {
            return false;
        }
        for (const auto& child : _children) {
            if (!child->VisitTree(withInactive, visit)) {
                return false;
            }
        }
        return true;
    }

    // --- Pose ---

    // In the world.
    Vector3 GetPosition() const { return GetLocalToWorld().GetPosition(); }
    Quaternion GetRotation() const;
    Vector3 GetEulerAngles() const { return GetRotation().ToEuler(); }
    Vector3 GetWorldScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    void SetPose(Vector3 position, Quaternion rotation);

    // Below its parent.
    Vector3 GetLocalPosition() const { return _localPosition; }
    Quaternion GetLocalRotation() const { return _localRotation; }
    Vector3 GetLocalEulerAngles() const { return _localRotation.ToEuler(); }
    Vector3 GetLocalScale() const { return _localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 scale);
    void SetLocalPose(Vector3 position, Quaternion rotation);
    void ResetLocalPose(); // at its parent, upright, in full size

    Vector3 GetRight() const { return GetRotation() * Vector3::Right(); }
    Vector3 GetUp() const { return GetRotation() * Vector3::Up(); }
    Vector3 GetForward() const { return GetRotation() * Vector3::Forward(); }
    void LookAt(Vector3 point, Vector3 up = Vector3::Up());

    const Matrix4x4& GetLocalToWorld() const;
    Matrix4x4 GetWorldToLocal() const { return GetLocalToWorld().Inverse(); }

    // Points move with the object, vectors turn and scale, directions only turn.
    Vector3 TransformPoint(Vector3 local) const { return GetLocalToWorld().TransformPoint(local); }
    Vector3 InverseTransformPoint(Vector3 world) const { return GetWorldToLocal().TransformPoint(world); }
    Vector3 TransformVector(Vector3 local) const { return GetLocalToWorld().TransformVector(local); }
    Vector3 InverseTransformVector(Vector3 world) const { return GetWorldToLocal().TransformVector(world); }
    Vector3 TransformDirection(Vector3 local) const { return GetRotation() * local; }
    Vector3 InverseTransformDirection(Vector3 world) const { return GetRotation().Inverse() * world; }

    // Changes whenever the world pose has changed since it was last read.
    std::uint32_t GetPoseVersion() const { return _poseVersion; }

    // Watched objects appear in TakeMoved after their world pose or their layer changed: physics follows them by it.
    void SetMovesWatched(bool watched);
    static std::vector<Ref<SceneObject>> TakeMoved();
    // Whether TakeMoved would give any. May be asked from any thread.
    static bool AreMovesWaiting();

private:
    explicit SceneObject(std::string name) : _name(std::move(name)) {}

    template <class T>
    static T* CastTo(Component& component);

    template <class T>
    void CollectComponents(std::vector<Ref<T>>& found) const {
        for (const auto& component : _components) {
            if (T* match = component->_isBeingDestroyed ? nullptr : CastTo<T>(*component)) {
                found.emplace_back(match, component->GetId());
            }
        }
    }

    std::vector<std::unique_ptr<SceneObject>>& GetSiblings() const;
    std::unique_ptr<SceneObject> LeaveParent();
    void Enter(Scene* scene, SceneObject* parent, std::unique_ptr<SceneObject> self, bool keepsPose);
    void SetSceneOfTree(Scene* scene);
    void MarkMoved();
    void UpdateActivity();
    void CollectActivityChanges(bool isParentActive, std::vector<Ref<Component>>& changed);
    static void BeginCallsInOrder(std::vector<Ref<Component>> components);
    static void EndCalls(const std::vector<Ref<Component>>& components);
    void NoticeChildrenChanged();
    void Remove(Component& component);
    void Kill();
    static void SendWhenDestroyed(const Ref<Component>& component);
    // Calls `visit` for this object and all below, also for what is inactive or being destroyed.
    template <class Visit>
    void VisitAll(const Visit& visit) {
        visit(*this);
        for (const auto& child : _children) {
            child->VisitAll(visit);
        }
    }

    std::string _name;
    std::string _tag;
    Scene* _scene = nullptr;
    SceneObject* _parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> _children;
    std::vector<std::unique_ptr<Component>> _components;

    Vector3 _localPosition;
    Quaternion _localRotation;
    Vector3 _localScale = Vector3::One();
    mutable Matrix4x4 _localToWorld;
    mutable Quaternion _rotation;
    std::uint32_t _poseVersion = 1;

    std::uint8_t _layer = 0;
    bool _isActiveSelf = true;
    bool _isActive = false;
    bool _isBeingDestroyed = false;
    bool _isGettingLastCalls = false;
    bool _areMovesWatched = false;
    mutable bool _isWorldPoseStale = true;
};

// Makes a copy of a template or of a live object, with all below it. References inside the tree point into the copy;
// listeners added while the game ran stay behind. The copy is named "... (Clone)", keeps the original's local pose, and
// its callbacks have run when this returns, unless it is inactive.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                         SceneObject* parent = nullptr);

// For a component of the original: gives the copy's.
template <class T>
    requires std::is_base_of_v<Component, T>
T& Instantiate(const T& original, SceneObject* parent = nullptr) {
    std::size_t index = 0;
    for (const auto& component : original.GetObject().GetAllComponents()) {
        if (component.get() == &original) {
            break;
        }
        index += !component->IsBeingDestroyed(); // such aren't copied
    }
    SceneObject& copy = Instantiate(original.GetObject(), parent);
    return static_cast<T&>(*copy.GetAllComponents()[index]);
}

// How far a class or interface lies behind the component that has it is worked out once for each pair and remembered.
template <class T>
T* SceneObject::CastTo(Component& component) {
    struct Distance {
        bool isKnown = false;
        bool isOne = false;
        std::ptrdiff_t bytes = 0;
    };

    static std::vector<Distance> distances;
    const std::size_t type = component.GetType().index;
    if (type >= distances.size()) {
        distances.resize(type + 64);
    }
    Distance& distance = distances[type];
    if (!distance.isKnown) {
        T* match = dynamic_cast<T*>(&component);
        distance.isKnown = true;
        distance.isOne = match != nullptr;
        distance.bytes = match ? reinterpret_cast<char*>(match) - reinterpret_cast<char*>(&component) : 0;
    }
    return distance.isOne ? reinterpret_cast<T*>(reinterpret_cast<char*>(&component) + distance.bytes) : nullptr;
}

template <class T>
Ref<T> Component::GetComponent() const {
    return _object->GetComponent<T>();
}

template <class T>
Ref<T> Component::GetComponentInChildren(bool withInactive) const {
    return _object->GetComponentInChildren<T>(withInactive);
}

template <class T>
Ref<T> Component::GetComponentInParents(bool withInactive) const {
    return _object->GetComponentInParents<T>(withInactive);
}

template <class... Required>
void ComponentAccess::AddMissing(SceneObject& object, ComponentList<Required...>) {
    (object.GetOrAddComponent<Required>(), ...);
}

} // namespace engine
