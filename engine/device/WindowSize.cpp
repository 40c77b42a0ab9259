// What the interface asks of window and device, until these stand. Their own definitions take precedence.

#include "engine/device/Device.h"
#include "engine/device/Window.h"

namespace engine {

namespace {

Vector2 sizeWithoutWindow{1280, 720};

} // namespace

[[gnu::weak]] Vector2 Window::GetSize() { return sizeWithoutWindow; }

[[gnu::weak]] void Window::SetSize(int width, int height) {
    sizeWithoutWindow = {static_cast<float>(width), static_cast<float>(height)};
}

[[gnu::weak]] std::string Device::GetClipboardText() { return {}; }

} // namespace engine
