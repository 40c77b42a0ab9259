/*
 * Puts the scene objects of interpolated bodies on a blend of their last two steps and later takes
 * them back. Begin notes for each such object the local pose it had and the one it was given, and
 * End compares the object with the second to tell whether somebody has moved it meanwhile. Both
 * end by taking notice of all poses, so that these moves don't look like game code's. The list of
 * glides links the two calls: it is filled by Begin and emptied by End.
 */
#include "engine/physics/BodyGlides.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace engine {

// Nothing of this counts as put somewhere by game code.
static void TakeNoticeOfPoses(const std::vector<Body*>& bodies) {
    for (Body* body : bodies) {
        BodyProxy::Of(body)->TakeNoticeOfPose();
    }
}

void BodyGlides::Begin(const std::vector<Body*>& bodies, float share) {
    const auto getPose = [](const SceneObject& object) {
        return BodyProxy::Pose{object.GetLocalPosition(), object.GetLocalRotation()};
    };
    for (Body* body : bodies) {
        const BodyProxy& proxy = *BodyProxy::Of(body);
        const bool isStill = std::memcmp(&proxy.previous, &proxy.current, sizeof proxy.current) == 0;
        if (isStill || body->interpolation == Interpolation::None) {
            continue;
        }
        SceneObject& object = body->GetObject();
        const BodyProxy::Pose standing = getPose(object);
        const BodyProxy::Pose between = proxy.GetBetween(share);
        object.SetPose(between.position, between.rotation);
        // The drawn pose is read back from the object, as SetPose takes a pose in the world and
        // End compares local ones exactly. A parent has to be moved before its children, or their
        // local poses would be worked out against the wrong place.
        _glides.push_back({body, standing, getPose(object)});
    }
    if (!_glides.empty()) {
        TakeNoticeOfPoses(bodies);
    }
}

void BodyGlides::End(const std::vector<Body*>& bodies) {
    if (_glides.empty()) {
        return;
    }
    std::vector<Ref<Body>> moved; // by somebody, while it was drawn
    const auto isGliding = [this](const Body* body) {
        return std::ranges::any_of(_glides, [body](const Glide& glide) { return glide.body.Get() == body; });
    };
    for (Body* body : bodies) {
        // Has to be asked before the poses are put back below, since that changes the versions
        // too.
        if (BodyProxy::Of(body)->HasMoved() && !isGliding(body)) { // hardly ever
            moved.emplace_back(body);
        }
    }
    for (const Glide& glide : std::exchange(_glides, {})) {
        if (!glide.body) {
            continue;
        }
        SceneObject& object = glide.body->GetObject();
        if (object.GetLocalPosition() == glide.drawn.position && object.GetLocalRotation() == glide.drawn.rotation) {
            object.SetLocalPose(glide.standing.position, glide.standing.rotation);
        } else {
            moved.push_back(glide.body);
        }
    }
    // This comes before ForgetPose: the other way round it would wipe out the mark, and the next
    // FollowPose would miss what was moved.
    TakeNoticeOfPoses(bodies);
    for (const Ref<Body>& body : moved) {
        if (BodyProxy* proxy = BodyProxy::Of(body)) {
            proxy->ForgetPose();
        }
    }
}

} // namespace engine
