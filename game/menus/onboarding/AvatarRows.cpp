#include "game/menus/onboarding/AvatarRows.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/career/player/AvatarPictures.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/Placing.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>
#include <utility>

using namespace engine;
using namespace ui;
using career::AvatarID;
using career::AvatarInfo;
using career::AvatarSO;
using career::AvatarType;

namespace menus {

COMPONENT_CODE(AvatarRows)

static constexpr float cardSize = 158.0f;
static constexpr std::size_t facesPerRow = 4; // the paper has room for them

static const std::vector<Ref<AvatarSO>>& GetAvatars(AvatarType type) {
    const Ref<AvatarInfo> info = Resources::Load<AvatarInfo>("Career/Avatars");
    return type == AvatarType::PlayerAvatar ? info->playerAvatarSOs : info->companyAvatarSOs;
}

Image& AddAvatar(SceneObject& parent, AvatarType type, AvatarID id) {
    if (type == AvatarType::CompanyAvatar) {
        Ref<AvatarSO> avatar;
        Resources::Load<AvatarInfo>("Career/Avatars")->TryGetCompanyAvatar(id, avatar);
        Image& badge = parent.AddChild("Badge").AddComponent<Image>();
        badge.takesPointers = false;
        badge.SetSprite(avatar->GetAvatar());
        badge.GetComponent<RectTransform>()->Stretch();
        return badge;
    }
    Image& face = AddPainted(parent, Format("Face {0}", ToText(id)),
                             [id] { return PaintPortrait(career::GetSitter(id), 320); }, {100, 100});
    face.GetComponent<RectTransform>()->Stretch();
    return face;
}

AvatarRows& AvatarRows::Add(SceneObject& parent, AvatarType type) {
    LinearLayout& list = AddList(parent, "Avatars", 10.0f);
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    AvatarRows& rows = parent.AddComponent<AvatarRows>();
    rows.type = type;
    rows.rows = &list.GetObject();
    return rows;
}

void AvatarRows::CreateCards(AvatarID chosen) {
    foundation::DestroyAllChild(*rows);
    _cards.clear();
    const int level = career::PlayerData::Instance()->gameLevel;
    int current = 0;
    Ref<SceneObject> row = &AddRow(*rows, 14.0f).GetObject();
    for (const Ref<AvatarSO>& avatar : GetAvatars(type)) {
        const bool isLocked = level < avatar->unlockLevel;
        const bool isNextLevel = avatar->unlockLevel > std::exchange(current, avatar->unlockLevel);
        if (isNextLevel && isLocked) {
            AddFact(*rows, Icon::Lock, Format("Level {0} Required", current), colors::softInk, colors::softInk, 28);
        }
        if (isNextLevel || row->GetChildren().size() == facesPerRow) {
            row = &AddRow(*rows, 14.0f).GetObject();
        }
        AddCard(*row, *avatar, isLocked);
    }
    Choose(chosen);
}

void AvatarRows::AddCard(SceneObject& row, const AvatarSO& avatar, bool isLocked) {
    SceneObject& card = row.AddChild(std::string(ToText(avatar.avatarID)));
    Image& ground = card.AddComponent<Image>();
    ground.box.radius = cardSize / 2; // for the ring that keys move
    ground.SetColor(Color::White().WithAlpha(0));
    FixSize(ground, {cardSize, cardSize});
    Image& ring = card.AddChild("Ring").AddComponent<Image>();
    ring.takesPointers = false;
    ring.GetComponent<RectTransform>()->Stretch(-1, -1, -1, -1);
    ring.box = {.radius = cardSize, .ring = 8};
    ring.SetColor(colors::sun);
    SceneObject& frame = card.AddChild("Frame");
    frame.AddComponent<RectTransform>().Stretch(11, 11, 11, 11);
    Image& picture = AddAvatar(frame, type, avatar.avatarID);
    if (isLocked) {
        picture.SetColor(Color{0.62f, 0.66f, 0.8f, 0.62f});
        Image& lock = card.AddChild("Lock").AddComponent<Image>();
        lock.takesPointers = false;
        lock.box = {.top = colors::lightNight, .bottom = colors::night, .radius = 26};
        lock.GetComponent<RectTransform>()->Place({1, 0}, {-4, 4}, {52, 52});
        AddIcon(lock.GetObject(), Icon::Lock, 32).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {32, 32});
    }
    Button& button = card.AddComponent<Button>();
    button.OnClicked.Add(this, [this, &button, id = avatar.avatarID] {
        Choose(id);
        if (confirm && confirm->IsActiveAndEnabled()) {
            ui::FocusArea::Follow(button, *confirm);
        }
    });
    CardButton& choice = card.AddComponent<CardButton>();
    choice._markerGO = &ring.GetObject();
    _cards.push_back({avatar.avatarID, &choice, isLocked ? avatar.unlockLevel : 0});
}

// One that isn't there gives way to the first, so that something is always chosen.
void AvatarRows::Choose(AvatarID id) {
    auto chosen = std::ranges::find(_cards, id, &Card::id);
    chosen = chosen == _cards.end() ? _cards.begin() : chosen;
    for (const Card& card : _cards) {
        card.choice->SetSelected(card.id == chosen->id);
    }
    OnCardSelected.Raise(chosen->id, chosen->missingLevel);
}

} // namespace menus
