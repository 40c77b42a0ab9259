#include "game/facilities/driver/PlayerFigure.h"

#include "game/career/player/AvatarPictures.h"
#include "game/career/player/PlayerData.h"

namespace facilities {

people::Figure GetPlayerFigure() {
    using people::Figure;
    const ui::Sitter face = career::GetSitter(career::PlayerData::Instance()->avatarSaveItem.playerAvatarID);
    const bool isGrey = face.hairColor == career::greyHair;
    if (face.isWoman) {
        return isGrey ? Figure::GreyWomanDriver : Figure::WomanDriver;
    }
    return face.hair == ui::Hairstyle::Turban ? Figure::SikhDriver : isGrey ? Figure::GreyDriver : Figure::Conductor;
}

} // namespace facilities
