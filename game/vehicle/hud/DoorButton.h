#pragma once
// DoorButton: opens and closes the passenger doors, and shows them: its leaves stand as they do. Green is open, red
// asks to be closed. It flashes below an arrow while the doors must be used, and for a moment when they can't be.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace vehicle {

class DoorButton : public engine::Component {
    COMPONENT(DoorButton, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Button>;

    engine::Ref<engine::Image> _doorImgL;
    engine::Ref<engine::Image> _doorImgR;
    engine::Ref<engine::Image> _pointerArrow;
    FIELDS(_doorImgL, _doorImgR, _pointerArrow)

    void OnDoorUpdated(bool isOpen);
    void TriggerOpenDoorWarning(bool status);
    // Once closed, it needn't be any more.
    void TriggerCloseDoorWarning(bool status);
    // It was pressed and can't obey yet.
    void Refuse();

    bool IsFlashing() const { return _mustOpen || _mustClose || _refusalTime > 0.0f; }
    engine::Color GetDoorColor() const; // at rest

private:
    void EachLateFrame();

    bool _isDoorOpened = false;
    bool _mustOpen = false;
    bool _mustClose = false;
    float _refusalTime = 0.0f; // seconds that are left of it
    float _openShare = 0.0f;   // of the leaves
    float _flashTime = 0.0f;
};

// As one of the switches.
DoorButton& AddDoorButton(engine::SceneObject& parent, float size);

} // namespace vehicle
