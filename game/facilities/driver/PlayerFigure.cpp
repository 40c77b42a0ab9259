#include "game/facilities/driver/PlayerFigure.h"

#include "game/career/player/AvatarPictures.h"
#include "game/career/player/PlayerData.h"

namespace facilities {

people::Figure GetPlayerFigure() {
    const career::AvatarID face = career::PlayerData::Instance()->avatarSaveItem.playerAvatarID;
    return career::GetSitter(face).isWoman ? people::Figure::WomanDriver : people::Figure::Conductor;
}

} // namespace facilities
