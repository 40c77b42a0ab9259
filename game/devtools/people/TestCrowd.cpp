/*
 * Makes and removes street pedestrians and keeps the list of them together with the selected
 * index. Spawn first lets Prepare see to the sensor manager and a focus, then picks a random place
 * from GetSpawnPoints and a random grown-up figure. The focus is shared with the AI controller,
 * the sensors and the spawn system. Whatever changes the list must pass through SetSelectedIndex
 * afterwards, or GetSelectedPed could reach beyond its end.
 */
#include "game/devtools/people/TestCrowd.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <algorithm>

using namespace engine;
using people::Figure;
using people::UtilityPedestrian;

namespace devtools {

// Adults only, and none of the figures marked as being at work.
static std::vector<Figure> FindGrownUps() {
    std::vector<Figure> figures;
    for (const Figure figure : EnumValues<Figure>()) {
        const people::FigureInfo& info = people::Figures::GetInfo(figure);
        if (!info.isAtWork && info.age == people::AgeGroup::Adult) {
            figures.push_back(figure);
        }
    }
    return figures;
}

// --- Around whom they live ---

void TestCrowd::SetFocus(Ref<SceneObject> focus) {
    _focus = focus;
    foundation::UtilityAIController::LodFocusOverride = focus;
    // Without a sensor manager the focus is only remembered here and in the controller; Prepare
    // hands it on once there is one. The spawn system is expected on the manager's own object.
    if (const Ref<people::PedSensorManager> sensors = people::PedSensorManager::GetInstance()) {
        sensors->GetComponent<traffic::TrafficSpawnSystem>()->SetPlayer(focus);
        sensors->SetPlayerTransform(focus);
    }
}

// Senses, voices and characters come with what brings people to a ride; here it brings nobody by itself.
void TestCrowd::Prepare() {
    const bool isFirst = !people::PedSensorManager::GetInstance();
    if (isFirst) {
        SceneObject& home = Instantiate(*Resources::LoadTemplate("Traffic/Pedestrian Spawner"));
        home.GetComponent<traffic::TrafficSpawnSystem>()->SetMaxAgents(0);
    }
    // A focus chosen before the manager existed is set again, so that the new manager learns of
    // it. Otherwise the main camera steps in; without one the focus stays empty.
    if (isFirst || !_focus) {
        const Ref<Camera> camera = Camera::GetMain();
        SetFocus(_focus || !camera ? _focus : Ref(&camera->GetObject()));
    }
}

const std::vector<int>& TestCrowd::GetSpawnPoints() {
    constexpr float reach = 60.0f; // metres
    const Ref<traffic::RuntimePathMergeSystem> graph = traffic::RuntimePathMergeSystem::GetInstance();
    const Vector3 center = _focus ? _focus->GetPosition() : Vector3();
    // The last search holds while the graph's version and the focus's exact position are the same,
    // so a moving focus searches anew. The list returned is the member itself and changes with the
    // next search.
    if (!graph || (graph->GetGraphVersion() == _graphVersion && center == _center)) {
        return _spawnPoints;
    }
    _graphVersion = graph->GetGraphVersion();
    _center = center;
    graph->GetPathQuery()->GetWaypointsInRadius(center, reach, _spawnPoints,
                                                {.typeMask = traffic::WaypointType::Pedestrian});
    std::erase_if(_spawnPoints, [&](int id) { return !graph->TryGetWaypoint(id)->isSpawnPoint; });
    return _spawnPoints;
}

// --- Coming and going ---

void TestCrowd::SetSelectedIndex(int index) { _selected = Clamp(index, -1, GetCount() - 1); }

TestCrowd::Ped TestCrowd::Spawn() {
    // Gathered once, at the first spawn.
    static const std::vector<Figure> figures = FindGrownUps();
    Prepare();
    const std::vector<int>& points = GetSpawnPoints();
    if (points.empty()) {
        return nullptr;
    }
    Random& random = Random::Shared();
    const int place = points[static_cast<std::size_t>(random.Range(0, static_cast<int>(points.size())))];
    const Figure figure = figures[static_cast<std::size_t>(random.Range(0, static_cast<int>(figures.size())))];
    const traffic::RuntimeWaypoint waypoint = *traffic::RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(place);
    const Ref<SceneObject> original = Resources::LoadTemplate("People/Street/" + std::string(ToText(figure)));
    const Ped ped = Instantiate(*original, waypoint.worldPosition, {}).GetComponent<UtilityPedestrian>();
    ped->OnSpawned(waypoint, _focus);
    _peds.push_back(ped);
    // The first to come is selected, as -1 becomes 0; later ones leave the selection alone.
    SetSelectedIndex(std::max(_selected, 0));
    return ped;
}

void TestCrowd::Spawn(int count) {
    for (int i = 0; i < count; ++i) {
        Spawn();
    }
}

void TestCrowd::PutBefore(const UtilityPedestrian& somebody, UtilityPedestrian& ped) {
    constexpr float nearby = 2.0f; // metres
    // Idle and without a path, or he would walk away from the place he is put on.
    ped.ForceAction("ped_idle");
    ped.ClearPath();
    ped.GetObject().SetPosition(somebody.GetCurrentPosition() + somebody.GetObject().GetForward() * nearby);
}

// Takes the Ped by value: DespawnNewest passes an element of _peds, which the erase would
// otherwise pull away from under it.
void TestCrowd::Despawn(Ped ped) {
    std::erase(_peds, ped);
    if (ped) {
        ped->OnDespawned();
        ped->GetObject().Destroy();
    }
    // The index is held within the shorter list: with three people and 2 selected it becomes 1,
    // and after the last one -1.
    SetSelectedIndex(_selected);
}

void TestCrowd::DespawnNewest(int count) {
    for (; count > 0 && !_peds.empty(); --count) {
        Despawn(_peds.back()); // with one who is gone already go all such
    }
}

} // namespace devtools
