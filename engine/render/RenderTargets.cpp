#include "engine/render/RenderTargets.h"

#include "engine/device/Device.h"
#include "engine/render/GraphicsCard.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <vector>

namespace engine {

namespace {

constexpr int keptPictures = 60;

struct Target {
    std::shared_ptr<Texture> texture;
    int unusedPictures = 0;
};

std::vector<Target>& GetTargets() {
    static std::vector<Target> targets;
    return targets;
}

bool IsSame(const Texture& texture, int width, int height, const TextureSettings& settings) {
    const TextureSettings& has = texture.GetSettings();
    return texture.GetWidth() == width && texture.GetHeight() == height && has.format == settings.format &&
           has.isSrgb == settings.isSrgb && has.hasMips == settings.hasMips && has.filter == settings.filter &&
           has.wrap == settings.wrap && has.layers == settings.layers && has.isCube == settings.isCube;
}

unsigned MakeFramebuffer() {
    unsigned made = 0;
    glGenFramebuffers(1, &made);
    return made;
}

// Of this thread.
thread_local RenderTargets::Bound bound;

int GetFormat(const Texture* texture) {
    return texture ? static_cast<int>(texture->GetSettings().format) * 2 + texture->GetSettings().isSrgb + 1 : 0;
}

const Token clearsOnLowMemory = Device::OnLowMemory.Add([] { GetTargets().clear(); });

} // namespace

std::shared_ptr<Texture> RenderTargets::Take(int width, int height, const TextureSettings& settings) {
    for (Target& target : GetTargets()) {
        if (target.texture.use_count() == 1 && IsSame(*target.texture, width, height, settings)) {
            target.unusedPictures = 0;
            return target.texture;
        }
    }
    return GetTargets().emplace_back(Texture::Create(width, height, settings)).texture;
}

void RenderTargets::Bind(const Texture* color, const Texture* depth, int layer) {
    const Texture& any = color ? *color : *depth;
    thread_local const unsigned framebuffer = MakeFramebuffer();
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    if (color && color->GetLayerCount() > 1 && !color->GetSettings().isCube) {
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, color->GetHandle(), 0, layer);
    } else {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, color ? color->GetSide(layer) : GL_TEXTURE_2D,
                               color ? color->GetHandle() : 0, 0);
    }
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth ? depth->GetHandle() : 0, 0);
    const GLenum output = color ? GL_COLOR_ATTACHMENT0 : GL_NONE;
    glDrawBuffers(1, &output);
    glViewport(0, 0, any.GetWidth(), any.GetHeight());
    bound = {color, depth, GetFormat(color) * 64 + GetFormat(depth)};
    if (GraphicsCard::IsDesktop()) {
        glEnable(GL_FRAMEBUFFER_SRGB); // as it always is on small devices
    }
}

const RenderTargets::Bound& RenderTargets::GetBound() { return bound; }

void RenderTargets::Copy(const Texture& from, const Texture* to) {
    static const unsigned source = MakeFramebuffer();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from.GetHandle(), 0);
    if (to) {
        Bind(to, nullptr);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    } else {
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    }
    if (GraphicsCard::IsDesktop()) {
        glDisable(GL_FRAMEBUFFER_SRGB); // both hold the same kind of colours
    }
    const int width = from.GetWidth();
    const int height = from.GetHeight();
    const int newWidth = to ? to->GetWidth() : width;
    const int newHeight = to ? to->GetHeight() : height;
    glBlitFramebuffer(0, 0, width, height, 0, 0, newWidth, newHeight, GL_COLOR_BUFFER_BIT,
                      newWidth == width ? GL_NEAREST : GL_LINEAR);
}

void RenderTargets::CopyDepth(const Texture& from, const Texture& to) {
    static const unsigned source = MakeFramebuffer();
    Bind(nullptr, &to);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, from.GetHandle(), 0);
    glBlitFramebuffer(0, 0, from.GetWidth(), from.GetHeight(), 0, 0, to.GetWidth(), to.GetHeight(), GL_DEPTH_BUFFER_BIT,
                      GL_NEAREST);
}

void RenderTargets::EndPicture() {
    std::erase_if(GetTargets(), [](Target& target) {
        return target.texture.use_count() == 1 && ++target.unusedPictures > keptPictures;
    });
}

} // namespace engine
