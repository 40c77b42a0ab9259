#include "game/career/player/AvatarInfo.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/render/Texture.h"
#include "game/career/player/AvatarPictures.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;

namespace career {

DATA_ASSET_CODE(AvatarSO)
DATA_ASSET_CODE(AvatarInfo)

// A row of four from the start, then one at each third level.
static int GetUnlockLevel(AvatarID id) { return 3 * std::min(static_cast<int>(id) / 4, 3); }

static std::string GetPicturePath(AvatarType type, AvatarID id) {
    return Format("Career/Avatars/{0}{1}", type == AvatarType::PlayerAvatar ? "Player" : "Company", ToText(id));
}

static std::unique_ptr<Sprite> Draw(AvatarType type, AvatarID id) {
    constexpr int pixels = 256;
    const std::string name(ToText(id));
    if (type == AvatarType::CompanyAvatar) {
        return std::make_unique<Sprite>(name, DrawCompanyBadge(id));
    }
    return std::make_unique<Sprite>(
        name, Texture::FromPicture(ui::PaintPortrait(GetSitter(id), pixels).ToPicture(), {.wrap = TextureWrap::Clamp}));
}

static Ref<AvatarSO> MakeAvatar(AvatarType type, AvatarID id) {
    Resources::Register(GetPicturePath(type, id), [type, id] { return Draw(type, id); });
    AvatarSO& avatar = CreateAsset<AvatarSO>(std::string(ToText(id)));
    avatar.avatarType = type;
    avatar.avatarID = id;
    avatar.unlockLevel = GetUnlockLevel(id);
    return &avatar;
}

Ref<Sprite> AvatarSO::GetAvatar() const { return Resources::Load<Sprite>(GetPicturePath(avatarType, avatarID)); }

void AvatarInfo::Register() {
    Resources::Register("Career/Avatars", [] {
        auto info = std::make_unique<AvatarInfo>();
        info->SetName("Avatars");
        for (const AvatarID id : EnumValues<AvatarID>()) {
            info->playerAvatarSOs.push_back(MakeAvatar(AvatarType::PlayerAvatar, id));
            info->companyAvatarSOs.push_back(MakeAvatar(AvatarType::CompanyAvatar, id));
        }
        return info;
    });
}

static bool Find(const std::vector<Ref<AvatarSO>>& avatars, AvatarID id, Ref<AvatarSO>& found,
                 std::string_view complaint) {
    const auto avatar = std::ranges::find_if(avatars, [id](const Ref<AvatarSO>& each) { return each->avatarID == id; });
    found = avatar != avatars.end() ? *avatar : nullptr;
    if (!found) {
        foundation::GameDebug::LogError(std::string(complaint) + std::string(ToText(id)));
    }
    return found != nullptr;
}

bool AvatarInfo::TryGetPlayerAvatar(AvatarID id, Ref<AvatarSO>& avatar) const {
    return Find(playerAvatarSOs, id, avatar, "[AvatarInfo/TryGetPlayerAvatar]: No avatarSO found for ID : ");
}

bool AvatarInfo::TryGetCompanyAvatar(AvatarID id, Ref<AvatarSO>& avatar) const {
    return Find(companyAvatarSOs, id, avatar, "[AvatarInfo/TryGetCompanyAvatar]: No avatarSO found for ID : ");
}

Ref<Sprite> GetPlayersFace() {
    Ref<AvatarSO> avatar;
    const AvatarID chosen = PlayerData::Instance()->avatarSaveItem.playerAvatarID;
    return Resources::Load<AvatarInfo>("Career/Avatars")->TryGetPlayerAvatar(chosen, avatar) ? avatar->GetAvatar()
                                                                                             : nullptr;
}

} // namespace career
