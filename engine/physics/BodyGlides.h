#pragma once
// BodyGlides: while cameras, sounds and pictures are made, the scene objects of bodies stand between their last two
// steps, with all on them; afterwards they are back where the last step has left them.

#include "engine/physics/BodyProxy.h"

#include <vector>

namespace engine {

class BodyGlides {
public:
    // `share`: 0 for the step before the last one, 1 for the last. Bodies higher in the tree of objects come first.
    void Begin(const std::vector<Body*>& bodies, float share);
    void End(const std::vector<Body*>& bodies);

private:
    struct Glide { // both poses are those against the parent
        Ref<Body> body;
        BodyProxy::Pose standing;
        BodyProxy::Pose drawn;
    };

    std::vector<Glide> _glides;
};

} // namespace engine
