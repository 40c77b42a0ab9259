#include "game/people/figures/FigureDriver.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"

#include <optional>

namespace people {

using engine::Vector3;

COMPONENT_CODE(FigureDriver)

// Looked up once a frame for all.
static const std::optional<Vector3>& GetViewer() {
    static std::int64_t frame = -1;
    static std::optional<Vector3> viewer;
    if (frame != engine::Time::GetFrameCount()) {
        frame = engine::Time::GetFrameCount();
        const engine::Ref<engine::Camera> camera = engine::Camera::GetMain();
        viewer = camera ? std::optional(camera->GetObject().GetPosition()) : std::nullopt;
    }
    return viewer;
}

float FigureDriver::GetSquaredDistance(Vector3 point) {
    const std::optional<Vector3>& viewer = GetViewer();
    return viewer ? (point - *viewer).SquareLength() : -1.0f;
}

void FigureDriver::EachFrame() {
    _instance->UpdateAnimation(engine::Time::GetDelta(), GetSquaredDistance(GetObject().GetPosition()));
}

} // namespace people
