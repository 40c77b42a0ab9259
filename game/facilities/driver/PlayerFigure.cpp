#include "game/facilities/driver/PlayerFigure.h"

#include "game/career/player/AvatarPictures.h"
#include "game/career/player/PlayerData.h"

namespace facilities {

people::Figure GetPlayerFigure() {
    return people::Figures::PortrayDriver(
        career::GetSitter(career::PlayerData::Instance()->avatarSaveItem.playerAvatarID));
}

} // namespace facilities
