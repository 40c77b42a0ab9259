#include "game/devtools/testground/roads/LineTesters.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/traffic/gps/MapLayer.h"

#include <cmath>

using namespace engine;

namespace devtools {

COMPONENT_CODE(DrawLineOverTime)
COMPONENT_CODE(VerletLineTesting)
COMPONENT_CODE(GPSBuildingPlaneTesting)

// --- A line that grows ---

void DrawLineOverTime::Initialize(Spline path) {
    StopRoutine(_drawing);
    _drawing = StartRoutine(Draw(std::move(path)));
}

Routine DrawLineOverTime::Draw(Spline path) {
    constexpr std::size_t stepsForEachPoint = 5;
    const std::size_t steps = path.GetPoints().size() * stepsForEachPoint;
    std::vector<Vector3> drawn;
    for (std::size_t i = 0; i < steps; ++i) {
        drawn.push_back(path.GetAtShare(static_cast<float>(i) / static_cast<float>(steps - 1)).position);
        GetComponent<Ribbon>()->SetPoints(drawn);
        co_await NextFrame();
    }
    _drawing = nullptr;
    OnDrawComplete.Raise();
}

// --- A rope ---

Routine VerletLineTesting::WhenStarted() {
    _verletLine->Initialize();
    if (_verletLine2) {
        _verletLine2->Initialize();
    }
    while (true) {
        co_await NextFrame();
        Steer();
        bodyTransform->SetPose(_verletLine->GetMiddlePoint(), _verletLine->GetRotation());
        if (_verletLine2 && bodyTransform2) {
            bodyTransform2->SetPose(_verletLine2->GetMiddlePoint(), _verletLine2->GetRotation());
        }
    }
}

float VerletLineTesting::GetMaxRotation() const {
    const Vector3 way = _point1->GetObject().InverseTransformPoint(target->GetPosition());
    const float angle = std::abs(std::atan2(way.x, way.z)) * radiansToDegrees;
    return Lerp(rotationSpeedMin, rotationSpeedMax, angle / 180.0f) * angle;
}

void VerletLineTesting::Steer() {
    SceneObject& front = _point1->GetObject();
    const Quaternion wanted = Quaternion::LookRotation(target->GetPosition() - front.GetPosition());
    front.SetRotation(RotateTowards(front.GetRotation(), wanted, GetMaxRotation() * Time::GetDelta()));
    front.SetPosition(front.GetPosition() + front.GetForward() * (speed * Time::GetDelta()));
}

// --- A plate on the map ---

void GPSBuildingPlaneTesting::WhenStarted() {
    _mesh = Mesh::Create({}, "Plate");
    traffic::AddToMap(targetTransform->AddChild("Plate"), _mesh, traffic::MapLayer::Mark);
}

void GPSBuildingPlaneTesting::EachFrame() {
    if (!isUpdate || size == _shownSize) {
        return;
    }
    _shownSize = size;
    const float x = size.x * 0.5f;
    const float z = size.y * 0.5f;
    const float y = traffic::markHeight;
    MeshData plate;
    plate.AddQuad({-x, y, -z}, {-x, y, z}, {x, y, z}, {x, y, -z}, Color::FromHex(0xE0532F));
    _mesh->SetData(std::move(plate));
}

} // namespace devtools
