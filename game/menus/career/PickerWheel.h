#pragma once
// PickerWheel: the prize wheel as it stands in the yard: it turns to the piece that was won, with lamps around it and a
// pointer that gives way to each brass line.

#include "engine/ui/Image.h"

namespace menus {

class PickerWheel : public engine::Component {
    COMPONENT(PickerWheel, Component)

public:
    // Fills `stage`, which is 980 x 960.
    static PickerWheel& Build(engine::SceneObject& stage);

    // Lands somewhere within that piece, away from its edges, and raises the event then.
    void TurnTo(int piece);
    bool IsSpinning() const { return _isSpinning; }
    engine::Event<> OnSpinEnd;

    engine::Ref<engine::SceneObject> wheelCircle; // what turns
    engine::Ref<engine::SceneObject> pointer;
    std::vector<engine::Ref<engine::Image>> lamps;
    FIELDS(wheelCircle, pointer, lamps)

private:
    void WhenDisabled();
    void EachFrame();
    void SetTurn(float turn);

    float _turn = 0.0f;  // degrees, counterclockwise
    float _flick = 0.0f; // of the pointer, 0..1
    bool _isSpinning = false;
};

} // namespace menus
