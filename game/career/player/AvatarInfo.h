#pragma once
// AvatarInfo: the pictures from which the player chooses one for himself and one for his company, and the level that
// each opens at. It is the resource "Career/Avatars". All of them are drawn by program.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/career/player/AvatarID.h"

#include <vector>

namespace career {

GAME_ENUM(AvatarType, int, PlayerAvatar, CompanyAvatar)

class AvatarSO : public engine::DataAsset {
    DATA_ASSET(AvatarSO, DataAsset)

public:
    AvatarType avatarType = AvatarType::PlayerAvatar;
    AvatarID avatarID = AvatarID::AvatarOne;
    std::int32_t unlockLevel = 1;
    FIELDS(avatarType, avatarID, unlockLevel)

    engine::Ref<engine::Sprite> GetAvatar() const; // drawn when it is first asked for
};

class AvatarInfo : public engine::DataAsset {
    DATA_ASSET(AvatarInfo, DataAsset)

public:
    std::vector<engine::Ref<AvatarSO>> playerAvatarSOs;
    std::vector<engine::Ref<AvatarSO>> companyAvatarSOs;
    FIELDS(playerAvatarSOs, companyAvatarSOs)

    // Makes the table known, with its pictures. Once, at the start.
    static void Register();

    bool TryGetPlayerAvatar(AvatarID id, engine::Ref<AvatarSO>& avatar) const;
    bool TryGetCompanyAvatar(AvatarID id, engine::Ref<AvatarSO>& avatar) const;
};

// The face that the player has chosen for himself.
engine::Ref<engine::Sprite> GetPlayersFace();

} // namespace career
