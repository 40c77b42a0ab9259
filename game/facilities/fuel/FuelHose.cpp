#include "game/facilities/fuel/FuelHose.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/dressing/FuelStation.h"

#include <algorithm>

using namespace engine;

namespace facilities {

COMPONENT_CODE(FuelHose)

void FuelHose::WhenStarted() {
    _nozzle = _from = _to = world::nozzleHolster;
    _mesh = Mesh::Create({}, "Fuel Hose");
    Draw();
    GetObject().AddComponent<MeshRenderer>().SetMesh(_mesh, world::GetTownMaterial());
}

void FuelHose::Reach(Vector3 filler) {
    _isInUse = true;
    _from = _nozzle;
    _to = GetObject().InverseTransformPoint(filler);
    _way = 0.0f;
}

void FuelHose::HangUp() {
    _isInUse = false;
    _from = _nozzle;
    _to = world::nozzleHolster;
    _way = 0.0f;
}

void FuelHose::EachFrame() {
    constexpr float seconds = 0.8f; // for the hand that leads it
    if (_way >= 1.0f) {
        return;
    }
    _way = std::min(_way + Time::GetDelta() / seconds, 1.0f);
    _nozzle = Lerp(_from, _to, _way * _way * (3.0f - 2.0f * _way));
    Draw();
}

void FuelHose::Draw() { _mesh->SetData(world::BuildFuelHose(world::hoseOutlet, _nozzle)); }

} // namespace facilities
