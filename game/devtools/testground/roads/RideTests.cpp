// Pages for whole rides: whether they begin well, and whether one that was left goes on where it was.

#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/roads/GameTester.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/SceneIndex.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"

using namespace engine;
using gameflow::GameData;
using gameflow::GameManager;
using gameflow::PlayerPositionSaveMode;
using gameflow::PlayerPositionSerializer;
using gameflow::SpawnFrom;

namespace devtools {

namespace {

// Two buttons that leave the ride and begin it again: from where the bus is, or from its start.
class CheckPointTestController : public Component {
    COMPONENT(CheckPointTestController, Component)

public:
    // The two buttons differ only in the mode they pass on; everything else about leaving and
    // beginning again is shared in BeginAgain.
    void NotEndScreenReachedSoSave() { BeginAgain(PlayerPositionSaveMode::WriteSaveData); }
    void EndScreenReachedClear() { BeginAgain(PlayerPositionSaveMode::ClearSaveData); }

    // Each step of this chain is followed without a test, so a ride with a current terrain has to
    // be there when it is called.
    static std::string GetTile() { return GetSerializer()->GetCurrentTerrain()->GetCurrentTerrainID(); }

private:
    static Ref<PlayerPositionSerializer> GetSerializer() {
        return GameManager::GetInstance()->checkPoints->GetSerializer();
    }
    static void BeginAgain(PlayerPositionSaveMode mode);
};

COMPONENT_CODE(CheckPointTestController)

void CheckPointTestController::BeginAgain(PlayerPositionSaveMode mode) {
    // The one mode decides two things that must agree: what the serializer is told about saved
    // data, and further down where the bus is to appear.
    PlayerPositionSerializer& serializer = *GetSerializer();
    serializer.BeginKeeping();
    serializer.SetPlayerPositionSaveMode(mode);
    serializer.Complete();
    GameData& ride = *GameData::Load();
    // The whole record is replaced, so nothing of an earlier way of loading stays in it. The route
    // goes into a vector of its own behind a shared pointer, which does not hang on the tracker of
    // the ride that is being left.
    ride.playableRouteData.routeLoadTypeData = {
        .loadType = gameflow::RouteLoadType::UseCustomTerrainGenRouteFromGameData,
        .terrainGenData = std::make_shared<const std::vector<world::TerrainGenData>>(
            GameManager::GetInstance()->route->_routeAvaialablityTracker->GetFullRoute())}; // over the same tiles
    // WriteSaveData gives GameDataAndCheckPointSaveData, so the bus can go on from what was kept;
    // ClearSaveData gives GameData alone.
    ride.vehicleSpawnData.spawnFrom =
        mode == PlayerPositionSaveMode::WriteSaveData ? SpawnFrom::GameDataAndCheckPointSaveData : SpawnFrom::GameData;
    // This comes last, since the ride that begins has to find its route and its spawn choice
    // already in GameData.
    gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(gameflow::SceneIndex::Ride));
}

void ShowCheckPoints(SceneObject& page) {
    auto& tester = page.AddComponent<CheckPointTestController>();
    TesterPanel& panel = TesterPanel::Add(page);
    panel.AddButton("Leave and go on", &tester, &CheckPointTestController::NotEndScreenReachedSoSave);
    panel.AddButton("Leave and begin anew", &tester, &CheckPointTestController::EndScreenReachedClear);
    // The tile is looked up when the function runs, not when the page is built, so the line can
    // follow the bus from one terrain to the next.
    panel.Say([] { return "current Terrain is " + CheckPointTestController::GetTile(); });
}

// Half a minute each.
void BeginRides(SceneObject&) {
    // This is a reference to the asset and not a local copy, so the address given to the tester
    // below does not point into this function.
    auto& cases = CreateAsset<GameTesterDataSO>("Ride Starts");
    using enum world::TerrainID;
    // Only the first pair names its type. The list takes its element type from that one, and the
    // other braces are built to match, so the first must stay spelled out.
    for (const auto& [from, to] : {std::pair{Chennai, Vellore}, {Salem, Attur}, {Madurai, Tenkasi}}) {
        cases.gameTesterDatas.push_back({from, to, false, false, ""});
    }
    GameTester::Begin(&cases);
}

// The check point page stands on a ride because its buttons reach for the check points and the
// route of the running GameManager. The other page touches neither and can begin from the menu.
const TestPages pages = {
    {"check points", TestBase::Ride, "a ride that is left goes on, or begins anew", &ShowCheckPoints},
    {"ride starts", TestBase::Menu, "whether the bus stands on its wheels, in three cities", &BeginRides},
};

} // namespace

} // namespace devtools
