/*
 * Turns the window's safe area from pixels into anchors, at the start and again whenever the area
 * differs from the one kept in lastSafeArea.
 */
#include "game/ui/guards/SafeAreaMechanism.h"

#include "engine/device/Window.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(SafeAreaMechanism)

void SafeAreaMechanism::WhenStarted() {
    lastSafeArea = Window::GetSafeArea();
    ApplySafeArea();
}

void SafeAreaMechanism::EachFrame() {
    if (Window::GetSafeArea() != lastSafeArea) {
        lastSafeArea = Window::GetSafeArea();
        ApplySafeArea();
    }
}

void SafeAreaMechanism::ApplySafeArea() {
    if (SafeAreaRect) {
        const Vector2 screen = Window::GetSize();
        // Anchors are shares of the parent: a left edge at 100 pixels on a screen 2000 wide gives
        // 0.05.
        SafeAreaRect->SetAnchors({lastSafeArea.x / screen.x, lastSafeArea.y / screen.y},
                                 {lastSafeArea.z / screen.x, lastSafeArea.w / screen.y});
    }
}

SceneObject& AddSafeArea(SceneObject& parent) {
    SceneObject& panel = parent.AddChild("Safe Area");
    RectTransform& rect = panel.AddComponent<RectTransform>().Stretch();
    // Until this is set, ApplySafeArea does nothing.
    panel.AddComponent<SafeAreaMechanism>().SafeAreaRect = &rect;
    return panel;
}

} // namespace ui
