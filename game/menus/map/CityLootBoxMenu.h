#pragma once
// CityLootBoxMenu: three boxes with an office in a city that nobody knows before. CityListTab: beside them, all states
// with their cities, and which of them the company is in; or the map of them.

#include "engine/ui/Controls.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"
#include "game/world/ids/WorldIds.h"

#include <vector>

namespace menus {

inline constexpr ui::ScreenName cityLootBoxScreen{"City Boxes"};

class CityListTab : public engine::Component {
    COMPONENT(CityListTab, Component)

public:
    static CityListTab& Add(engine::SceneObject& parent);

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> citiesBoughtCount;
    engine::Ref<engine::SceneObject> _stateCards;
    FIELDS(_container, citiesBoughtCount, _stateCards)

    engine::Event<world::StateID> OnPermitEvent; // of which the player wants the permit; made at run time

    void Open(); // with what the company has now
    void Close();

private:
    void AddStateCard(world::StateID state);
};

class CityLootBoxMenu : public ui::CanvasScreen {
    COMPONENT(CityLootBoxMenu, CanvasScreen)

public:
    struct Box {
        engine::Ref<engine::Button> button;
        engine::Ref<engine::Label> promise;      // what is in it
        engine::Ref<engine::SceneObject> marker; // he can pay for it
        RECORD(Box, button, promise, marker)
    };

    static void Build(engine::SceneObject& root);

    std::vector<Box> boxes; // by CityLootBoxType
    engine::Ref<engine::Label> _keysValueText;
    engine::Ref<engine::Label> _mapOffer; // what it sells offices for
    engine::Ref<CityListTab> _cityListTab;
    engine::Ref<ui::NamedTabs> views;
    FIELDS(boxes, _keysValueText, _mapOffer, _cityListTab, views)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void ShowView(int view);
    void UpdateUI();
    void AskToOpen(company::CityLootBoxType type);
    void OpenBox(company::CityLootBoxType type);
};

} // namespace menus
