#pragma once
// IInteractableV2: a spot that somebody on foot can use by walking up to it.

#include "engine/maths/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Sprite.h"

namespace facilities {

class IInteractableV2 {
public:
    virtual engine::Ref<engine::SceneObject> GetLookAtPoint() const = 0; // that he turns to; none is as he stands
    virtual engine::Vector3 GetWorldPosition() const = 0;
    virtual bool NeedsIntearactionButton() const = 0; // else he uses it as soon as he is there
    virtual engine::Ref<engine::Sprite> GetButtonSprite() const = 0;

    virtual void Interact() = 0;
    virtual void MovedAway() = 0;
    virtual void HasMovedInsideRadius() = 0;

    virtual float GetRadius() const = 0; // metres
    virtual bool IsActive() const = 0;

protected:
    ~IInteractableV2() = default;
};

} // namespace facilities
