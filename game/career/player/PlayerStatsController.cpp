#include "game/career/player/PlayerStatsController.h"

#include "game/career/player/AvatarInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace career {

COMPONENT_CODE(PlayerStatsController)

static Label& AddFigure(SceneObject& window, Icon icon, std::string name) {
    return AddText(AddListRow(window, icon, std::move(name)).end, "", TextKind::Number);
}

void PlayerStatsController::Build(SceneObject& root) {
    PlayerStatsController& screen = root.AddComponent<PlayerStatsController>();
    const ScreenFrame frame = AddScreenFrame(screen, "Statistics", 1100.0f);
    FitToContent(frame);
    LinearLayout& player = AddRow(frame.content);
    player.alignment = ChildAlignment::MiddleLeft;
    screen.playerAvatar = &AddIcon(player.GetObject(), Icon::Driver, 140.0f);
    screen.playerName = &ShowAsWritten(AddText(player.GetObject(), "", TextKind::Heading));
    screen.driversCount = &AddFigure(frame.content, Icon::Driver, "Drivers");
    screen.vehicleCount = &AddFigure(frame.content, Icon::Bus, "Buses");
    screen.distanceTravelled = &AddFigure(frame.content, Icon::Route, "Kilometres driven");
    screen.passengerPicked = &AddFigure(frame.content, Icon::People, "Passengers");
    screen.jobsTaken = &AddFigure(frame.content, Icon::Job, "Rides");
    screen.moneyEarned = &AddFigure(frame.content, Icon::Cash, "Money spent");
}

void PlayerStatsController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    const auto player = PlayerData::Instance();
    const auto stats = PlayerStatsData::Instance();
    playerAvatar->SetSprite(GetPlayersFace());
    playerName->SetText(player->playerName);
    driversCount->SetText(std::to_string(askDrivers ? askDrivers() : 0));
    vehicleCount->SetText(std::to_string(askBuses ? askBuses() : 0));
    distanceTravelled->SetText(std::to_string(stats->totalDistanceDriven));
    passengerPicked->SetText(std::to_string(stats->noOfPassengerPicked));
    jobsTaken->SetText(std::to_string(player->noOfTripFinishCount));
    moneyEarned->SetText(foundation::CashFormatUtility::ToCashFormat(stats->overAllMoneyEarned));
}

} // namespace career
