#pragma once
// CustomSplineMesh: a mesh that follows a line, as the crash barrier along a bend. It is made anew for each copy of a
// tile, by the SplineBuildScheduler, and drawn by the MeshRenderer beside it.
//
//   auto& rail = object.AddComponent<CustomSplineMesh>();
//   rail.spline = std::make_shared<engine::Spline>(points);      // in the object's frame
//   rail.AddChannel(beam, "Beam").count = 12;

#include "engine/scene/Component.h"
#include "game/world/roads/splines/ISplineMeshTarget.h"
#include "game/world/roads/splines/SplineMeshBuild.h"

#include <vector>

namespace world {

GAME_ENUM(ScheduleState, int, Idle, Queued, InWorker)

class CustomSplineMesh : public engine::Component, public ISplineMeshTarget {
    COMPONENT(CustomSplineMesh, Component)
    friend class SplineBuildScheduler;

public:
    std::shared_ptr<const engine::Spline> spline;
    float drawnTo = 300.0f; // metres
    std::vector<SplineMeshChannel> _channels;
    FIELDS(spline, drawnTo, _channels)

    engine::Event<> OnBuildMesh; // another mesh is shown

    SplineMeshChannel& AddChannel(std::shared_ptr<engine::Mesh> mesh, std::string name);
    int GetChannelCount() const { return static_cast<int>(_channels.size()); }
    bool TrySetChannelMesh(int channel, std::shared_ptr<engine::Mesh> mesh) override;

    // Soon, and once, however often it is asked for.
    void Rebuild() override;
    bool SchedulesRebuild() const override;
    void RebuildImmediate();

    // To the nearest of five places along the line, squared.
    float SqrDistanceTo(engine::Vector3 point) const;

private:
    void WhenCreated() { Rebuild(); }
    bool HasMeshWork() const;
    void PostBuild(SplineMeshBuild build);
    void WriteMesh(engine::MeshData data);

    ScheduleState _scheduleState = ScheduleState::Idle;
    bool _rebuildRequested = false; // while a worker builds
};

} // namespace world
