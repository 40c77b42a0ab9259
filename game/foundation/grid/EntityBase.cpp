/*
 * Keeps a component registered in the grid between enabling and disabling, and lets a plain scene
 * object stand there.
 */
#include "game/foundation/grid/EntityBase.h"

#include "game/foundation/grid/GridData.h"

namespace foundation {

COMPONENT_CODE(EntityBase)

void EntityBase::WhenEnabled() { GridData::RegisterEntity(this); }

void EntityBase::WhenDisabled() { GridData::UnregisterEntity(this); }

// The id is copied, so that unregistering still finds the entry once the object is gone.
TransformGridEntity::TransformGridEntity(engine::SceneObject& object, GridEntityType type)
    : _object(&object), _id(object.GetInstanceId()), _type(type), _last(object.GetPosition()) {}

engine::Vector3 TransformGridEntity::GetWorldPosition() const {
    if (_object) {
        _last = _object->GetPosition();
    }
    return _last;
}

} // namespace foundation
