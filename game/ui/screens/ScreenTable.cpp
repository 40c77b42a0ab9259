#include "game/ui/screens/ScreenTable.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <memory>
#include <utility>

using namespace engine;

namespace ui {

namespace {

std::string GetControllerPath(const std::string& table) { return "UI/Controllers/" + table; }

template <class T>
std::unique_ptr<T> MakeAsset(const std::string& name) {
    auto asset = std::make_unique<T>();
    asset->SetName(name);
    return asset;
}

// It fills its holder, and waits there unseen.
void Build(SceneObject& root, const ScreenRow& row, CanvasScreenControllerSO& controller) {
    root.AddComponent<RectTransform>().Stretch();
    row.build(root);
    const Ref<CanvasScreen> screen = root.GetComponent<CanvasScreen>(); // a builder that adds none fails here
    screen->screenId = row.screen;
    screen->SetScreenController(&controller);
    screen->GetCanvasGroup().Show(false);
}

Ref<CanvasScreenResourceIdSO> MakeResource(const ScreenRow& row, const std::string& path) {
    const std::string name(row.screen.text);
    auto& place = CreateAsset<ResourceID>(name);
    place.path = path;
    auto& resource = CreateAsset<CanvasScreenResourceIdSO>(name);
    resource.screenId = row.screen;
    resource.unloadAfter = row.unloadAfter;
    resource.resourceID = &place;
    return &resource;
}

void CheckTable(const ScreenTable& table, const CanvasScreenControllerSO& controller) {
    std::vector<std::string> faults = controller.ValidateConfiguration();
    const auto expectRow = [&](ScreenName screen, const std::string& use) {
        const auto rows =
            std::ranges::count(table.screens, screen.text, [](const ScreenRow& r) { return r.screen.text; });
        if (rows != 1) {
            faults.push_back(use + " \"" + std::string(screen.text) + "\" has " + std::to_string(rows) + " rows");
        }
    };
    expectRow(table.defaultScreen, "the default screen");
    expectRow(table.popUp, "the pop-up");
    for (const ScreenRow& row : table.screens) {
        expectRow(row.screen, "the screen");
        for (const ScreenName parent : row.parents) {
            expectRow(parent, "the parent of " + std::string(row.screen.text) + ",");
        }
    }
    for (const std::string& fault : faults) {
        Log::Error("[ScreenTable] " + table.name + ": " + fault);
    }
}

} // namespace

Ref<CanvasScreenIdSO> ScreenName::GetId() const {
    if (text.empty()) {
        return {};
    }
    const std::string path = "UI/Screens/" + std::string(text);
    if (const auto known = Resources::Load<CanvasScreenIdSO>(path)) {
        return known;
    }
    Resources::Register(path, [name = std::string(text)] { return MakeAsset<CanvasScreenIdSO>(name); });
    return Resources::Load<CanvasScreenIdSO>(path);
}

void AddScreens(const std::string& table, const std::vector<ScreenRow>& screens) {
    CanvasScreenControllerSO& controller = *GetScreenController(table);
    auto& resources = controller.screenResources;
    std::ptrdiff_t place = resources.empty() ? 0 : 1;
    for (const ScreenRow& row : screens) {
        const std::string path = "UI/" + table + "/" + std::string(row.screen.text);
        Resources::RegisterTemplate(path, [row, &controller](SceneObject& root) { Build(root, row, controller); });
        resources.insert(resources.begin() + place++, MakeResource(row, path));
        row.screen.GetId()->screenParents.assign(row.parents.begin(), row.parents.end());
    }
}

void RegisterScreens(const ScreenTable& table) {
    Resources::Register(GetControllerPath(table.name),
                        [name = table.name] { return MakeAsset<CanvasScreenControllerSO>(name); });
    CanvasScreenControllerSO& controller = *GetScreenController(table.name);
    controller.Reset(); // it may know the screens of an earlier start
    controller.screenResources.clear();
    controller.SetDefaultScreen(table.defaultScreen);
    controller.SetPopUp(table.popUp);
    AddScreens(table.name, table.screens);
    CheckTable(table, controller);
}

Ref<CanvasScreenControllerSO> GetScreenController(const std::string& table) {
    return Resources::Load<CanvasScreenControllerSO>(GetControllerPath(table));
}

// Pop-ups lie over everything else in their scene, and keep fingers from it.
static SceneObject& AddPopUpCanvas(SceneObject& canvas) {
    SceneObject& object = canvas.GetScene()->AddObject("Pop-ups");
    object.AddComponent<Canvas>().order = 40;
    return object;
}

void AddScreenHolders(SceneObject& canvas, const std::string& table) {
    const Ref<CanvasScreenControllerSO> controller = GetScreenController(table);
    for (const Ref<CanvasScreenResourceIdSO>& resource : controller->screenResources) {
        const bool isPopUp = resource->screenId == controller->GetPopUp();
        SceneObject& object = (isPopUp ? AddPopUpCanvas(canvas) : canvas).AddChild(resource->GetName());
        object.SetActive(false); // until the holder knows its screen
        object.AddComponent<RectTransform>().Stretch();
        CanvasScreenHolder& holder = object.AddComponent<CanvasScreenHolder>();
        holder.canvasScreenController = controller;
        holder.screenId = resource->screenId;
        object.SetActive(true);
    }
}

// Once the scene's own first screen is open: it would stay open under this one.
static Task<> OpenAfterOthers(Ref<CanvasScreenControllerSO> controller, Ref<CanvasScreenIdSO> screenId,
                              ScreenData data) {
    co_await Until([controller] { return !controller->IsAnyScreenLoading(); });
    co_await NextFrame();
    co_await controller->UpdateScreen(screenId, ScreenParameter::OpenExclusive().SetData(std::move(data)));
}

void OpenScreenWhenReady(const std::string& table, const std::string& screen, ScreenData data) {
    const auto controller = GetScreenController(table);
    if (!controller) {
        throw std::invalid_argument("There is no screen table \"" + table + "\".");
    }
    const auto& all = controller->screenResources;
    const auto found = std::ranges::find(all, screen, [](const auto& resource) { return resource->GetName(); });
    if (found == all.end()) {
        throw std::invalid_argument("There is no screen \"" + screen + "\" in the table " + table + ".");
    }
    OpenAfterOthers(controller, (*found)->screenId, std::move(data));
}

static std::string OpenScreen(const std::vector<std::string>& arguments) {
    if (arguments.size() < 2) {
        throw std::invalid_argument("needs the name of a screen table and that of a screen in it.");
    }
    OpenScreenWhenReady(arguments[0], Join({arguments.begin() + 1, arguments.end()}, " ")); // some have several words
    return "";
}

// What outlives the scene, as the loading screen, goes on unseen, and is there again for the next one.
static std::string HideInterface(const std::vector<std::string>& /*arguments*/) {
    static std::vector<Ref<Canvas>> hidden;
    [[maybe_unused]] static const Token listener = Scenes::OnAllUnloaded.Add([] {
        for (const Ref<Canvas>& canvas : std::exchange(hidden, {})) {
            if (canvas) {
                canvas->SetEnabled(true);
            }
        }
    });
    for (const Ref<Canvas>& canvas : Canvas::GetAll()) {
        canvas->SetEnabled(false);
        hidden.push_back(canvas);
    }
    return {};
}

void AddScreenCommands() {
    Console::Add("screen.open", "TABLE SCREEN: opens a screen, as \"screen.open Demo Jobs\"", &OpenScreen);
    Console::Add("screen.hide", "hides the whole interface until the next scene, for pictures of the world",
                 &HideInterface);
}

} // namespace ui
