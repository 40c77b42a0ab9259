#pragma once
// SafeAreaMechanism: keeps a panel where no notch and no rounded corner covers it, also after the phone was turned.

#include "engine/ui/Canvas.h"

namespace ui {

class SafeAreaMechanism : public engine::Component {
    COMPONENT(SafeAreaMechanism, Component)

public:
    engine::Ref<engine::RectTransform> SafeAreaRect; // the panel; its parent fills the screen
    FIELDS(SafeAreaRect)

    void ApplySafeArea();

private:
    void WhenStarted();
    void EachFrame();

    engine::Vector4 lastSafeArea; // pixels: its left, bottom, right and top edge
};

// Adds a panel to what fills the screen, for all that must not be covered.
engine::SceneObject& AddSafeArea(engine::SceneObject& parent);

} // namespace ui
