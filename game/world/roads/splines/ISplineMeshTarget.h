#pragma once
// ISplineMeshTarget: what changes the look of a mesh along a road without knowing how it is made.

#include "engine/render/Mesh.h"

#include <memory>

namespace world {

class ISplineMeshTarget {
public:
    // False for a channel that doesn't exist. Null empties it. It shows after Rebuild.
    virtual bool TrySetChannelMesh(int channel, std::shared_ptr<engine::Mesh> mesh) = 0;
    virtual void Rebuild() = 0;
    // Whether Rebuild leaves the work for later frames.
    virtual bool SchedulesRebuild() const { return false; }

protected:
    ~ISplineMeshTarget() = default;
};

} // namespace world
