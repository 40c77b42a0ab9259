/*
 * Shows the GPS's route on the map: the way that is left as a line, a thinner line from a bus that
 * has strayed to the start of that way, and markers for the destination and the bus. Build makes
 * the lines and markers once, and later calls only fill, move or hide them. OnGPSUpdate handles
 * the route as updates come, while EachLateFrame places the bus marker each frame, with or without
 * a route.
 */
#include "game/traffic/gps/GPSMap.h"

#include "engine/scene/SceneObject.h"
#include "game/traffic/gps/MapLayer.h"
#include "game/ui/Theme.h"

namespace traffic {

using engine::Color;
using engine::MeshData;
using engine::Ref;
using engine::Ribbon;
using engine::SceneObject;
using engine::Vector3;
namespace colors = ui::colors;

COMPONENT_CODE(GPSMap)

namespace {

constexpr float lineWidth = 22.0f; // metres
constexpr float markerRadius = 28.0f;

void AddDisc(MeshData& mesh, float radius, float height, Color color) {
    const engine::Vector2 profile[] = {{radius, 0}, {0, 0}};
    mesh.AddLathe({0, height, 0}, profile, 32, color);
}

// A white arrow on the red of the company's buses.
std::shared_ptr<engine::Mesh> MakePlayerMarker() {
    MeshData mesh;
    AddDisc(mesh, markerRadius, 0, colors::snow);
    // Half a metre above the first disc, so that it covers all but a rim: 28 - 28 * 0.86 = 3.92 m.
    AddDisc(mesh, markerRadius * 0.86f, 0.5f, colors::berry);
    const auto corner = [](float x, float z) { return Vector3{x * markerRadius, 1, z * markerRadius}; };
    const Vector3 tip = corner(0, 0.62f), notch = corner(0, -0.14f);
    const Vector3 left = corner(-0.5f, -0.4f), right = corner(0.5f, -0.4f);
    // Two triangles, left-tip-notch and notch-tip-right, that share the middle edge and turn the
    // same way, so both face up.
    for (const Vector3 place : {left, tip, notch, notch, tip, right}) {
        mesh.AddVertex({.position = place, .color = colors::snow});
    }
    // The discs have put in their vertices before, so the arrow's six are counted back from the
    // end.
    const auto last = static_cast<std::uint32_t>(mesh.vertices.size());
    mesh.AddTriangle(last - 6, last - 5, last - 4);
    mesh.AddTriangle(last - 3, last - 2, last - 1);
    return engine::Mesh::Create(std::move(mesh), "Bus on the Map");
}

std::shared_ptr<engine::Mesh> MakeDestinationMarker() {
    MeshData mesh;
    AddDisc(mesh, markerRadius, 0, colors::snow);
    AddDisc(mesh, markerRadius * 0.8f, 0.5f, colors::leaf);
    AddDisc(mesh, markerRadius * 0.35f, 1.0f, colors::snow);
    return engine::Mesh::Create(std::move(mesh), "Destination on the Map");
}

Ribbon& AddLine(SceneObject& parent, const char* name, float width, Color color) {
    SceneObject& object = parent.AddChild(name);
    auto& line = object.AddComponent<Ribbon>();
    line.SetWidth(width);
    line.SetColor(color);
    // The ribbon has to be added first: this takes the mesh of the renderer that comes with it and
    // gives that renderer the map's material and layer.
    AddToMap(object, object.GetComponent<engine::MeshRenderer>()->mesh, MapLayer::Route);
    return line;
}

SceneObject& AddMarker(SceneObject& parent, const char* name, std::shared_ptr<engine::Mesh> mesh) {
    SceneObject& object = parent.AddChild(name);
    AddToMap(object, std::move(mesh), MapLayer::Mark);
    // Hidden until there is a place to show it at.
    object.SetActive(false);
    return object;
}

} // namespace

GPSMap& GPSMap::Build(SceneObject& object, Ref<foundation::RuntimePlayerData> player) {
    auto& map = object.AddComponent<GPSMap>();
    map._runtimePlayerData = player;
    map._mainPathConnector = &AddLine(object, "Way to the Route", lineWidth * 0.5f, colors::softSnow);
    map._mainPath = &AddLine(object, "Route", lineWidth, colors::sun);
    map._destinationMarker = &AddMarker(object, "Destination", MakeDestinationMarker());
    map._playerMarker = &AddMarker(object, "Bus", MakePlayerMarker());
    return map;
}

void GPSMap::OnGPSUpdate(const GPSInfoData& info) {
    const std::vector<Vector3>& points = info.route->gpsPoints;
    // Points are set only for a changed route. An empty one clears the line and hides the marker.
    if (info.positionMoved) {
        _mainPath->SetPoints(points);
        _destinationMarker->SetActive(!points.empty());
        if (!points.empty()) {
            _destinationMarker->SetPosition(points.back() + Vector3{0, markHeight, 0});
        }
    }
    const bool isOff = info.farFromGpsPoint && !points.empty();
    // Off the route the line is set at each update, since the bus moves. Back on it, the second
    // condition lets one update through to empty the line, and later ones do nothing.
    if (isOff || !_mainPathConnector->GetPoints().empty()) {
        _mainPathConnector->SetPoints(isOff ? std::vector{info.playerPosition, points.front()}
                                            : std::vector<Vector3>());
    }
}

// On the map it lies flat, however the bus leans.
void GPSMap::EachLateFrame() {
    const Ref<SceneObject> player = _runtimePlayerData->GetPlayer();
    _playerMarker->SetActive(static_cast<bool>(player));
    if (player) {
        _playerMarker->SetPose(player->GetPosition() + Vector3{0, markHeight + 1, 0},
                               engine::Quaternion::Euler(0, player->GetEulerAngles().y, 0));
    }
}

} // namespace traffic
