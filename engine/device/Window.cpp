#include "engine/device/Window.h"

#include "engine/core/FrameTimer.h"
#include "engine/core/Guarded.h"
#include "engine/device/Device.h"
#include "engine/device/EndSignals.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <thread>
#include <utility>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

constexpr Vector2 sizeWithoutWindow{1280.0f, 720.0f};

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool isHeadless = true;
Vector2 size = sizeWithoutWindow;
Vector2 pretendedSize;
Vector4 safeArea; // all zero is the whole screen
Clock::duration frameTime{0};
Clock::time_point nextFrame;
bool isFrameUnfinished = false; // drawn, but not shown

std::runtime_error MakeError(const std::string& what) { return std::runtime_error(what + ": " + SDL_GetError()); }

// SDL takes a driver without a screen when it finds none with one, and the player would get an invisible game.
bool HasDisplay() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::strcmp(driver, "offscreen") != 0 && std::strcmp(driver, "dummy") != 0;
}

// The first one; only open ones send events.
void OpenAccelerometer() {
    const int count = SDL_InitSubSystem(SDL_INIT_SENSOR) == 0 ? SDL_NumSensors() : 0;
    for (int i = 0; i < count; ++i) {
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL && SDL_SensorOpen(i)) {
            return;
        }
    }
}

// Where the processor draws, whoever reads a picture in the next pass waits until it is finished. In a thread of its
// own the driver does that beside the game. Other drivers ignore the wish, and what the player has set stays.
void AskForDriverThread() { setenv("mesa_glthread", "true", 0); }

void StartVideo() {
    if (isHeadless) {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    }
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // Ctrl+C ends the program as it ends any other
    const bool hasStarted = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (!isHeadless && (!hasStarted || !HasDisplay())) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("There is no display to open a window on; --headless plays without one.");
    }
    if (!hasStarted) {
        throw MakeError("The graphics can't be started");
    }
    if (!isHeadless && (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0 || SDL_NumJoysticks() == 0)) {
        Log::Info("There is no gamepad: the game is played with keys, mouse or fingers.");
    }
    if (!isHeadless) {
        OpenAccelerometer();
        AskForDriverThread();
    }
}

// Desktops have OpenGL 4.3; small boards often only ES 3.1, which is all that the game uses.
SDL_GLContext MakeContext(bool isSmall) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, isSmall ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, isSmall ? 3 : 4);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, isSmall ? 1 : 3);
    return SDL_GL_CreateContext(window);
}

void APIENTRY LogMessage(GLenum source, GLenum type, GLuint, GLenum, GLsizei, const char* text, const void*) {
    if (type == GL_DEBUG_TYPE_ERROR && source == GL_DEBUG_SOURCE_API) { // shaders are logged with their file
        Log::Error(std::string("Drawing: ") + text);
    }
}

void ListenForErrors() {
    if (epoxy_is_desktop_gl()) {
        glEnable(GL_DEBUG_OUTPUT);
        glDebugMessageCallback(LogMessage, nullptr);
    }
    const bool hasDriverThread = !isHeadless && !Device::HasGraphicsCard();
    if (!hasDriverThread && (epoxy_is_desktop_gl() || epoxy_has_gl_extension("GL_KHR_debug"))) {
        glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS); // a debugger stops at the call then; it ends such a thread, too
    }
}

void ReadSize() {
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    size = {static_cast<float>(std::max(width, 1)), static_cast<float>(std::max(height, 1))};
}

// A window that is larger than the screen, with its frame, becomes smaller in both directions.
Vector2 FitOnScreen(Vector2 wanted) {
    constexpr float frame = 40.0f; // pixels, for its title
    SDL_Rect free;
    if (SDL_GetDisplayUsableBounds(0, &free) != 0) {
        return wanted;
    }
    const float share =
        std::min(static_cast<float>(free.w) / wanted.x, (static_cast<float>(free.h) - frame) / wanted.y);
    return wanted * std::clamp(share, 0.1f, 1.0f);
}

bool IsHidden() { return !isHeadless && (SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)); }

} // namespace

void Window::Open(const WindowSettings& settings) {
    if (window) {
        throw std::logic_error("There is a window already.");
    }
    isHeadless = settings.isHeadless;
    StartVideo();
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // the world is drawn elsewhere and only its picture comes here
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (settings.isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0u);
    const Vector2 wanted{static_cast<float>(settings.width), static_cast<float>(settings.height)};
    const Vector2 fitting = isHeadless ? Vector2{16.0f, 16.0f} : FitOnScreen(wanted);
    window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                              static_cast<int>(fitting.x), static_cast<int>(fitting.y), flags);
    if (!window) {
        throw MakeError("The window can't be opened");
    }
    context = settings.wantsSmallProfile ? nullptr : MakeContext(false);
    context = context ? context : MakeContext(true);
    if (!context) {
        const std::runtime_error error = MakeError("The game needs OpenGL 4.3 or OpenGL ES 3.1");
        Close();
        throw error;
    }
    Device::ReadGraphics();
    ListenForErrors();
    if (isHeadless) {
        size = wanted;
    } else {
        ReadSize();
        SetVerticalSync(true);
    }
}

void Window::Close() {
    if (context) {
        SDL_GL_DeleteContext(context);
        context = nullptr;
    }
    if (window) {
        SDL_DestroyWindow(window);
        window = nullptr;
        SDL_QuitSubSystem(SDL_INIT_VIDEO | (isHeadless ? 0u : SDL_INIT_GAMECONTROLLER | SDL_INIT_SENSOR));
    }
    isFrameUnfinished = false;
    isHeadless = true;
    size = sizeWithoutWindow;
}

Window::SideContext Window::OpenSideContext() {
    SideContext side;
    side._window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (!side._window) {
        return {};
    }
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
    side._context = SDL_GL_CreateContext(side._window);
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
    SDL_GL_MakeCurrent(window, context);
    if (!side._context) {
        SDL_DestroyWindow(side._window);
        return {};
    }
    return side;
}

bool Window::SideContext::Use() const {
    if (SDL_GL_MakeCurrent(_window, _context) != 0) {
        return false;
    }
    glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS); // the driver works in this thread, and not in another one of its own
    return true;
}

bool Window::IsOpen() { return window != nullptr; }

bool Window::IsHeadless() { return isHeadless; }

Vector2 Window::GetSize() { return pretendedSize.x > 0.0f ? pretendedSize : size; }

void Window::SetSize(int width, int height) {
    if (isHeadless) {
        size = {static_cast<float>(width), static_cast<float>(height)};
        return;
    }
    SDL_SetWindowSize(window, width, height);
    ReadSize();
}

void Window::PretendSize(Vector2 newSize) { pretendedSize = newSize; }

Vector4 Window::GetSafeArea() {
    const Vector2 all = GetSize();
    return safeArea == Vector4{} ? Vector4{0.0f, 0.0f, all.x, all.y} : safeArea;
}

void Window::SetSafeArea(Vector4 area) { safeArea = area; }

void Window::SetVerticalSync(bool on) {
    if (window && !isHeadless && SDL_GL_SetSwapInterval(on ? -1 : 0) != 0) { // -1: late frames come at once
        SDL_GL_SetSwapInterval(on ? 1 : 0);
    }
}

bool Window::HasVerticalSync() { return window && !isHeadless && SDL_GL_GetSwapInterval() != 0; }

void Window::SetTargetFrameRate(int framesPerSecond) {
    frameTime = framesPerSecond > 0 ? Clock::duration(std::chrono::seconds(1)) / framesPerSecond : Clock::duration{0};
}

static bool WaitForEvent(SDL_Event& event) {
    constexpr int milliseconds = 200; // in which a signal is noticed
    while (!EndSignals::HaveCome()) {
        if (SDL_WaitEventTimeout(&event, milliseconds)) {
            return true;
        }
    }
    return false;
}

bool Window::TakeEvent(SDL_Event& event) {
    if (!window || !(IsHidden() ? WaitForEvent(event) : SDL_PollEvent(&event) != 0)) {
        return false;
    }
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
        ReadSize();
    } else if (event.type == SDL_APP_LOWMEMORY) {
        Guarded("a listener of low memory", [] { Device::OnLowMemory.Raise(); });
    }
    return true;
}

void Window::ShowFrame() {
    if (!window || isHeadless) {
        return;
    }
    isFrameUnfinished = true;
    if (!Device::HasGraphicsCard() && Clock::now() >= nextFrame) {
        glFlush();
    } else {
        ShowFinished();
    }
    if (frameTime.count() > 0) {
        const FrameTimer::Waiting resting(true);
        std::this_thread::sleep_until(nextFrame);
        nextFrame = std::max(nextFrame + frameTime, Clock::now());
    }
}

void Window::ShowFinished() {
    if (std::exchange(isFrameUnfinished, false)) {
        const FrameTimer::Waiting waiting;
        SDL_GL_SwapWindow(window);
    }
}

} // namespace engine
