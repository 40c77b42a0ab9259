#include "game/menus/JobBoardStandIn.h"

#include "engine/core/Log.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using gameflow::GameData;

namespace menus {

COMPONENT_CODE(JobBoardStandIn)

void JobBoardStandIn::AnnounceStandIn() {
    Log::Info("JobBoardStandIn is a stand-in: it offers one ride, always the same and unpaid.");
}

void JobBoardStandIn::Build(SceneObject& root) {
    JobBoardStandIn& screen = root.AddComponent<JobBoardStandIn>();
    const ui::ScreenFrame frame = ui::AddScreenFrame(screen, "Jobs", 1100.0f);
    ui::AddText(frame.content, "Nobody has a job for you yet. But you can take the empty bus out.");
    ui::AddSpace(frame.content);
    Button& drive =
        ui::AddButton(frame.content, "Drive from Chennai to Vellore", ui::ButtonKind::Primary, ui::Icon::Bus);
    drive.OnClicked.AddAuthored(&screen, &JobBoardStandIn::Drive);
    ui::AddMenuKey(drive, ui::MenuKey::Yes);
}

void JobBoardStandIn::Drive() {
    GameData& ride = *GameData::Load();
    ride.BeginRide();
    ride.playableRouteData.source = world::TerrainID::Chennai;
    ride.playableRouteData.destination = world::TerrainID::Vellore;
    ride.playableRouteData.needToVisitRestStop = false;
    ride.HandOver();
    gameflow::MainMenuController::GetInstance()->LoadGameScene();
}

} // namespace menus
