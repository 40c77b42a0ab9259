#include "game/gameflow/driver/LinesAhead.h"

#include "engine/core/Format.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/sounds/SoundManager.h"

using namespace engine;

namespace gameflow {

float LinesAhead::FindBoom() const {
    float nearest = infinity;
    for (const auto& plaza : GameManager::GetInstance()->tolls->GetTollControllers()) {
        for (const facilities::TollStopPointData& lane : plaza->_tollPointReference->tollStopPointDatas) {
            const float line = _bus.FindOnWay(lane.stopPoint->GetPosition());
            if (!plaza->IsPayed() && line > _bus.GetDistance()) {
                nearest = std::min(nearest, line);
            }
        }
    }
    return nearest;
}

void LinesAhead::PayToll() const {
    const facilities::TollMenu& menu = *GameManager::GetInstance()->tolls->_tollMenu;
    if (_bus.HasWheel() && menu.IsOpen() && _bus.IsWaiting()) {
        menu.tollPayButton->OnClicked.Raise();
        ui::SoundManager::Play(ui::SoundType::moneydecrease);
        ui::ShowToast(Format("Toll paid: {0}, taken from this ride's pay",
                             foundation::CashFormatUtility::ToCashFormat(ui::GetCost(*menu.tollPayButton)->amount)));
    }
}

} // namespace gameflow
