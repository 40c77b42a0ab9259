// Pages for the menu: ways on the map of the country, signboards, what the log tells of screens, and those of earlier
// versions.

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/company/offices/BranchOfficePathFinder.h"
#include "game/country/MapMenu.h"
#include "game/country/RouteDrawing.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/devtools/testground/roads/ObjectLogs.h"
#include "game/devtools/testground/roads/SmallTools.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/regions/RegionSO.h"

using namespace engine;
using foundation::GameDebug;
using world::NodePath;

namespace devtools {

namespace {

// --- Ways on the map ---

void LogWay(const char* heading, const NodePath& way) {
    std::string places = "path: ";
    for (const Ref<world::NodeItem>& place : way) {
        places += place->GetObject().GetName() + "\n";
    }
    GameDebug::Log(heading);
    GameDebug::Log(places);
}

void DrawWay(SceneObject& drawer, const NodePath& way) {
    if (way.size() > 1) {
        drawer.AddComponent<country::MinimapDrawRoute>().DrawRoute(way, world::RouteInfo::GetDistanceFromPath(way));
    }
}

// The shortest one, and the one through cities with an office.
void CityPathFindingTesting(SceneObject& page) {
    const Ref<country::MapMenu> map = country::MapMenu::GetInstance();
    map->Open();
    map->WhenReady([map, place = Ref(&page)] {
        world::RouteInfo::Place from, to;
        map->_routeInfo->TryGetTerrainItem(world::CityID::Chennai, from);
        map->_routeInfo->TryGetTerrainItem(world::CityID::Madurai, to);
        const Ref<world::NodeItem> start = from->GetComponent<world::NodeItem>();
        const Ref<world::NodeItem> end = to->GetComponent<world::NodeItem>();
        auto& offices = place->AddChild("Way through offices").AddComponent<company::BranchOfficePathFinder>();
        offices.pathFinder = map->_routeInfo->GetPathFinder();
        offices.Initialize();
        const NodePath bought = offices.FindPath(start, end);
        const NodePath shortest = offices.pathFinder->FindPath(start, end);
        LogWay("The path that is bought is as follows : ", bought);
        LogWay("The shortest path that is bought is as follows : ", shortest);
        DrawWay(offices.GetObject(), bought);
        DrawWay(place->AddChild("Shortest way"), shortest);
    });
}

// --- Screens ---

void ShowSignboard(SceneObject& page) {
    page.AddComponent<Canvas>().order = 50; // over the screens
    page.AddComponent<Screenshot>();
    Tester::Add(page);
}

// A screen's lists say when they move, and where they lie.
class ListTester : public Component {
    COMPONENT(ListTester, Component)

private:
    void WhenStarted() {
        OpenMenuScreen(ui::screens::drivers);
        StartRoutine(WatchLists());
    }

    Routine WatchLists() {
        co_await Until([] { return !Scenes::FindAll<ScrollView>().empty(); });
        co_await NextFrame(); // in which it is laid out
        for (const Ref<ScrollView>& list : Scenes::FindAll<ScrollView>()) {
            list->GetObject().AddComponent<LogScrollViewInfo>();
            list->GetObject().AddComponent<LogRectTransformInfo>().Log();
        }
    }
};

COMPONENT_CODE(ListTester)

// That of a bus on its card.
void EncodePicture(SceneObject& page) {
    const Ref<garage::VehicleSO> bus = garage::GarageInfo::Get().truckInfo->vehicleSOs.front();
    page.AddComponent<ImageEncodeToText>().img = bus->vehicleIcon->texture;
}

// --- Areas ---

// Which areas a state, a region and a city lie in: tables are looked up in this order.
class SplineTesting : public Component {
    COMPONENT(SplineTesting, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        for (const world::AreaType type : {world::AreaType::State, world::AreaType::Region, world::AreaType::City}) {
            std::string areas;
            for (const auto& area : world::RegionSO::Get().GetAreas({type, 1})) {
                areas += Format("{0}   : AreaType   {1}  AreaValue\n", area.areaType, area.value);
            }
            panel.AddText(areas);
        }
    }
};

COMPONENT_CODE(SplineTesting)

// --- Screens that open by themselves ---

void CitySelectionTester(SceneObject&) { RunCommand("screen.open Menu Map"); }
void CustomizationTest(SceneObject&) { RunCommand("older.show Parts"); }
void FontTester(SceneObject&) { RunCommand("older.show Lettering"); }
void TestRewrdScreen(SceneObject&) { RunCommand("older.show Reward Reveal"); }
void AnimationTester(SceneObject&) { RunCommand("older.show Reward Claim"); }

void CustomizationTesterNew(SceneObject&) {
    RunCommand("garage.add Capela");
    RunCommand("older.show First Customization");
}

const TestPages pages = {
    {"map ways", TestBase::Menu, "the shortest way, and that through offices", &CityPathFindingTesting},
    {"areas", TestBase::Menu, "the areas around a place", &AddTester<SplineTesting>},
    {"signboard", TestBase::Menu, "names in the letters of their states; S takes a picture", &ShowSignboard},
    {"lists", TestBase::Menu, "the log tells how lists move", &AddTester<ListTester>},
    {"picture as text", TestBase::Menu, "a picture in the log", &EncodePicture},
    {"city selection", TestBase::Menu, "where the company goes next", &CitySelectionTester},
    {"parts", TestBase::Menu, "wheels, guards and trinkets by themselves", &CustomizationTest},
    {"lettering", TestBase::Menu, "a name on the bus", &FontTester},
    {"first customization", TestBase::Menu, "the first such screen, with one more bus", &CustomizationTesterNew},
    {"reward reveal", TestBase::Menu, "cards that rise", &TestRewrdScreen},
    {"reward claim", TestBase::Menu, "cards that spin in", &AnimationTester},
};

} // namespace

} // namespace devtools
