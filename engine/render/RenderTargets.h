#pragma once
// RenderTargets: what is drawn into.

#include "engine/render/Texture.h"

#include <memory>

namespace engine {

class RenderTargets {
public:
    // A texture that is free once nobody holds it any more. What stands in it is left over from before.
    static std::shared_ptr<Texture> Take(int width, int height, const TextureSettings& settings);

    // What is bound. Drivers compile programs anew for another kind.
    struct Bound {
        const Texture* color = nullptr;
        const Texture* depth = nullptr;
        int kind = 0; // the same number for the same formats
    };
    static const Bound& GetBound();

    // Everything drawn from now on goes there; either may be none. The whole of it is drawn into.
    static void Bind(const Texture* color, const Texture* depth, int layer = 0);

    // Without a target it goes to the window, which has the same size. In a larger one all colours flow into each
    // other.
    static void Copy(const Texture& from, const Texture* to);

    // Between any sizes.
    static void CopyDepth(const Texture& from, const Texture& to);

    // Lets go of those that haven't been taken for a while.
    static void EndPicture();
};

} // namespace engine
