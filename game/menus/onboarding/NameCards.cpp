/*
 * Builds and fills the two cards that show a picture, a name and a smaller line beside an edit
 * button, one for the player and one for his company. Add makes a row, puts the component on it
 * and builds the parts into that same row. The Update methods then read PlayerData and hand
 * picture, name and line to the shared Show. Nothing here listens for changes: a card keeps blank
 * texts until its Update method is called, and old values until it is called again.
 */
#include "game/menus/onboarding/NameCards.h"

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/Placing.h"
#include "game/menus/onboarding/AvatarRows.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::AvatarType;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(NameCard)
COMPONENT_CODE(PlayerDetails)
COMPONENT_CODE(CompanyInfo)

void NameCard::Build(SceneObject& parent) {
    constexpr float height = 92.0f;
    SceneObject& frame = parent.AddChild("Picture");
    FixSize(frame.AddComponent<RectTransform>(), {height, height});
    picture = &frame;
    LinearLayout& texts = AddColumn(parent, 0.0f);
    texts.alignment = ChildAlignment::MiddleLeft;
    texts.expandsWidth = true;
    FixSize(texts, {300, height});
    name = &FillRow(ShowAsWritten(AddLine(texts.GetObject(), " ", 38, colors::snow)));
    line = &AddLine(texts.GetObject(), " ", 26, colors::softSnow, false);
    edit = &AddIconButton(parent, Icon::Edit, ButtonKind::Dark, 72.0f);
}

// The frame is emptied first, so that a second call replaces the avatar instead of adding to it.
void NameCard::Show(AvatarType type, career::AvatarID id, const std::string& text, const std::string& below) const {
    foundation::DestroyAllChild(*picture);
    AddAvatar(*picture, type, id);
    name->SetText(text);
    line->SetText(below);
}

// Needs edit to be set, so Build has to come before it. The screen above the card is looked up at
// the click, not here.
void NameCard::OpenOnEdit(ScreenName screen) {
    edit->OnClicked.Add(this, [this, screen] {
        GetComponentInParents<CanvasScreen>(true)->GetScreenController()->UpdateScreen(
            screen, ScreenParameter::OpenExclusive());
    });
}

static SceneObject& AddCardRow(SceneObject& parent) {
    LinearLayout& row = AddRow(parent, 16.0f);
    row.alignment = ChildAlignment::MiddleLeft;
    return row.GetObject();
}

PlayerDetails& PlayerDetails::Add(SceneObject& parent) {
    PlayerDetails& card = AddCardRow(parent).AddComponent<PlayerDetails>();
    card.Build(card.GetObject());
    return card;
}

void PlayerDetails::UpdatePlayerName() const {
    const auto player = PlayerData::Instance();
    Show(AvatarType::PlayerAvatar, player->avatarSaveItem.playerAvatarID, player->playerName, "Bus driver");
}

CompanyInfo& CompanyInfo::Add(SceneObject& parent) {
    CompanyInfo& card = AddCardRow(parent).AddComponent<CompanyInfo>();
    card.Build(card.GetObject());
    return card;
}

// The cast cuts off the fraction: 36 hours give 1, and the first 24 hours read "Day 0". If the
// clock was set back to before the founding, the age is negative and max makes it 0.
int CompanyInfo::GetDaysPassed() {
    const TimeSpan age = WallClock::GetNow() - PlayerData::Instance()->CompanyCreatedDate;
    return std::max(static_cast<int>(age.GetTotalDays()), 0);
}

void CompanyInfo::UpdateCompanyInfo() const {
    const auto player = PlayerData::Instance();
    Show(AvatarType::CompanyAvatar, player->avatarSaveItem.companyAvatarID, player->companyName,
         Format("Day {0}", GetDaysPassed()));
}

} // namespace menus
