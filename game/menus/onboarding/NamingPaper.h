#pragma once
// NamingPaper: what the screens have in common on which the player names himself and his company: a badge that hangs
// beside a paper with room for the name, pictures to choose from, and the button that goes on.

#include "game/menus/onboarding/AvatarRows.h"
#include "game/menus/onboarding/HangingBadge.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

struct NamingPaper {
    HangingBadge badge;
    engine::Ref<engine::SceneObject> bar;   // with the way back, which a newcomer hasn't
    engine::Ref<engine::SceneObject> names; // a row for the fields that he fills in
    engine::Ref<AvatarRows> avatars;
    engine::Ref<engine::Button> createButton;
    engine::Ref<engine::Button> levelUpButton; // in its place, for a picture that opens later
    RECORD(NamingPaper, badge, bar, names, avatars, createButton, levelUpButton)

    static NamingPaper Add(ui::CanvasScreen& screen, const char* badgeTitle, engine::Color badgeColor,
                           const char* question, career::AvatarType type);

    // Whether something gets its name, or the player changes one that he has.
    void SetFirstTime(bool isFirstTime) const;
    void ShowChosen(career::AvatarID id, int missingLevel) const;
};

} // namespace menus
