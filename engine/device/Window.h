#pragma once
// Window: the screen that the player sees, and the events that come from it.
//
// Without one, pictures are drawn all the same: the graphics card is then opened at the first need, and the game counts
// as played on a screen of 1280 x 720 pixels.

#include "engine/maths/Vector.h"

#include <string>

union SDL_Event;
struct SDL_Window;

namespace engine {

struct WindowSettings {
    std::string title = "Bus Game";
    int width = 1280;
    int height = 720;
    bool isHeadless = false; // draws into memory only
    bool isFullScreen = false;
    bool wantsSmallProfile = false; // OpenGL ES as on phones; taken anyway where there is nothing else
};

class Window {
public:
    // Throws std::runtime_error with one sentence when there is no display and headless wasn't asked for.
    static void Open(const WindowSettings& settings);
    // Ends all drawing: what stands on the graphics card is gone with it.
    static void Close();
    static bool IsOpen();
    static bool IsHeadless(); // also without a window

    static Vector2 GetSize(); // pixels
    static void SetSize(int width, int height);
    // What no notch or rounded corner covers: left, bottom, right, top in pixels.
    static Vector4 GetSafeArea();
    static void SetSafeArea(Vector4 area);

    static void SetVerticalSync(bool on);
    static bool HasVerticalSync();
    static void SetTargetFrameRate(int framesPerSecond); // 0 is as fast as the screen

    // A second way to the graphics card, for another thread that draws into textures: it shares them with the window.
    // None where the system allows no second one. Opened on the main thread.
    class SideContext {
    public:
        explicit operator bool() const { return _context != nullptr; }
        bool Use() const; // once, on the thread; false when the system refuses

    private:
        friend class Window;
        SDL_Window* _window = nullptr;
        void* _context = nullptr;
    };
    static SideContext OpenSideContext();

    // The next event that waits; false when there is none. While the window is hidden it waits for one.
    static bool TakeEvent(SDL_Event& event);
    // Shows what was drawn, and waits for the next frame's time. Where the processor draws, and it is time already, the
    // game goes on instead while other cores fill in the pixels: the next frame shows them before it draws.
    static void ShowFrame();

private:
    friend class Renderer;

    static void ShowFinished();

    // While a picture of another size is taken, the game believes in a screen of that size.
    static void PretendSize(Vector2 size); // zero ends it
};

} // namespace engine
