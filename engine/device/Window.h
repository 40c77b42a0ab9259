#pragma once
// Window: the screen that the player sees, and the events that come from it.

#include "engine/maths/Vector.h"

#include <string>

namespace engine {

struct WindowSettings {
    std::string title = "Bus Game";
    int width = 1280;
    int height = 720;
    bool isHeadless = false; // draws into memory only
    bool isFullScreen = false;
};

class Window {
public:
    // Throws std::runtime_error with one sentence when there is no display and headless wasn't asked for.
    static void Open(const WindowSettings& settings);
    static void Close();
    static bool IsOpen();
    static bool IsHeadless();

    static Vector2 GetSize(); // pixels; 1280 x 720 without a window
    static void SetSize(int width, int height);
    // What no notch or rounded corner covers: left, bottom, right, top in pixels.
    static Vector4 GetSafeArea();
    static void SetSafeArea(Vector4 area);

    static void SetVerticalSync(bool on);
    static void SetTargetFrameRate(int framesPerSecond); // 0 is as fast as the screen

    // Passes what happened since the last frame on to Input and World. False when the player closed the window.
    static bool PollEvents();
    static void ShowFrame();
};

} // namespace engine
