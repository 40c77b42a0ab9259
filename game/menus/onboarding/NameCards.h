#pragma once
// PlayerDetails, CompanyInfo: who the player is and what his company is called, with the way to change it.
//
//   CompanyInfo& company = CompanyInfo::Add(row);
//   company.UpdateCompanyInfo(); // whenever its screen opens

#include "engine/ui/Controls.h"
#include "game/career/player/AvatarInfo.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

class NameCard : public engine::Component {
    COMPONENT(NameCard, Component)

public:
    engine::Ref<engine::SceneObject> picture;
    engine::Ref<engine::Label> name;
    engine::Ref<engine::Label> line; // below it
    engine::Ref<engine::Button> edit;
    FIELDS(picture, name, line, edit)

protected:
    void Build(engine::SceneObject& parent);
    void Show(career::AvatarType type, career::AvatarID id, const std::string& text, const std::string& below) const;
    void OpenOnEdit(ui::ScreenName screen);
};

class PlayerDetails : public NameCard {
    COMPONENT(PlayerDetails, NameCard)

public:
    static PlayerDetails& Add(engine::SceneObject& parent);
    void UpdatePlayerName() const;

private:
    void WhenCreated() { OpenOnEdit(ui::screens::playerName); }
};

class CompanyInfo : public NameCard {
    COMPONENT(CompanyInfo, NameCard)

public:
    static CompanyInfo& Add(engine::SceneObject& parent);
    void UpdateCompanyInfo() const;
    static int GetDaysPassed(); // since it was founded

private:
    void WhenCreated() { OpenOnEdit(ui::screens::companyName); }
};

} // namespace menus
