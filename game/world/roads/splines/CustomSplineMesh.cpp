#include "game/world/roads/splines/CustomSplineMesh.h"

#include "engine/core/Format.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/builders/LodDistance.h"
#include "game/world/roads/splines/SplineBuildScheduler.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Vector3;

COMPONENT_CODE(CustomSplineMesh)

SplineMeshChannel& CustomSplineMesh::AddChannel(std::shared_ptr<engine::Mesh> mesh, std::string name) {
    SplineMeshChannel& channel = _channels.emplace_back();
    channel.mesh = std::move(mesh);
    channel.name = std::move(name);
    return channel;
}

bool CustomSplineMesh::TrySetChannelMesh(int channel, std::shared_ptr<engine::Mesh> mesh) {
    if (channel < 0 || channel >= GetChannelCount()) {
        return false;
    }
    _channels[static_cast<std::size_t>(channel)].mesh = std::move(mesh);
    return true;
}

bool CustomSplineMesh::HasMeshWork() const {
    return std::ranges::any_of(_channels, [](const SplineMeshChannel& channel) { return channel.mesh != nullptr; });
}

// --- When ---

bool CustomSplineMesh::SchedulesRebuild() const { return SplineBuildScheduler::Enabled; }

void CustomSplineMesh::Rebuild() {
    if (!SchedulesRebuild()) {
        RebuildImmediate();
    } else if (_scheduleState == ScheduleState::InWorker) {
        _rebuildRequested = true;
    } else if (_scheduleState == ScheduleState::Idle) {
        _scheduleState = ScheduleState::Queued;
        SplineBuildScheduler::Enqueue(*this);
    }
}

void CustomSplineMesh::RebuildImmediate() {
    if (_scheduleState == ScheduleState::InWorker) {
        _rebuildRequested = true;
        return;
    }
    _scheduleState = ScheduleState::Idle;
    PostBuild(SplineMeshBuild::Make(spline.get(), _channels));
}

float CustomSplineMesh::SqrDistanceTo(Vector3 point) const {
    if (!spline || spline->GetPoints().size() < 2) {
        return (GetObject().GetPosition() - point).SquareLength();
    }
    float least = engine::infinity;
    for (const float share : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) {
        const Vector3 place = GetObject().TransformPoint(spline->GetAtShare(share).position);
        least = std::min(least, (place - point).SquareLength());
    }
    return least;
}

// --- What comes of it ---

void CustomSplineMesh::PostBuild(SplineMeshBuild build) {
    for (const SplineMeshFault& fault : build.faults) {
        foundation::GameDebug::LogError(
            engine::Format("[SplineMeshDebug] CustomSplineMesh build FAULT — {0}\nGameObject : {1}\nChannel    : index "
                           "{2}, clipFrom={3:F6}, clipTo={4:F6}, failedPercent={5:F6}",
                           fault.reason, Describe(), fault.channel, fault.clipFrom, fault.clipTo, fault.failedPercent),
            this);
    }
    WriteMesh(std::move(build.mesh));
    OnBuildMesh.Raise();
}

// Nothing is drawn beyond the distance from which it can't be told from the road.
void CustomSplineMesh::WriteMesh(engine::MeshData data) {
    const engine::Ref<engine::MeshRenderer> renderer = GetComponent<engine::MeshRenderer>();
    if (!renderer) {
        return;
    }
    if (data.GetTriangleCount() == 0) {
        renderer->mesh = nullptr;
        return;
    }
    renderer->mesh = engine::Mesh::Create(std::move(data), "Custom Mesh");
    renderer->mesh->Release();
    engine::Ref<engine::LodGroup> group = GetComponent<engine::LodGroup>();
    if (!group) {
        group = &GetObject().AddComponent<engine::LodGroup>();
    }
    group->localCenter = renderer->mesh->GetBounds().center;
    group->size = renderer->mesh->GetBounds().GetSize().Length();
    group->SetLevels({{GetLodHeight(group->size, drawnTo), {renderer}}});
}

} // namespace world
