// Pages for tiles by themselves: laid one after the other, dressed, and joined by their roads.

#include "engine/scene/Scene.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/roads/TileStage.h"
#include "game/devtools/testground/roads/WorldTesters.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"
#include "game/people/figures/PedestrianAIController.h"
#include "game/world/dressing/SceneAssetModifier.h"
#include "game/world/tiles/TileCatalogue.h"

using namespace engine;

namespace devtools {

namespace {

// --- A route that was made by hand ---

void ShowCuratedRoute(SceneObject& page) {
    auto& tester = page.AddComponent<CuratedTerrainGenerationTester>();
    tester.curatedTerrainGenerationSO =
        world::CuratedTerrainGenerationInfo::Load()->curatedTerrainGenerationSOs.front();
    TesterPanel& panel = TesterPanel::Add(page);
    panel.AddButton("Curate", &tester, &CuratedTerrainGenerationTester::Curate);
    panel.AddButton("Curate All", &tester, [] { CuratedTerrainGenerationTester::CurateAll(); });
    LookFromTheAir({-420, 260, -620}, {0, 0, 300});
}

// --- What stands on a tile ---

// Three seconds bare, and then as a city of its state.
class SceneAssetLoaderTester : public Component {
    COMPONENT(SceneAssetLoaderTester, Component)

public:
    world::AreaTypeData areaTypeData{world::AreaType::City, 1};
    FIELDS(areaTypeData)

private:
    Routine WhenStarted() {
        LookFromTheAir({-330, 190, -420}, {});
        const SceneObject& tile = LayTile(GetObject(), "town", {}, true);
        const Ref<world::SceneAssetModifier> sceneAssetModifier = tile.GetComponent<world::SceneAssetModifier>();
        co_await Seconds(3);
        const auto input = FindDressing(areaTypeData, world::TerrainType::CityMedium);
        co_await Wake(co_await sceneAssetModifier->Dress(input, 1));
    }
};

COMPONENT_CODE(SceneAssetLoaderTester)

// --- Roads that find each other ---

// Lanes are drawn as lines; the second tile comes two seconds later.
class RoadTemplateTestController : public Component {
    COMPONENT(RoadTemplateTestController, Component)

private:
    Routine WhenStarted() {
        LookFromTheAir({-60, 60, 380}, {0, 0, 520});
        LayTile(GetObject(), "city", {});
        RunCommand("traffic.graph");
        co_await Seconds(2);
        LayTile(GetObject(), "highway", {0, 0, world::tileSize});
    }

    void WhenDestroyed() { RunCommand("traffic.graph"); }
};

COMPONENT_CODE(RoadTemplateTestController)

// --- A scene that comes and goes ---

class TestingSceneLoading : public Component {
    COMPONENT(TestingSceneLoading, Component)

public:
    int sceneIndex = -1;
    FIELDS(sceneIndex)

    void LoadScene() { _load = Scenes::Load(sceneIndex, SceneLoadMode::Additive); }

    // Nothing happens before it is there.
    void UnloadScene() {
        if (IsSceneLoaded()) {
            Scenes::Unload(*_load->scene);
        }
    }

    bool IsSceneLoaded() const { return _load && _load->scene; }

private:
    std::shared_ptr<SceneLoad> _load;
};

COMPONENT_CODE(TestingSceneLoading)

void ShowSceneLoading(SceneObject& page) {
    auto& tester = page.AddComponent<TestingSceneLoading>();
    tester.sceneIndex = world::GetTileSceneIndex("small-town");
    TesterPanel& panel = TesterPanel::Add(page);
    panel.AddButton("Load Scene", &tester, &TestingSceneLoading::LoadScene);
    panel.AddButton("Unload Scene", &tester, &TestingSceneLoading::UnloadScene);
    panel.Say([&tester] { return tester.IsSceneLoaded() ? "It is there" : "It isn't there"; });
    LookFromTheAir({-330, 190, -420}, {});
    tester.LoadScene();
}

// --- Somebody on his round ---

void PedestrianAIControllerTester(SceneObject& page) {
    using enum people::PedestrianAnimationType;
    const Vector3 kerb{-12.5f, world::footpathHeight, -46};
    people::Figures::Add(page, people::Figure::Lady);
    page.AddComponent<people::FigureDriver>();
    page.SetPosition(kerb);
    page.AddComponent<people::PedestrianAIController>().waypoints = {{kerb + Vector3{0, 0, 12}, Idle}, {kerb, None}};
}

const TestPages pages = {
    {"curated route", TestBase::Sky, "all tiles of a route that was made by hand", &ShowCuratedRoute},
    {"dressing", TestBase::Sky, "a bare tile becomes a town", &AddTester<SceneAssetLoaderTester>},
    {"joined roads", TestBase::Sky, "the lanes of two tiles find each other", &AddTester<RoadTemplateTestController>},
    {"scene loading", TestBase::Sky, "a tile that comes and goes", &ShowSceneLoading},
    {"pedestrian", TestBase::Footpaths, "somebody walks from marker to marker", &PedestrianAIControllerTester},
};

} // namespace

} // namespace devtools
