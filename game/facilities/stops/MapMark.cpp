#include "game/facilities/stops/MapMark.h"

#include "engine/maths/Flat.h"
#include "engine/vehicle/VehicleController.h"
#include "game/traffic/gps/GPSCamera.h"
#include "game/traffic/gps/GPSMarker.h"
#include "game/traffic/gps/MapLayer.h"
#include "game/ui/Theme.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;
namespace colors = ui::colors;

namespace facilities {

COMPONENT_CODE(MapMark)

namespace {

constexpr float radius = 22.0f;     // metres
constexpr float farthest = 1500.0f; // metres that a mark waits on the rim

// Places and sizes are shares of the radius.
void AddDisc(MeshData& mesh, float size, float height, Color color, Vector2 middle = {}) {
    const Vector2 profile[] = {{radius * size, 0}, {0, 0}};
    mesh.AddLathe({radius * middle.x, height, radius * middle.y}, profile, 28, color);
}

void AddPiece(MeshData& mesh, Vector2 middle, Vector2 size, Color color) {
    const Vector2 low = (middle - size * 0.5f) * radius, high = (middle + size * 0.5f) * radius;
    constexpr float height = 1.0f;
    mesh.AddQuad({low.x, height, low.y}, {low.x, height, high.y}, {high.x, height, high.y}, {high.x, height, low.y},
                 color);
}

std::shared_ptr<Mesh> MakeWarning() {
    MeshData mesh;
    AddDisc(mesh, 1.0f, 0, colors::snow);
    AddDisc(mesh, 0.84f, 0.5f, colors::berry);
    AddPiece(mesh, {0.0f, 0.16f}, {0.2f, 0.7f}, colors::snow);
    AddPiece(mesh, {0.0f, -0.42f}, {0.2f, 0.2f}, colors::snow);
    return Mesh::Create(std::move(mesh), "Warning on the Map");
}

std::shared_ptr<Mesh> MakePassenger() {
    MeshData mesh;
    AddDisc(mesh, 1.0f, 0, colors::snow);
    AddDisc(mesh, 0.84f, 0.5f, colors::ink);
    AddPiece(mesh, {0.0f, 0.34f}, {0.3f, 0.3f}, colors::snow);
    AddPiece(mesh, {0.0f, -0.04f}, {0.56f, 0.34f}, colors::snow);
    AddPiece(mesh, {0.0f, -0.38f}, {0.32f, 0.4f}, colors::snow);
    return Mesh::Create(std::move(mesh), "Passengers on the Map");
}

std::shared_ptr<Mesh> MakePump() {
    MeshData mesh;
    AddDisc(mesh, 1.0f, 0, colors::snow);
    AddDisc(mesh, 0.84f, 0.5f, colors::sun);
    AddPiece(mesh, {-0.12f, 0.0f}, {0.5f, 0.9f}, colors::ink);
    AddPiece(mesh, {-0.12f, 0.2f}, {0.32f, 0.26f}, colors::sun);
    AddPiece(mesh, {0.34f, 0.0f}, {0.1f, 0.6f}, colors::ink);
    AddPiece(mesh, {0.22f, -0.28f}, {0.26f, 0.1f}, colors::ink);
    return Mesh::Create(std::move(mesh), "Fuel on the Map");
}

std::shared_ptr<Mesh> MakeCup() {
    MeshData mesh;
    AddDisc(mesh, 1.0f, 0, colors::snow);
    AddDisc(mesh, 0.84f, 0.5f, colors::sky);
    AddPiece(mesh, {-0.1f, 0.0f}, {0.66f, 0.44f}, colors::snow);
    AddPiece(mesh, {0.34f, 0.04f}, {0.24f, 0.24f}, colors::snow);
    AddPiece(mesh, {-0.1f, -0.38f}, {0.9f, 0.1f}, colors::snow);
    for (const float x : {-0.26f, 0.04f}) {
        AddPiece(mesh, {x, 0.42f}, {0.08f, 0.22f}, colors::snow);
    }
    return Mesh::Create(std::move(mesh), "Rest on the Map");
}

std::shared_ptr<Mesh> MakeSpanner() {
    MeshData mesh;
    AddDisc(mesh, 1.0f, 0, colors::snow);
    AddDisc(mesh, 0.84f, 0.5f, colors::leaf);
    AddPiece(mesh, {0.0f, -0.14f}, {0.2f, 0.8f}, colors::snow);
    AddPiece(mesh, {0.0f, 0.24f}, {0.56f, 0.2f}, colors::snow);
    AddPiece(mesh, {-0.2f, 0.44f}, {0.16f, 0.28f}, colors::snow);
    AddPiece(mesh, {0.2f, 0.44f}, {0.16f, 0.28f}, colors::snow);
    return Mesh::Create(std::move(mesh), "Repair on the Map");
}

std::shared_ptr<Mesh> MakeFoam() {
    MeshData mesh;
    AddDisc(mesh, 1.0f, 0, colors::snow);
    AddDisc(mesh, 0.84f, 0.5f, colors::lightNight);
    AddDisc(mesh, 0.34f, 1.0f, colors::snow, {-0.2f, -0.16f});
    AddDisc(mesh, 0.22f, 1.0f, colors::snow, {0.34f, 0.06f});
    AddDisc(mesh, 0.15f, 1.0f, colors::snow, {0.02f, 0.44f});
    return Mesh::Create(std::move(mesh), "Wash on the Map");
}

constexpr float height = traffic::markHeight - 2.0f;

} // namespace

SceneObject& MapMark::Add(SceneObject& place, MapMarkKind kind) {
    static const std::array pictures{MakeWarning(), MakePassenger(), MakePump(), MakeCup(), MakeSpanner(), MakeFoam()};
    static_assert(pictures.size() == memberCount<MapMarkKind>);
    SceneObject& mark = place.AddChild("Map Mark");
    mark.SetLocalPosition({0.0f, height, 0.0f});
    traffic::AddToMap(mark, pictures.at(static_cast<std::size_t>(kind)), traffic::MapLayer::Mark);
    mark.AddComponent<MapMark>()._kind = kind;
    if (kind == MapMarkKind::Fuel || kind == MapMarkKind::Rest) {
        place.AddComponent<traffic::GPSMarker>().markerType =
            kind == MapMarkKind::Fuel ? traffic::GPSMarkerType::PetrolBunk : traffic::GPSMarkerType::Reststop;
    }
    return mark;
}

void MapMark::WhenEnabled() { _all.emplace_back(this); }

void MapMark::WhenDisabled() { std::erase(_all, Ref<MapMark>(this)); }

Vector3 MapMark::GetPlace() const { return GetObject().GetParent()->TransformPoint({0.0f, height, 0.0f}); }

static Vector3 GetBusPosition() { return VehicleController::GetActive()->GetObject().GetPosition(); }

void MapMark::SetWay(float metres) {
    _way = metres;
    _wayMeasuredFrom = GetBusPosition();
    GetComponent<MeshRenderer>()->isForcedOff = metres == infinity;
}

float MapMark::GetWay() const {
    return _way < 0.0f ? Distance(GetPlace(), GetBusPosition())
                       : std::max(_way - Distance(_wayMeasuredFrom, GetBusPosition()), 0.0f);
}

Ref<MapMark> MapMark::FindNext(MapMarkKind kind) {
    Ref<MapMark> next;
    float least = infinity;
    for (const Ref<MapMark>& mark : _all) {
        if (!VehicleController::GetActive() || mark->_kind != kind ||
            Distance(mark->GetPlace(), GetBusPosition()) >= farthest) {
            continue;
        }
        if (const float way = mark->GetWay(); way < least) {
            least = way;
            next = mark;
        }
    }
    return next;
}

void MapMark::EachLateFrame() {
    const Ref<VehicleController> bus = VehicleController::GetActive();
    if (!bus) {
        return;
    }
    const SceneObject& driver = bus->GetObject();
    GetObject().SetRotation(Quaternion::Euler(0.0f, driver.GetEulerAngles().y, 0.0f));
    if (const Ref<traffic::GPSCamera> map = traffic::GPSCamera::GetActive()) {
        const Vector3 place = GetPlace();
        const bool waitsOnRim = _kind != MapMarkKind::Warning && _kind != MapMarkKind::Wash;
        const bool isNear = waitsOnRim && Distance(place, driver.GetPosition()) < farthest;
        const Vector3 shown = isNear ? map->PullToRim(place) : place;
        _isOnRim = !(shown == place);
        GetObject().SetPosition(isNear ? map->PullToRim(StepAside(shown, driver.GetPosition())) : place);
    }
}

// On the rim it stands with a nearer one of its kind in about the same direction. Else beside each mark that matters
// more and that it would cover, on the side where its own place is.
Vector3 MapMark::StepAside(Vector3 shown, Vector3 driver) const {
    constexpr float apart = 2.1f * radius;
    const auto getGap = [&](Vector3 there) { return Flat(shown - there); };
    for (const Ref<MapMark>& other : _all) {
        if (_isOnRim && other->_isOnRim && other->_kind == _kind &&
            Distance(other->GetPlace(), driver) < Distance(GetPlace(), driver) &&
            getGap(traffic::GPSCamera::GetActive()->PullToRim(other->GetPlace())).Length() < 2.0f * apart) {
            return other->GetObject().GetPosition();
        }
    }
    float side = 0.0f; // once it has stepped aside it goes on that way, or it would come back for the next one
    for (const Ref<MapMark>& other : _all) {
        const Vector3 there = other->GetObject().GetPosition();
        const Vector3 gap = getGap(there);
        if (other->_kind >= _kind || gap.Length() >= 0.95f * apart) { // several stand in one place
            continue;
        }
        const Vector3 right = Cross(Vector3::Up(), there - driver).Normalized();
        const float aside = Dot(gap, right);
        const float ahead = gap.SquareLength() - aside * aside;
        const float needed = std::sqrt(std::max(apart * apart - ahead, 0.0f));
        side = side != 0.0f ? side : Dot(GetPlace() - other->GetPlace(), right) < 0.0f ? -1.0f : 1.0f;
        shown += right * (side * needed - aside);
    }
    return shown;
}

} // namespace facilities
