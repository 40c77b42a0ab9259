#include "game/menus/MenuScene.h"

#include "engine/assets/Resources.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/career/topbar/TopBar.h"
#include "game/country/MapMenu.h"
#include "game/gameflow/SceneIndex.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/menu/MilestoneCompleteMessagePopUp.h"
#include "game/jobs/contracts/ContractJobGenerationSystem.h"
#include "game/jobs/quick/QuickJobGenerationSystem.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/YardBus.h"
#include "game/menus/drivers/EmployeeDriveStatusController.h"
#include "game/menus/onboarding/NewOnBoardingController.h"
#include "game/menus/yard/YardCamera.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"
#include "game/people/figures/PedestrianAIController.h"
#include "game/people/figures/RandomAnimationPlayer.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/yard/CompanyYard.h"
#include "game/world/yard/GarageHall.h"

using namespace engine;
using gameflow::MainMenuController;
using gameflow::SceneIndex;

namespace menus {

namespace {

// The way back by Esc or the gamepad's east button, in every screen of the menu.
class MenuKeys : public Component {
    COMPONENT(MenuKeys, Component)

private:
    void EachFrame() {
        if (services::AdController::IsFullscreenAdShowing()) {
            return;
        }
        ui::CanvasScreenControllerSO& controller = *ui::GetScreenController(menuScreens);
        const bool isEastPressed = Input::WasPressed(GamepadButton::East) && !Input::isTyping; // else it ends that
        if (Input::WasKeyReleased(Key::Escape) || isEastPressed) {
            GoBack(controller);
        }
    }

    static void GoBack(ui::CanvasScreenControllerSO& controller) {
        if (controller.IsScreenOpened(ui::screens::popUp)) {
            controller.TryGetScreen<ui::PopUpController>(ui::screens::popUp)->_closeButton->Click();
        } else if (!controller.IsAtDefaultScreen()) {
            controller.GoBack();
        }
    }
};

COMPONENT_CODE(MenuKeys)

// Behind a question the map of the country rests, in grey.
class RestingMap : public Component {
    COMPONENT(RestingMap, Component)

private:
    void EachFrame() {
        const country::MapMenu& map = *country::MapMenu::GetInstance();
        const bool isAsking = ui::GetScreenController(menuScreens)->IsScreenOpened(ui::screens::popUp);
        if (map.IsReady() && std::exchange(_isAsking, isAsking) != isAsking) {
            using enum cameras::CameraMovementState;
            map.GetCountry().GetCamera().ChangeCameraState(isAsking ? CantMoveAndZoom : CanMoveAndZoom, true);
        }
    }

    bool _isAsking = false;
};

COMPONENT_CODE(RestingMap)

void BuildMenu(Scene& scene) {
    SceneObject& interface = scene.AddObject("Interface");
    interface.AddComponent<Canvas>();
    ui::AddScreenHolders(interface, menuScreens);
    interface.AddComponent<MenuKeys>();
    ui::AddFlyAnimations(scene);
    gameflow::MilestoneCompleteMessagePopUp::Add(scene);

    SceneObject& root = scene.AddObject("Menu");
    MainMenuController& menu = root.AddComponent<MainMenuController>();
    menu._screenController = ui::GetScreenController(menuScreens);
    menu._bgmSource = &ui::MusicPlayer::Add(root, ui::MusicPiece::Menu);
    const auto getChannel = [](const char* name) {
        return Resources::Load<foundation::GameEventSO>(std::string("Events/Menu/") + name);
    };
    menu._onDataLoaded = getChannel("DataLoaded");
    menu._refreshFreightJobs = getChannel("RefreshContracts");
    menu._refreshQuickJobs = getChannel("RefreshQuickJobs");
    menu._removeFreightJob = getChannel("RemoveContract");
    menu.topBarMenu = &career::AddTopBar(scene, menu._screenController);
    menu.routeInfo = Instantiate(*Resources::LoadTemplate("World/Map Places"), &root).GetComponent<world::RouteInfo>();
    country::MapMenu::Add(scene, menu.routeInfo).GetObject().AddComponent<RestingMap>();
    EmployeeDriveStatusController::Add(root);
    root.AddComponent<NewOnBoardingController>();
    jobs::QuickJobGenerationSystem::Add(root, menu.routeInfo);
    jobs::ContractJobGenerationSystem::Add(root, menu.routeInfo);
}

// People of the street behind the yard.
void AddNeighbours(Scene& scene) {
    namespace animations = people::animations;
    using enum people::PedestrianAnimationType;
    SceneObject& street = scene.AddObject("Neighbours");
    const auto add = [&](people::Figure figure, int look, Vector3 place, float yaw) -> SceneObject& {
        SceneObject& person = street.AddChild(std::string(ToText(figure)));
        person.SetLocalPose(place, Quaternion::Euler(0, yaw, 0));
        people::Figures::Add(person, figure, look);
        person.AddComponent<people::FigureDriver>();
        return person;
    };
    const auto walk = [&](people::Figure figure, int look, std::vector<people::WaypointForPedestrian> way) {
        auto& walker = add(figure, look, way.back().place, 90).AddComponent<people::PedestrianAIController>();
        walker.speed = people::Figures::GetInfo(figure).walkSpeed;
        walker.work = animations::talk;
        walker.waypoints = std::move(way);
    };
    walk(people::Figure::Lady, 2, {{{-14, 0, 11}, None}, {{-11.3f, 0, 12.2f}, Idle}, {{16, 0, 10.5f}, None}});
    walk(people::Figure::Uncle, 4, {{{15.5f, 0, 12.5f}, DoingAction}, {{-16, 0, 10.3f}, None}, {{22, 0, 9.6f}, None}});
    walk(people::Figure::SchoolBoy, 1, {{{19, 0, 9.2f}, None}, {{-19, 0, 9.8f}, None}});
    const auto stand = [&](people::Figure figure, int look, Vector3 place, float yaw) {
        add(figure, look, place, yaw).AddComponent<people::RandomAnimationPlayer>().clipList = {
            animations::talk, animations::eating, animations::talk};
    };
    stand(people::Figure::KurtaMan, 3, {-8.9f, 0, 12.3f}, 80);
    stand(people::Figure::Clerk, 6, {-8.0f, 0, 12.4f}, 265);
}

void BuildYard(Scene& scene) {
    SceneObject& busPlace = world::BuildCompanyYard(scene);
    busPlace.AddComponent<YardBus>();
    AddNeighbours(scene);
    std::vector<Ref<SceneObject>> outside;
    for (SceneObject* object : scene.GetRootObjects()) {
        if (object->GetComponent<Camera>()) {
            object->AddComponent<YardCamera>();
        }
        if (object->GetName() == "Yard" || object->GetName() == "Neighbours") {
            outside.emplace_back(object);
        }
    }
    world::GarageHall::Add(scene, busPlace, std::move(outside));
}

} // namespace

void RegisterMenuScenes() {
    Scenes::Register({.buildIndex = static_cast<int>(SceneIndex::Menu), .name = "menu", .build = BuildMenu});
    Scenes::Register({.buildIndex = static_cast<int>(SceneIndex::MenuSurroundings),
                      .name = "yard",
                      .build = BuildYard,
                      .isKept = true});
}

} // namespace menus
