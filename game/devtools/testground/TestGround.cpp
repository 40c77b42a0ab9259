/*
 * Keeps the list of test pages and opens one by name on the base it asks for. Static TestPages
 * objects fill the list; the console commands set up in Register read it. Open leads the game
 * through an empty scene, where the saves are swapped for a copy, then loads the base, waits until
 * it is ready and adds the page's object to it. Begin lets one such task run at a time.
 */
#include "game/devtools/testground/TestGround.h"

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/devtools/testground/SavesCopy.h"
#include "game/devtools/testground/roads/TestVehicleController.h"
#include "game/devtools/testlab/RideSteps.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/SceneIndex.h"
#include "game/menus/MenuScreens.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenNames.h"
#include "game/ui/screens/ScreenTable.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;
using gameflow::BundleSceneLoader;
using gameflow::SceneIndex;

namespace devtools {

// Nothing is in it: while it is loaded, no scene uses the player's records.
static constexpr const char* groundScene = "test ground";

// The list is a static inside a function, so it exists at first use. The TestPages objects live in
// several source files, and C++ doesn't fix the order in which the statics of different files are
// made.
static std::vector<TestPage>& GetAllPages() {
    static std::vector<TestPage> pages;
    return pages;
}

TestPages::TestPages(std::initializer_list<TestPage> pages) {
    std::vector<TestPage>& all = GetAllPages();
    all.insert(all.end(), pages);
    // Sorted after each addition, so the list is by name whichever source file registers first.
    std::ranges::sort(all, {}, &TestPage::name);
}

const std::vector<TestPage>& TestGround::GetPages() { return GetAllPages(); }

// The reference points into the list itself, so it holds only as long as no further pages are
// added.
static const TestPage& FindPage(const std::string& name) {
    const auto& pages = TestGround::GetPages();
    const auto page = std::ranges::find(pages, name, &TestPage::name);
    if (page == pages.end()) {
        throw std::invalid_argument("There is no page \"" + name + "\"; test.list names them.");
    }
    return *page;
}

std::string RunCommand(const std::string& line) {
    std::string output;
    // The same string carries the answer of a command that ran and the reason of one that was
    // refused.
    if (!Console::Run(line, output)) {
        throw std::runtime_error(output);
    }
    return output;
}

// --- The base ---

static void BeginLoading(TestBase base) {
    const auto load = [](int sceneIndex) { BundleSceneLoader::GetInstance()->LoadSingleScene(sceneIndex); };
    // This merely starts the loading and returns; Open finds out through IsReady when the base
    // stands. The ride is started by a command, the others by the build index of their scene.
    switch (base) {
    case TestBase::Menu:
        return load(static_cast<int>(SceneIndex::Menu));
    case TestBase::Ride:
        RunCommand("ride.start Chennai Vellore");
        return;
    case TestBase::Footpaths:
        return load(Scenes::Find("traffic")->buildIndex);
    case TestBase::Tiles:
        return load(Scenes::Find("tiles")->buildIndex);
    case TestBase::Roads:
        return load(Scenes::Find("older roads")->buildIndex);
    case TestBase::Proving:
        return load(Scenes::Find("proving")->buildIndex);
    case TestBase::Sky:
        return load(Scenes::Find("sky")->buildIndex);
    }
}

// The empty scene must be gone and the loading screen closed. The menu must also show its home
// screen, and a ride must have come to AwaitingIgnition or a later phase.
static bool IsReady(TestBase base) {
    if (Scenes::GetActive().GetName() == groundScene || BundleSceneLoader::GetInstance()->IsLoadingScreenOpen()) {
        return false;
    }
    if (base == TestBase::Menu) {
        return ui::GetScreenController(menus::menuScreens)->IsScreenOpened(ui::screens::home);
    }
    return base != TestBase::Ride ||
           gameflow::GameManager::GetInstance()->GetPhase() >= gameflow::BootPhase::AwaitingIgnition;
}

// --- Opening ---

// A scene that is on its way comes first.
static bool IsAnythingLoading() {
    // While the boot scene is active the game is still starting, even if no loading screen is
    // open.
    return Scenes::GetActive().GetBuildIndex() == static_cast<int>(SceneIndex::Boot) ||
           BundleSceneLoader::GetInstance()->IsLoadingScreenOpen();
}

static Ref<SceneObject> openPage; // a page may outlive its scene

// The name is taken by value: the coroutine goes on over many frames and needs a copy of its own,
// as the caller's string may be gone by then.
Task<> TestGround::Open(std::string name) {
    constexpr double patience = 120.0; // seconds, for the longest loading
    const TestPage& page = FindPage(name);
    BundleSceneLoader::Create();
    co_await Until([] { return !IsAnythingLoading(); });
    if (openPage) {
        openPage->Destroy();
    }
    const std::shared_ptr<SceneLoad> ground = Scenes::Load(groundScene);
    // The copy of the saves may be made only after this, when the scene before has given way to
    // the empty one.
    co_await ground->Done();
    try {
        PlayInCopyOfSaves();
    } catch (...) {
        // The empty scene has nothing to show or press, so the menu is brought back before the
        // error goes on to the caller.
        BeginLoading(TestBase::Menu);
        throw;
    }
    RunCommand("menu.quiet");
    BeginLoading(page.base);
    const double end = Time::GetUnscaledNow() + patience;
    // The wait ends either way, ready or out of time; the check after it tells which it was.
    co_await Until([&] { return IsReady(page.base) || Time::GetUnscaledNow() > end; });
    if (!IsReady(page.base)) {
        throw std::runtime_error(Format("The base {0} of \"{1}\" doesn't come.", ToText(page.base), name));
    }
    openPage = &Scenes::GetActive().AddObject("Test " + name);
    page.open(*openPage);
}

// --- The commands ---

static void Report(const std::string& line) { RideSteps::Log("page", line); }

static Task<> OpenAll() {
    constexpr double secondsEach = 3.0;
    int failed = 0;
    for (const TestPage& page : TestGround::GetPages()) {
        // Errors are counted by difference, over the opening and the three seconds after it. If
        // the count goes from 4 to 6, the page is reported with 2 errors.
        const int errorsBefore = Log::GetErrorCount();
        try {
            co_await TestGround::Open(page.name);
            co_await RealSeconds(secondsEach);
        } catch (...) {
            // Caught within the loop, so that a page that doesn't open can't keep the later ones
            // from their turn.
            Log::Exception("opening \"" + page.name + "\"", std::current_exception());
        }
        const int errors = Log::GetErrorCount() - errorsBefore;
        // Counts pages, not errors: a page with 2 errors adds 1. With 20 pages and 3 failed, the
        // last line says 17 of 20.
        failed += errors > 0 ? 1 : 0;
        Report(Format("{0}: {1}", page.name, errors == 0 ? "well" : std::to_string(errors) + " errors"));
    }
    Report(
        Format("{0} of {1} pages opened well", TestGround::GetPages().size() - failed, TestGround::GetPages().size()));
    World::Quit();
}

static std::string ListPages(const std::vector<std::string>&) {
    std::string lines;
    for (const TestPage& page : TestGround::GetPages()) {
        lines += Format("{0,-28} {1,-10} {2}\n", page.name, ToText(page.base), page.shows);
    }
    return lines;
}

// One at a time: the way there is the whole game's.
static std::string Begin(const std::function<Task<>()>& begin) {
    // The task outlives this call, as it is done only many frames later. It is kept here so that
    // the next call can ask whether it has ended, and is then replaced.
    static std::optional<Task<>> running;
    if (running && !running->IsDone()) {
        throw std::invalid_argument("A page is being opened already.");
    }
    running.emplace(begin());
    return "";
}

static void BuildSky(Scene& scene) {
    // The scene is built in code and has only what is added here, so it needs a camera of its own.
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().farClip = 6000.0f;
    sky::AddSky(scene.AddObject("Sky"), {.hour = 15.0f});
}

void TestGround::Register() {
    Scenes::Register({.buildIndex = 140, .name = "sky", .build = BuildSky});
    TestVehicleController::RegisterScene();
    // The build function does nothing, which is what keeps this scene empty.
    Scenes::Register({.buildIndex = 107, .name = groundScene, .build = [](Scene&) {}});
    Console::Add("test.list", "names the pages on which parts of the game are tried by themselves", ListPages);
    Console::Add("test.open", "NAME: opens such a page, in a copy of the player's saves until the game ends",
                 [](const std::vector<std::string>& arguments) {
                     // Names may hold spaces: "test.open word filter" comes as two arguments and
                     // is joined to "word filter" again.
                     const std::string name = Join(arguments, " ");
                     // The result isn't needed. The call makes an unknown name throw at once,
                     // before a task is started.
                     FindPage(name);
                     return Begin([&] { return Open(name); });
                 });
    Console::Add("test.all", "opens them all one after another, says which failed, and ends the game",
                 [](const std::vector<std::string>&) { return Begin(&OpenAll); });
}

} // namespace devtools
