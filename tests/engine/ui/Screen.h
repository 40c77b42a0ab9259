#pragma once
// A screen of 1920 x 1080 pixels with one canvas, on which 1 unit is 1 pixel.

#include "engine/World.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace engine {

class Screen : public testing::Test {
protected:
    Screen() {
        Window::SetSize(1920, 1080);
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
    }

    ~Screen() override { World::Clear(); }

    // A patch that takes pointers, with its middle at this pixel.
    static SceneObject& AddPatch(SceneObject& parent, std::string name, Vector2 center, Vector2 size) {
        SceneObject& patch = parent.AddChild(std::move(name));
        patch.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, size);
        patch.SetPosition({center.x, center.y, 0});
        patch.AddComponent<Graphic>();
        return patch;
    }

    static void Tap(Vector2 pixel) {
        Input::InjectTap(pixel);
        World::Step();
        World::Step();
    }

    // Moves a finger that is down, or brings one down, and makes a frame.
    static void Touch(int id, TouchPhase phase, Vector2 pixel) {
        Input::InjectTouch(id, phase, pixel);
        World::Step();
    }

    SceneObject* canvas;
};

} // namespace engine
