/*
 * Builds the test scene for downloaded buses in one of two forms. The console command notes the
 * form in showsList and loads the scene; Build then adds the place, the bundle server and either
 * the list's panel or the whole catalogue. The menu pages run the same command, so they depend on
 * RegisterBundlesScene having been called.
 */
#include "game/devtools/bundles/BundlesScene.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/devtools/bundles/AllAssetManager.h"
#include "game/devtools/bundles/AssetBundleTester.h"
#include "game/devtools/bundles/BundleServer.h"
#include "game/devtools/bundles/WrapperClass.h"
#include "game/devtools/buses/BusesScene.h"
#include "game/devtools/testground/TestGround.h"
#include "game/sky/SkyWeatherSystem.h"

using namespace engine;

namespace devtools {

namespace {

constexpr const char* sceneName = "bundles";

// Outlives the scene, since Build gets nothing but the scene and has no other way to learn what
// the command asked for.
bool showsList = false; // of a server, in place of the catalogue

// The bus comes to stand in the right half of the picture.
void AddPlace(Scene& scene) {
    AddTestPlane(scene);
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().fieldOfView = 30.0f;
    camera.SetPosition({-13, 6.5f, 18});
    camera.LookAt({1.5f, 1.4f, 2.5f});
    sky::AddSky(scene.AddObject("Sky"), {.hour = 15.0f});
}

// Puts the parts on one service object and joins them by hand. Manager, loader and installer must
// point to the same AssetBundleDownload, so that they work on the same downloads.
void AddCatalogue(Scene& scene, SceneObject& service) {
    auto& manager = service.AddComponent<AllAssetManager>();
    manager.assetBundleInfo = Resources::Load<AssetBundleInfo>("Bundles/Catalogue");
    manager.assetBundleDownload = &service.AddComponent<AssetBundleDownload>();
    auto& loader = service.AddComponent<AssetBundleLoader>();
    loader.assetBundleDownload = manager.assetBundleDownload;
    SceneObject& screen = scene.AddObject("Download Screens");
    screen.AddComponent<Canvas>();
    auto& installer = service.AddComponent<AssetInstaller>();
    installer.assetBundleDownload = manager.assetBundleDownload;
    // The wide panel belongs to the installer, and the tester gets it as its first one; the card
    // added at the end is the tester's alone.
    installer.downloadLoadingItem = &DownloadLoadingItem::Add(screen, true);

    auto& tester = service.AddComponent<AssetBundleTester>();
    tester.assetInstaller = &installer;
    tester.assetDownloadAndLoader = &loader;
    tester.permission = &service.AddComponent<PermissionCheckingStatus>();
    // Both look into the catalogue, so assetBundleInfo has to be set before.
    tester.tarva407 = manager.GetAssetFromID(AssetBundleID::Tarva407);
    tester.tarva407Cargo = manager.GetAssetFromID(AssetBundleID::Tarva407Cargo);
    tester.downloadLoadingItem1 = installer.downloadLoadingItem;
    tester.downloadLoadingItem2 = &DownloadLoadingItem::Add(screen, false);
}

void Build(Scene& scene) {
    AddPlace(scene);
    SceneObject& service = scene.AddObject("Service");
    // Added before the parts that download, in both forms, because its address exists only while
    // it runs.
    service.AddComponent<BundleServer>();
    if (showsList) {
        service.AddComponent<WrapperClass>().assMan = &service.AddComponent<AssetsManager>();
    } else {
        AddCatalogue(scene, service);
    }
}

std::string Show(const std::vector<std::string>& arguments) {
    // Any argument chooses the list, not just the word "list"; without one the command returns to
    // the catalogue. It must be set before the scene loads, as Build reads it.
    showsList = !arguments.empty();
    Scenes::Load(sceneName);
    return "";
}

const TestPages pages = {
    {"bundles", TestBase::Menu, "a bus that no build contains", [](SceneObject&) { RunCommand("bundles.show"); }},
    {"bundle list", TestBase::Menu, "the same by a server's list",
     [](SceneObject&) { RunCommand("bundles.show list"); }},
};

} // namespace

void RegisterBundlesScene() {
    // The name is the one Show loads by, so both use sceneName.
    Scenes::Register({.buildIndex = 120, .name = sceneName, .build = Build});
    Console::Add("bundles.show", "[list]: downloads a bus that no build contains, by the catalogue or a server's list",
                 Show);
}

} // namespace devtools
