#pragma once
// Cloner: copies trees of scene objects, at once or spread over frames.

#include "engine/core/Fields.h"
#include "engine/scene/SceneObject.h"

#include <memory>
#include <vector>

namespace engine {

// First the whole new trees are made without callbacks, then the fields are copied, as they may refer to any part of
// them.
struct Cloner {
    explicit Cloner(const std::vector<SceneObject*>& originals);

    // Goes on until all is copied, or until the frame's budget is used up. Returns whether all is. Between two calls
    // the originals may only be read.
    bool GoOn();
    bool IsWhole() const { return _toMake.empty() && _filled == _components.size(); }
    void Finish();

    // The copies, in the order of their originals, outside all scenes.
    std::vector<std::unique_ptr<SceneObject>> Take() { return std::move(_copies); }

    // Brings a copy into the world, where it wakes. Position and rotation are meant there; without them the copy keeps
    // its local pose.
    static SceneObject& Place(std::unique_ptr<SceneObject> copy, SceneObject* parent, const Vector3* position,
                              const Quaternion* rotation);

private:
    struct ObjectPair {
        const SceneObject* original;
        SceneObject* parent; // of the copy; null at the top
    };
    struct ComponentPair {
        const Component* original;
        Component* copy;
    };

    bool CopyNext();
    void MakeObject(const SceneObject& original, SceneObject* parent);
    void Note(const Object& original, Object& copy);

    std::vector<Ref<SceneObject>> _originals;
    std::vector<std::unique_ptr<SceneObject>> _copies;
    std::vector<ObjectPair> _toMake; // the next one last
    std::vector<ComponentPair> _components;
    std::size_t _filled = 0; // components whose fields were copied
    Counterparts _counterparts;
};

} // namespace engine
