/*
 * Lays out what the naming screens share and switches it between its states. Add builds the parts
 * into the screen's object and returns a record of references to them. The caller then puts its
 * fields into the names row, and calls SetFirstTime and ShowChosen whenever the occasion or the
 * chosen picture changes.
 */
#include "game/menus/onboarding/NamingPaper.h"

#include "engine/core/Format.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

NamingPaper NamingPaper::Add(CanvasScreen& screen, const char* badgeTitle, Color badgeColor, const char* question,
                             career::AvatarType type) {
    constexpr float paperWidth = 800.0f;
    SceneObject& root = screen.GetObject();
    NamingPaper naming;
    AddNightfall(root, 700, 0.7f);
    naming.badge = HangingBadge::Add(root, badgeTitle, badgeColor, paperWidth);
    naming.bar = &AddBar(screen);
    SceneObject& paper = AddYardPaper(root);
    // The offsets run from -848 to -48: paperWidth apart, with a margin of 48. The badge is given
    // the same width, so both have to change together.
    paper.GetComponent<RectTransform>()->SetOffsets({-48.0f - paperWidth, 48}, {-48, -160});
    AddHeading(paper, question);
    naming.names = &AddRow(paper, 16.0f).GetObject();
    naming.avatars = &AvatarRows::Add(paper, type);
    naming.levelUpButton = &AddButton(paper, "Level Required", ButtonKind::Quiet, Icon::Lock);
    naming.createButton = &AddButton(paper, "Create", ButtonKind::Primary, Icon::Check);
    for (const Ref<Button>& button : {naming.levelUpButton, naming.createButton}) {
        FixHeight(*button, 104);
    }
    AddMenuKey(*naming.createButton, MenuKey::Yes);
    naming.avatars->confirm = naming.createButton;
    return naming;
}

void NamingPaper::SetFirstTime(bool isFirstTime) const {
    bar->SetActive(!isFirstTime);
    createButton->GetComponentInChildren<Label>(true)->SetText(isFirstTime ? "Create" : "Save");
}

// At 0 the create button shows, at 5 the other one with "Level 5 Required". A number below 0 would
// hide both.
void NamingPaper::ShowChosen(career::AvatarID id, int missingLevel) const {
    badge.Show(avatars->type, id);
    createButton->GetObject().SetActive(missingLevel == 0);
    levelUpButton->GetObject().SetActive(missingLevel > 0);
    levelUpButton->GetComponentInChildren<Label>(true)->SetText(Format("Level {0} Required", missingLevel));
}

} // namespace menus
