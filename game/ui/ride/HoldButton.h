#pragma once
// HoldButton: a button that does something else when it is held. A ring fills meanwhile; a player who lets go earlier
// has only tapped it. Its keys do as a finger would: nothing while something lies over it.
//
//   HoldButton& hold = ui::AddHold(viewButton, RideKey::View);
//   hold.OnHeld.Add(this, &Film::Begin);

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/ride/RideKeys.h"

namespace ui {

class HoldButton : public engine::Component {
    COMPONENT(HoldButton, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Button>;

    float holdSeconds = 5.0f;
    engine::Key key = engine::Key::None;
    std::optional<engine::GamepadButton> button;
    engine::Ref<engine::Image> ring;
    FIELDS(holdSeconds, key, button, ring)

    engine::Event<> OnHeld;
    engine::Event<float> OnHoldProgress; // 0..1

    bool IsHoldEnabled() const { return _holdEnabled; }
    void SetHoldEnabled(bool isEnabled);
    void CancelHold();

private:
    void WhenDisabled() { CancelHold(); }
    void WhenPointerLeft(engine::PointerEvent& event);
    void EachFrame();
    bool IsKeyHeld() const;
    void FollowKeys();
    void SetProgress(float share);

    bool _holdEnabled = true;
    bool _isKeyDown = false;  // since it could be pressed
    bool _hasLeft = false;    // the finger slid off
    bool _isConsumed = false; // by this press
    double _pressedAt = -1.0; // on the unscaled clock; below 0 while nobody presses
    float _progress = 0.0f;
};

HoldButton& AddHold(engine::Button& button, RideKey id);

} // namespace ui
