// Pages for roads that are laid and dressed as older versions did.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/roads/TileStage.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/foundation/Layers.h"
#include "game/older/roads/MapModifier.h"
#include "game/older/roads/TerrainLoader.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/tiles/TileCatalogue.h"

#include <algorithm>

using namespace engine;
using devtools::AddTester;
using devtools::FindDressing;
using devtools::LayTile;
using devtools::LookFromTheAir;
using devtools::TestBase;
using devtools::TesterPanel;
using devtools::TestPages;
using world::TerrainID;
using world::TerrainMergeDirection;

namespace older {

namespace {

// --- Tiles by themselves ---

// A bare one, which is filled holder by holder.
class ModifierTester : public Component {
    COMPONENT(ModifierTester, Component)

private:
    Routine WhenStarted() {
        LookFromTheAir({-330, 190, -420}, {});
        const Ref<MapModifier> mapModifier = &MapModifier::Add(LayTile(GetObject(), "town", {}, true));
        // The tile stands bare for a second before it is dressed, so both states can be seen one
        // after the other.
        co_await Seconds(1);
        mapModifier->Init({"Tile", FindDressing({world::AreaType::City, 1}, world::TerrainType::CityMedium), {}});
    }
};

COMPONENT_CODE(ModifierTester)

// Three that an author has chosen.
void PrefedinedTerrainLoadingTester(SceneObject& page) {
    LookFromTheAir({-420, 260, -620}, {0, 0, 300});
    auto& map = *Instantiate(*Resources::LoadTemplate("World/Map Places"), &page).GetComponent<world::RouteInfo>();
    map.Init();
    // Stands in for a bus. TerrainLoader skips its frames as long as it has no target, so without
    // this box nothing after the first tile would load.
    auto& target = page.AddComponent<world::CustomBounds>();
    target.bounds.extents = Vector3::One() * 3000.0f;
    auto& terrainLoader = page.AddComponent<TerrainLoader>();
    terrainLoader.UpdateTarget(&target);
    // Added before PredefinedBounds below, since that call starts the first tile at once and its
    // arrival must find a listener.
    terrainLoader.OnTerrainLoad.Add(
        &terrainLoader, [&terrainLoader](const world::AssignedTerrainInfo& tile, const world::TerrainRoot& root) {
            // The same id names the tile for the loader and for MapModifier, so each tile is
            // dressed with the data prepared for its own place.
            const std::string& id = tile.generatedTerrainID;
            MapModifier::Add(root.GetObject()).Init({id, terrainLoader.TryGetModifierInputData(id), {}});
        });
    // Each tile lies beyond the exit of the one before: Chennai is left at the top, so NH_1 lies
    // one cell further that way and is entered from its bottom side. Vellore follows in the same
    // manner, and as the last one it has no exit.
    terrainLoader.PredefinedBounds(
        map, {{TerrainID::Chennai, world::GetTileSceneIndex("city"), TerrainMergeDirection::Top},
              {TerrainID::NH_1, world::GetTileSceneIndex("highway"), TerrainMergeDirection::Top},
              {TerrainID::Vellore, world::GetTileSceneIndex("small-town"), TerrainMergeDirection::None}});
}

// --- A way with what stands beside it ---

// Plazas ask for their toll, gates open, and a driver who has left the road is put back to where he last drove well.
// The ride ends in the box at the last stand.
class TerrainLoadingAndModifierControllersTesting : public Component {
    COMPONENT(TerrainLoadingAndModifierControllersTesting, Component)

private:
    void WhenStarted() {
        // Menu and clock are made first: OnTerrainLoaded, which may be called further down in this
        // method, hands the menu to the plazas, and the marker at the goal stops the clock.
        tollMenu = &facilities::TollMenu::Add(*GetObject().GetScene());
        timerController = &GetObject().AddComponent<vehicle::TimerController>();
        timerController->ResetStartTime();
        TerrainLoader& way = *Scenes::FindFirst<TerrainLoader>();
        way.OnTerrainLoad.Add(this, &TerrainLoadingAndModifierControllersTesting::OnTerrainLoaded);
        // Tiles that arrived before this component started raise no event for it any more, so they
        // are handled here. One whose scene root isn't set yet is left to the event.
        for (const world::BoundsAndTerrainInfo& tile : way.GetBoundsAndTerrainInfos()) {
            if (const Ref<SceneObject> root = tile.assignedTerrainInfo->sceneRootTransform) {
                OnTerrainLoaded(*tile.assignedTerrainInfo, *root->GetComponent<world::TerrainRoot>());
            }
        }
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Back to the road", this, &TerrainLoadingAndModifierControllersTesting::OnRePlacePlayer);
        panel.Say([this] { return DescribeRide(); });
    }

    std::string DescribeRide() const {
        constexpr int cash = 1000; // for tolls; the player's own isn't touched
        return Format("{0} {1:0} s, {2} cash left", _hasArrived ? "Arrived after" : "On the way for",
                      _hasArrived ? timerController->GetTotalTimeInSeconds() : timerController->GetElapsedSinceStart(),
                      cash - tollMenu->amountSpentedInToll);
    }

    void MarkDestination(const world::TerrainRoot& root) {
        for (const Ref<world::SpawnNodeItem>& place :
             root.GetObject().GetComponentsInChildren<world::SpawnNodeItem>()) {
            // The first factory that isn't a depot becomes the goal and ends the search, so a tile
            // gets at most one marker, and a tile without such a place gets none.
            if (place->isFactory && !place->isDepot) {
                auto& marker = facilities::StopMarker::Add(place->_spawnPoint->AddChild("Destination"));
                marker.Initialize(VehicleController::GetActive());
                marker.OnStoppedAtMarker.Add(this, [this](facilities::StopMarker&) {
                    // The flag switches the text of DescribeRide from the running time to the
                    // total.
                    _hasArrived = true;
                    timerController->SetTimerRunningStatus(false);
                });
                return;
            }
        }
    }

    void OnTerrainLoaded(world::AssignedTerrainInfo& tile, world::TerrainRoot& root) {
        // The last tile of a way has no exit, so the goal is marked there.
        if (tile.exitDirection == TerrainMergeDirection::None) {
            MarkDestination(root);
        }
        // A vehicle must be active by the time a tile arrives, as gates and plazas are bound to it
        // here.
        const Ref<SceneObject> playerTruck = &VehicleController::GetActive()->GetObject();
        if (const auto gates = root.GetComponent<facilities::OpenCloseGateController>()) {
            gates->Init(playerTruck);
        }
        // Tiles without a TollReference are passed over. All plazas share the one menu, from which
        // DescribeRide reads what was spent.
        if (const auto tolls = root.GetComponent<facilities::TollReference>()) {
            tolls->Initialize();
            for (const Ref<facilities::TollController>& plaza : tolls->GetTollControllers()) {
                plaza->Initialize(playerTruck, tollMenu);
            }
        }
    }

    void EachFrame() {
        constexpr double step = 2.0; // seconds
        const Ref<VehicleController> bus = VehicleController::GetActive();
        // Notes a pose at most every two seconds, and only with all wheels on the road. If one was
        // noted at 10.0 s and the bus leaves the road at 11.0 s, the pose from 10.0 s stays until
        // the bus is back.
        if (bus && Time::GetNow() > _noted + step && IsOnRoad(*bus)) {
            _noted = Time::GetNow();
            _position = bus->GetObject().GetPosition();
            _rotation = bus->GetObject().GetRotation();
        }
    }

    static bool IsOnRoad(const VehicleController& bus) {
        // A wheel in the air has no ground and fails the test, so a jump or a single wheel beside
        // the road keeps the pose from being noted.
        return std::ranges::all_of(bus.GetWheels(), [](const Ref<VehicleWheel>& wheel) {
            return wheel->GetGround() &&
                   wheel->GetGround()->GetObject().GetLayer() == static_cast<int>(foundation::Layer::Road);
        });
    }

    void OnRePlacePlayer() {
        // Before the first note there is nowhere to go back to, and the button does nothing.
        if (_noted > 0.0) {
            // Raised by half a unit so that the wheels don't start inside the road.
            VehicleController::GetActive()->GetBody()->Teleport(_position + Vector3{0, 0.5f, 0}, _rotation);
        }
    }

    Ref<facilities::TollMenu> tollMenu;
    Ref<vehicle::TimerController> timerController;
    bool _hasArrived = false;
    double _noted = 0.0; // game time; 0 before there is such a place
    Vector3 _position;
    Quaternion _rotation;
};

COMPONENT_CODE(TerrainLoadingAndModifierControllersTesting)

const TestPages pages = {
    {"older dressing", TestBase::Sky, "a bare tile is filled in the older way", &AddTester<ModifierTester>},
    {"chosen tiles", TestBase::Sky, "three tiles that an author has chosen", &PrefedinedTerrainLoadingTester},
    {"older ride", TestBase::Roads, "tolls, gates, the last stand and the way back on such roads",
     &AddTester<TerrainLoadingAndModifierControllersTesting>},
};

} // namespace

} // namespace older
