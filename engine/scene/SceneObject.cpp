/*
 * Keeps a tree in which parents own their children and objects own their components, and tells
 * components when that tree changes. Switching, reparenting and destroying hold Refs across the
 * callbacks they set off, because a callback may destroy the very objects at work. Activity flags
 * are settled for a whole tree before its components hear of it. World poses are worked out
 * lazily: a move marks the tree below as stale, and the next read brings the parents up to date
 * first, then fills the cache, on a worker thread too. Watched objects are handed to MovedObjects,
 * where TakeMoved collects them.
 */
#include "engine/scene/SceneObject.h"

#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/MovedObjects.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <functional>
#include <stdexcept>
#include <thread>

namespace engine {

// --- Making and removing ---

SceneObject& SceneObject::Create(std::string name) { return Scenes::GetForNewObjects().AddObject(std::move(name)); }

std::unique_ptr<SceneObject> SceneObject::CreateDetached(std::string name) {
    // The constructor is private, so std::make_unique can't reach it.
    return std::unique_ptr<SceneObject>(new SceneObject(std::move(name)));
}

// Members go in reverse order of declaration, so an object's own components are destroyed before
// its children.
SceneObject::~SceneObject() = default;

std::string SceneObject::GetPath() const { return _parent ? _parent->GetPath() + "/" + _name : _name; }

void SceneObject::SetLayer(int layer) {
    if (const auto chosen = static_cast<std::uint8_t>(layer); _layer != chosen) {
        _layer = chosen;
        MovedObjects::layerChanges.fetch_add(1, std::memory_order_relaxed);
    }
    if (_areMovesWatched) {
        MovedObjects::Add(*this);
    }
}

void SceneObject::SetLayerOfTree(int layer) {
    SetLayer(layer);
    for (const auto& child : _children) {
        child->SetLayerOfTree(layer);
    }
}

void SceneObject::Destroy() { Lifecycle::DestroyAtEndOfFrame(*this); }

// Kill sets _isGettingLastCalls only on the object it was called for, so what lies below learns of
// it by this walk up. Searches test only _isBeingDestroyed, and so still find the tree while its
// last callbacks run.
bool SceneObject::IsBeingDestroyed() const {
    for (const SceneObject* object = this; object; object = object->_parent) {
        if (object->_isBeingDestroyed || object->_isGettingLastCalls) {
            return true;
        }
    }
    return false;
}

void SceneObject::DestroyNow() { Kill(); }

void SceneObject::SendWhenDestroyed(const Ref<Component>& component) {
    // The exchange comes last, so a component that was not created yet isn't marked as ended, and
    // one that has ended is not told twice.
    if (!component || !component->_isCreated || std::exchange(component->_isEnded, true)) {
        return;
    }
    if (const auto whenDestroyed = component->GetType().callbacks.WhenDestroyed) {
        Lifecycle::Call(*component, "WhenDestroyed", whenDestroyed);
    }
}

// The order matters: switch off, send the last callbacks while the tree is still whole, mark all
// as gone, unlink, and only then destroy.
void SceneObject::Kill() {
    MainThread::Need("destroying an object");
    if (std::exchange(_isGettingLastCalls, true)) {
        return; // asked for by one of them
    }
    const Ref<SceneObject> alive(this);
    SetActive(false);
    // Refs are gathered before the callbacks run, as these may add or remove components and
    // children while a direct walk would be under way.
    std::vector<Ref<Component>> components;
    if (alive) {
        VisitAll([&components](SceneObject& object) {
            for (const auto& component : object._components) {
                components.emplace_back(component.get());
            }
        });
    }
    EndCalls(components); // when one of a switch's own WhenDisabled asks for this, the others still wait for theirs
    for (const Ref<Component>& component : components) {
        SendWhenDestroyed(component);
    }
    // From here on members are used again, which needs the object to be still there.
    if (!alive) {
        return; // they have destroyed what it stood in
    }

    VisitAll([](SceneObject& object) { // all of the tree reads as gone before the first destructor runs
        object.MarkGone();
        for (const auto& component : object._components) {
            component->MarkGone();
        }
    });
    // LeaveParent clears _parent, so it is kept here for the notice.
    SceneObject* parent = _parent;
    // Holds the tree until this function returns, so the destructors run after the parent has been
    // told. It is null for the top of a template, which stays with its owner.
    const std::unique_ptr<SceneObject> self = LeaveParent();
    if (parent) {
        parent->NoticeChildrenChanged();
    }
}

// --- Activity ---

void SceneObject::SetActive(bool active) {
    // A callback of a dying object can't switch it on again, but switching off still works.
    if (_isActiveSelf != active && !(active && _isGettingLastCalls)) {
        _isActiveSelf = active;
        UpdateActivity();
    }
}

void SceneObject::UpdateActivity() {
    MainThread::Need("switching an object on or off");
    // An object at the top follows its scene and is active only while that stands. A detached one
    // has neither parent nor scene, so it stays inactive.
    const bool isParentActive = _parent ? _parent->_isActive : _scene && _scene->_isStanding;
    std::vector<Ref<Component>> changed;
    const bool wasActive = _isActive;
    // Sets the flags of the whole tree before the first callback, so callbacks see the final
    // state. All changes go the same way as this object's, so one list is enough.
    CollectActivityChanges(isParentActive, changed);
    if (wasActive == _isActive) {
        return;
    }

    if (_isActive) {
        BeginCallsInOrder(std::move(changed));
    } else {
        EndCalls(changed);
    }
}

void SceneObject::BeginCallsInOrder(std::vector<Ref<Component>> components) {
    // Lower orders come first, and equal ones keep their tree order: 0, -10, 0 becomes -10, 0, 0
    // with both zeros as they were.
    std::ranges::stable_sort(components, {},
                             [](const Ref<Component>& component) { return component->GetType().executionOrder; });
    for (const Ref<Component>& component : components) {
        // An earlier callback in this loop may have destroyed this component or switched its
        // object off.
        if (component && component->GetObject()._isActive) {
            Lifecycle::BeginCallsTo(*component);
        }
    }
}

void SceneObject::EndCalls(const std::vector<Ref<Component>>& components) {
    for (const Ref<Component>& component : components) {
        // Skips what a callback has destroyed, and what it has switched on again in the meantime.
        if (component && !component->GetObject()._isActive) {
            component->StopAllRoutines();
            Lifecycle::EndCallsTo(*component);
        }
    }
}

void SceneObject::CollectActivityChanges(bool isParentActive, std::vector<Ref<Component>>& changed) {
    const bool isActive = isParentActive && _isActiveSelf;
    // Activity below depends on this flag and the children's own switches, so if it stays the
    // same, nothing below changes. A child that was switched off itself therefore gets no second
    // call when its parent goes off.
    if (isActive == _isActive) {
        return;
    }
    _isActive = isActive;
    for (const auto& component : _components) {
        changed.emplace_back(component.get());
    }
    for (const auto& child : _children) {
        child->CollectActivityChanges(isActive, changed);
    }
}

// --- Tree ---

SceneObject& SceneObject::GetRoot() {
    SceneObject* object = this;
    while (object->_parent) {
        object = object->_parent;
    }
    return *object;
}

bool SceneObject::IsChildOf(const SceneObject& ancestor) const {
    for (const SceneObject* object = this; object; object = object->_parent) {
        if (object == &ancestor) {
            return true;
        }
    }
    return false;
}

int SceneObject::GetDepth() const {
    int depth = 0;
    for (const SceneObject* above = _parent; above; above = above->_parent) {
        ++depth;
    }
    return depth;
}

SceneObject& SceneObject::AddChild(std::string name) {
    std::unique_ptr<SceneObject> child = CreateDetached(std::move(name));
    SceneObject& added = *child;
    // Set before Enter, whose callbacks to the parent could otherwise see the child on layer 0.
    added._layer = _layer;
    Enter(_scene, this, std::move(child), false);
    return added;
}

// Needs a parent or a scene; callers rule out the top of a template first.
std::vector<std::unique_ptr<SceneObject>>& SceneObject::GetSiblings() const {
    return _parent ? _parent->_children : _scene->_roots;
}

// Hands ownership to the caller, who must keep the result, or the whole tree is destroyed. _scene
// is left as it was, and SetParent relies on that.
std::unique_ptr<SceneObject> SceneObject::LeaveParent() {
    if (!_parent && !_scene) {
        return nullptr; // the top of a template belongs to whoever made it
    }
    auto& siblings = GetSiblings();
    const auto place = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
    // Moved out before the erase, which would otherwise delete this object.
    std::unique_ptr<SceneObject> self = std::move(*place);
    siblings.erase(place);
    _parent = nullptr;
    return self;
}

// Puts a tree below `parent`, or at the top of `scene`, as the last one. It wakes if it can be active there.
void SceneObject::Enter(Scene* scene, SceneObject* parent, std::unique_ptr<SceneObject> self, bool keepsPose) {
    MainThread::Need("adding to a scene");
    SceneObject& object = *self;
    const Ref<SceneObject> alive(&object);
    // Parent and scene must be set before GetSiblings, which picks the list by them.
    object._parent = parent;
    object.SetSceneOfTree(scene);
    object.GetSiblings().push_back(std::move(self));
    object.MarkMoved();
    for (const auto& component : object._components) {
        component->HandleNewParent(keepsPose);
    }
    if (parent) {
        parent->NoticeChildrenChanged();
    }
    // The callbacks above may have destroyed the object.
    if (alive) {
        object.UpdateActivity();
    }
}

void SceneObject::SetSceneOfTree(Scene* scene) {
    // A tree shares one scene throughout, so a match at its top settles it for all below.
    if (_scene == scene) {
        return;
    }
    _scene = scene;
    for (const auto& child : _children) {
        child->SetSceneOfTree(scene);
    }
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPose) {
    if (parent == _parent) {
        return;
    }
    // A loop in the tree would make the walks up through _parent endless.
    if (parent && parent->IsChildOf(*this)) {
        throw std::invalid_argument(GetPath() + " can't be put below itself");
    }
    // A part of a template may still move from one parent to another; only its top, or a move to
    // the top, is refused.
    if (!_scene && (!_parent || !parent)) {
        throw std::invalid_argument(GetPath() + " is part of a template: copy it with Instantiate");
    }
    // Read while the old parent is still linked. This also leaves the pose fresh, so that
    // MarkMoved in Enter takes effect and watchers hear of the move.
    const Vector3 position = GetPosition();
    const Quaternion rotation = GetRotation();
    const Vector3 scale = GetWorldScale();

    // Callbacks in Enter may destroy the old parent before it is told.
    const Ref<SceneObject> oldParent(_parent);
    std::unique_ptr<SceneObject> self = LeaveParent();
    if (keepWorldPose) {
        // A world scale of 2 below a parent of 4 gives 0.5. Below a parent flattened to 0 no scale
        // would fit, so 0 stands in for a division by zero.
        const auto perAxis = [](float world, float above) { return above == 0.0f ? 0.0f : world / above; };
        const Vector3 above = parent ? parent->GetWorldScale() : Vector3::One();
        _localPosition = parent ? parent->InverseTransformPoint(position) : position;
        _localRotation = parent ? parent->GetRotation().Inverse() * rotation : rotation;
        _localScale = {perAxis(scale.x, above.x), perAxis(scale.y, above.y), perAxis(scale.z, above.z)};
    }
    Enter(parent ? parent->_scene : _scene, parent, std::move(self), keepWorldPose);
    if (oldParent) {
        oldParent->NoticeChildrenChanged();
    }
}

int SceneObject::GetChildCount() const {
    return static_cast<int>(
        std::ranges::count_if(_children, [](const auto& child) { return !child->_isBeingDestroyed; }));
}

SceneObject& SceneObject::GetChild(int index) const {
    for (const auto& child : _children) {
        // The index goes down only for living children: with A, a dying B and C, index 1 gives C.
        // A negative or too large one ends at the throw.
        if (!child->_isBeingDestroyed && index-- == 0) {
            return *child;
        }
    }
    throw std::out_of_range(GetPath() + " has no such child");
}

std::vector<SceneObject*> SceneObject::GetChildren() const {
    std::vector<SceneObject*> children;
    children.reserve(_children.size());
    for (const auto& child : _children) {
        if (!child->_isBeingDestroyed) {
            children.push_back(child.get());
        }
    }
    return children;
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (const auto& child : _children) {
        if (child->_isBeingDestroyed || child->_name != name) {
            continue;
        }
        if (slash == std::string_view::npos) {
            return child.get();
        }
        // Siblings may share a name: if the first "Body" has no "Door", the search for "Body/Door"
        // goes on with the next "Body".
        if (SceneObject* found = child->FindChild(path.substr(slash + 1))) {
            return found;
        }
    }
    return nullptr;
}

int SceneObject::GetSiblingIndex() const {
    if (!_parent && !_scene) {
        return 0;
    }
    int index = 0;
    for (const auto& sibling : GetSiblings()) {
        if (sibling.get() == this) {
            break;
        }
        index += !sibling->_isBeingDestroyed;
    }
    return index;
}

void SceneObject::SetSiblingIndex(int index) {
    if (!_parent && !_scene) {
        return;
    }
    auto& siblings = GetSiblings();
    const auto own = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
    std::unique_ptr<SceneObject> self = std::move(*own);
    siblings.erase(own);
    auto place = siblings.begin();
    // The object is out of the list by now, so the index counts the others, without dying ones.
    // Among A, B and C, index 2 lands before C; zero or less puts it first, and too large a number
    // last.
    for (; place != siblings.end() && index > 0; ++place) {
        index -= !(*place)->_isBeingDestroyed;
    }
    siblings.insert(place, std::move(self));
    if (_parent) {
        _parent->NoticeChildrenChanged();
    }
}

void SceneObject::SetAsLastSibling() { SetSiblingIndex(std::numeric_limits<int>::max()); }

void SceneObject::NoticeChildrenChanged() {
    for (const auto& component : _components) {
        // Looks for a listener first, so objects without one are spared the Send. The return after
        // it is needed, as callbacks may change the list this loop walks.
        if (component->_isOn && component->GetType().callbacks.WhenChildrenChanged) {
            Lifecycle::Send(*this, "WhenChildrenChanged", &Callbacks::WhenChildrenChanged);
            return;
        }
    }
}

// --- Components ---

Component& SceneObject::AddComponent(const ComponentType& type) {
    MainThread::Need("adding a component");
    if (!type.create) {
        throw std::invalid_argument(std::string(type.name) + " is only a base and can't be added");
    }
    // Checked before the required components are added, so a refusal leaves the object unchanged.
    // Derived types count as the same one, dying components don't.
    if (type.isOnePerObject) {
        for (const auto& component : _components) {
            if (!component->_isBeingDestroyed && component->GetType().IsA(type)) {
                throw std::invalid_argument(GetPath() + " already has a " + std::string(type.name));
            }
        }
    }
    // Required components go in first, so on an active object their callbacks run before this
    // one's.
    if (type.addRequired) {
        type.addRequired(*this);
    }
    std::unique_ptr<Component> made(static_cast<Component*>(type.create().release()));
    Component& component = *made;
    component._object = this;
    // Stored before its first callbacks, so that these can already find it through the object. On
    // an inactive object they wait until UpdateActivity switches it on.
    _components.push_back(std::move(made));
    component.HandleNewParent(false);
    if (_isActive) {
        Lifecycle::BeginCallsTo(component);
    }
    return component;
}

void SceneObject::Remove(Component& component) {
    const Ref<Component> alive(&component);
    component.StopAllRoutines();
    Lifecycle::EndCallsTo(component);
    SendWhenDestroyed(alive);
    if (!alive) {
        return; // its last callbacks have destroyed the object
    }
    component.MarkGone();
    const auto place = std::ranges::find(_components, &component, &std::unique_ptr<Component>::get);
    // Taken out of the list first and destroyed on return, so its destructor runs when _components
    // is in order again.
    const std::unique_ptr<Component> gone = std::move(*place);
    _components.erase(place);
}

// --- Pose ---

void SceneObject::MarkMoved() {
    // Holds because reading a pose refreshes all parents first: nothing fresh can lie below
    // something stale.
    if (_isWorldPoseStale) {
        return; // so is all below, and whoever watches it knows
    }
    _isWorldPoseStale = true;
    // Rises once for a run of moves without a read between them: three moves in a row add 1.
    ++_poseVersion;
    if (_areMovesWatched) {
        MovedObjects::Add(*this);
    }
    for (const auto& child : _children) {
        child->MarkMoved();
    }
}

namespace {

// Held by whoever works out the pose of an object. Some objects share one.
class PoseLock {
public:
    // Spreads objects over the flags by address: a hash of 65600 gives 1025 after the division,
    // and 1025 % 256 picks flag 1.
    explicit PoseLock(const SceneObject& object) : _flag(flags[std::hash<const SceneObject*>()(&object) / 64 % count]) {
        while (_flag.test_and_set(std::memory_order_acquire)) {
            std::this_thread::yield();
        }
    }
    ~PoseLock() { _flag.clear(std::memory_order_release); }
    PoseLock(const PoseLock&) = delete;
    PoseLock& operator=(const PoseLock&) = delete;

private:
    static constexpr std::size_t count = 256;
    static inline std::array<std::atomic_flag, count> flags;

    std::atomic_flag& _flag;
};

} // namespace

const Matrix4x4& SceneObject::GetLocalToWorld() const {
    // Several workers may find it stale at once: one works it out, and the others wait for it.
    const auto workOut = [this] {
        // Must come before the lock. The parent may share this object's flag, and a thread that
        // already holds it would wait for itself forever.
        const Matrix4x4* above = _parent ? &_parent->GetLocalToWorld() : nullptr;
        const PoseLock lock(*this);
        // Asked again under the lock, since another thread may have finished the work while this
        // one waited.
        if (const std::atomic_ref isStale(_isWorldPoseStale); isStale.load(std::memory_order_relaxed)) {
            const Matrix4x4 local = Matrix4x4::Trs(_localPosition, _localRotation, _localScale);
            _localToWorld = above ? *above * local : local;
            // Kept apart from the matrix, where scale and skew are mixed in. The parent's
            // _rotation is current, as its GetLocalToWorld has just run. Normalizing keeps
            // rounding errors from growing down the tree.
            _rotation = above ? (_parent->_rotation * _localRotation).Normalized() : _localRotation;
            // Stored last, with release: whoever reads false with acquire below also sees the
            // finished matrix and rotation.
            isStale.store(false, std::memory_order_release);
        }
    };
    if (std::atomic_ref(_isWorldPoseStale).load(std::memory_order_acquire)) {
        [[clang::noinline]] workOut(); // hardly ever: kept out of the way of all who only ask
    }
    return _localToWorld;
}

Quaternion SceneObject::GetRotation() const {
    // Called for its effect: it brings _rotation up to date.
    GetLocalToWorld();
    return _rotation;
}

Vector3 SceneObject::GetWorldScale() const {
    // What is left of the matrix without the rotation, as a skewed parent's child has no exact scale.
    const Matrix4x4& matrix = GetLocalToWorld();
    const Quaternion back = _rotation.Inverse();
    // With the rotation undone, each axis column keeps its scale on its own axis, sign included:
    // one scaled by -2 along x gives x = -2.
    return {(back * matrix.GetColumn(0)).x, (back * matrix.GetColumn(1)).y, (back * matrix.GetColumn(2)).z};
}

void SceneObject::SetLocalPose(Vector3 position, Quaternion rotation) {
    MainThread::Need("moving an object");
    _localPosition = position;
    _localRotation = rotation.Normalized();
    MarkMoved();
}

void SceneObject::SetLocalPosition(Vector3 position) { SetLocalPose(position, _localRotation); }
void SceneObject::SetLocalRotation(Quaternion rotation) { SetLocalPose(_localPosition, rotation); }

void SceneObject::SetLocalScale(Vector3 scale) {
    MainThread::Need("scaling an object");
    _localScale = scale;
    MarkMoved();
}

void SceneObject::ResetLocalPose() {
    // Set without a MarkMoved of its own, as SetLocalPose does that for both.
    _localScale = Vector3::One();
    SetLocalPose(Vector3::Zero(), Quaternion::Identity());
}

void SceneObject::SetPose(Vector3 position, Quaternion rotation) {
    if (_parent) {
        // World rotation is the parent's times the local one, so the parent's inverse goes on the
        // left. Below an unturned, unscaled parent at (10, 0, 0), a world position of (12, 0, 0)
        // becomes (2, 0, 0).
        SetLocalPose(_parent->InverseTransformPoint(position), _parent->GetRotation().Inverse() * rotation);
    } else {
        SetLocalPose(position, rotation);
    }
}

void SceneObject::SetPosition(Vector3 position) {
    SetLocalPosition(_parent ? _parent->InverseTransformPoint(position) : position);
}

void SceneObject::SetRotation(Quaternion rotation) {
    SetLocalRotation(_parent ? _parent->GetRotation().Inverse() * rotation : rotation);
}

void SceneObject::LookAt(Vector3 point, Vector3 up) {
    const Vector3 way = point - GetPosition();
    // A point at the object's own position gives no direction, so the rotation stays as it is.
    if (way.SquareLength() > 0.0f) {
        SetRotation(Quaternion::LookRotation(way, up));
    }
}

void SceneObject::SetMovesWatched(bool watched) {
    _areMovesWatched = watched;
    if (watched) {
        GetLocalToWorld(); // a stale pose would hide the next move
        // Added at once, so the first TakeMoved reports it even if it has not moved since.
        MovedObjects::Add(*this);
    }
}

std::vector<Ref<SceneObject>> SceneObject::TakeMoved() { return MovedObjects::Take(); }
bool SceneObject::AreMovesWaiting() { return MovedObjects::AreWaiting(); }

} // namespace engine
