#pragma once
// AvatarRows: pictures to choose from, in rows that open at a master level each.
//
//   AvatarRows& rows = AvatarRows::Add(paper, career::AvatarType::PlayerAvatar);
//   rows.OnCardSelected.Add(this, [this](career::AvatarID id, int requiredLevel) { ... });
//   rows.CreateCards(player->avatarSaveItem.playerAvatarID); // whenever it opens

#include "engine/ui/Controls.h"
#include "game/career/player/AvatarInfo.h"
#include "game/ui/buttons/CardButton.h"

#include <vector>

namespace menus {

// Either kind, painted while others wait; it fills its parent.
engine::Image& AddAvatar(engine::SceneObject& parent, career::AvatarType type, career::AvatarID id);

class AvatarRows : public engine::Component {
    COMPONENT(AvatarRows, Component)

public:
    static AvatarRows& Add(engine::SceneObject& parent, career::AvatarType type);

    career::AvatarType type = career::AvatarType::PlayerAvatar;
    engine::Ref<engine::SceneObject> rows;
    engine::Ref<engine::Selectable> confirm; // where keys go on from a face that was chosen, past those below it
    FIELDS(type, rows, confirm)

    // The level that it takes, when he hasn't reached it yet; else 0.
    engine::Event<career::AvatarID, int> OnCardSelected;

    void CreateCards(career::AvatarID chosen);
    void Choose(career::AvatarID id);

private:
    struct Card {
        career::AvatarID id;
        engine::Ref<ui::CardButton> choice;
        int missingLevel = 0;
    };

    void AddCard(engine::SceneObject& row, const career::AvatarSO& avatar, bool isLocked);

    std::vector<Card> _cards;
};

} // namespace menus
