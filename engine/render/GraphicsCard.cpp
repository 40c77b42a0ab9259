#include "engine/render/GraphicsCard.h"

#include "engine/device/Device.h"
#include "engine/device/Window.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

namespace {

struct Dropped {
    std::mutex mutex;
    std::vector<std::pair<GraphicsCard::Kind, unsigned>> handles;
};

Dropped& GetDropped() {
    static Dropped* dropped = new Dropped; // textures in static variables go after it would
    return *dropped;
}

} // namespace

void GraphicsCard::Need() {
    if (!Window::IsOpen()) {
        const Vector2 size = Window::GetSize();
        Window::Open({.width = static_cast<int>(size.x), .height = static_cast<int>(size.y), .isHeadless = true});
    }
}

bool GraphicsCard::IsDesktop() {
    static const bool isDesktop = epoxy_is_desktop_gl(); // it asks the system's linker each time
    return isDesktop;
}

int GraphicsCard::GetLargestPicture() {
    int texture = 0;
    int viewport[2] = {};
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &texture);
    glGetIntegerv(GL_MAX_VIEWPORT_DIMS, viewport);
    return std::min({texture, viewport[0], viewport[1]});
}

bool GraphicsCard::HasRunOutOfMemory() {
    bool hasRunOut = false;
    for (GLenum error = glGetError(); error != GL_NO_ERROR; error = glGetError()) {
        hasRunOut |= error == GL_OUT_OF_MEMORY;
    }
    return hasRunOut;
}

void GraphicsCard::FinishBeforeBaking() {
    if (!Device::HasGraphicsCard()) {
        glFinish();
    }
}

void GraphicsCard::Drop(Kind kind, unsigned handle) {
    if (handle != 0) {
        const std::scoped_lock lock(GetDropped().mutex);
        GetDropped().handles.emplace_back(kind, handle);
    }
}

void GraphicsCard::DeleteDropped() {
    std::vector<std::pair<Kind, unsigned>> handles;
    {
        const std::scoped_lock lock(GetDropped().mutex);
        handles.swap(GetDropped().handles);
    }
    for (const auto& [kind, handle] : handles) {
        switch (kind) {
        case Kind::Texture:
            glDeleteTextures(1, &handle);
            break;
        case Kind::Buffer:
            glDeleteBuffers(1, &handle);
            break;
        case Kind::Program:
            glDeleteProgram(handle);
            break;
        }
    }
}

} // namespace engine
