// The size of the screen while there is no window yet. The window's own definitions take precedence.

#include "engine/device/Window.h"

namespace engine {

namespace {

Vector2 sizeWithoutWindow{1280, 720};

} // namespace

[[gnu::weak]] Vector2 Window::GetSize() { return sizeWithoutWindow; }

[[gnu::weak]] void Window::SetSize(int width, int height) {
    sizeWithoutWindow = {static_cast<float>(width), static_cast<float>(height)};
}

} // namespace engine
