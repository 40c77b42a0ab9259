#pragma once
// AvatarID: the pictures that stand for the player and his company.

#include "engine/core/Fields.h"

namespace career {

GAME_ENUM(AvatarID, int, AvatarOne, AvatarTwo, AvatarThree, AvatarFour, AvatarFive, AvatarSix, AvatarSeven, AvatarEight,
          AvatarNine, AvatarTen, AvatarEleven, AvatarTwelve, AvatarThirteen, AvatarFourteen, AvatarFifteen,
          AvatarSixteen, AvatarSeventeen)

struct AvatarSaveItem {
    AvatarID playerAvatarID = AvatarID::AvatarOne;
    AvatarID companyAvatarID = AvatarID::AvatarOne;
    RECORD(AvatarSaveItem, playerAvatarID, companyAvatarID)
};

} // namespace career
