#pragma once
// OlderPage: the one shape that all screens of earlier versions share: tabs above, cards below, and beside them a paper
// that tells of the chosen card and has the button that acts. A page only says what there is, whenever something
// happened; it never touches a control:
//
//   class Permits : public OlderPage {
//       COMPONENT(Permits, OlderPage)
//       OlderView Describe() const override { return {.cards = ListStates(), .heading = "Permits", .action = "Buy"}; }
//       void Act() override { BuyPermit(GetCard()); }
//   };
//
//   {ui::ScreenName{"Permits"}, &OlderPage::Build<Permits>}   // its row in OlderScreens.cpp

#include "engine/ui/Controls.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/menus/garage/BusPhoto.h"
#include "game/menus/yard/YardFrame.h"
#include "game/older/screens/MenuMovement.h"
#include "game/ui/Icons.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/ride/NamedTabs.h"

#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace older {

// A patch of colour, a picture, or a photograph of a bus.
using OlderPicture = std::variant<ui::Icon, engine::Color, engine::Ref<engine::Sprite>, menus::BusPhoto>;

struct OlderCard {
    OlderPicture picture = ui::Icon::Bus;
    std::string title;
    std::string note = {};                   // what it costs, or how it stands
    bool isMarked = false;                   // with a plus, as what lies in a cart
    std::shared_ptr<engine::Font> font = {}; // of the title, else the usual one

    bool operator==(const OlderCard&) const = default;
};

struct OlderFact {
    std::string name;
    std::string value;
};

struct OlderView {
    std::vector<std::string> tabs = {};  // at most 6, in the bar
    std::vector<std::string> lists = {}; // at most 8, below them
    std::vector<OlderCard> cards = {};
    std::string heading;
    std::vector<OlderFact> facts = {};
    std::string text = {};
    std::optional<career::ItemBuyValueData> price = {}; // red when he can't pay it
    std::string sum = {};                               // what he gets, where nothing has a price
    std::string action = {};                            // none hides the button
    bool canAct = true;
};

class OlderPageCard : public engine::Component {
    COMPONENT(OlderPageCard, Component)

public:
    static constexpr engine::Vector2 size{236.0f, 226.0f};

    static void Build(ui::CardButton& sample);
    void Show(const OlderCard& card);

    engine::Ref<engine::Image> picture;
    engine::Ref<engine::Image> icon; // on it
    engine::Ref<engine::Label> title;
    engine::Ref<engine::Label> note;
    engine::Ref<engine::SceneObject> mark;
    FIELDS(picture, icon, title, note, mark)
};

class OlderPage : public ui::CanvasScreen {
    COMPONENT(OlderPage, CanvasScreen)

public:
    template <class Page>
    static void Build(engine::SceneObject& root) {
        Page& page = root.AddComponent<Page>();
        static_cast<OlderPage&>(page).BuildFrame();
    }

    engine::Ref<MenuMovement> _menuMovement; // the cards come from below, the paper from the side
    engine::Ref<ui::NamedTabs> _tabs;
    engine::Ref<ui::NamedTabs> _lists;
    engine::Ref<ui::CardButtonsSelector> _cards;
    engine::Ref<engine::Label> _heading;
    engine::Ref<engine::SceneObject> _controls; // a column for what only one page has
    engine::Ref<engine::SceneObject> _facts;
    engine::Ref<engine::Label> _text;
    engine::Ref<engine::Label> _sum;
    engine::Ref<engine::Button> _action;
    FIELDS(_menuMovement, _tabs, _lists, _cards, _heading, _controls, _facts, _text, _sum, _action)

protected:
    // --- What a page says ---

    virtual OlderView Describe() const { return {}; }
    virtual void AddControls(engine::SceneObject& /*column*/) {} // when its template is made
    virtual void ShowBehind();                                   // the bus in the hall

    // --- What happens to it; all is described anew afterwards ---

    virtual void Begin() {} // when it opens
    virtual void OnTab() {} // or another list
    virtual void OnCard() {}
    virtual void Act() {}

    int GetTab() const { return _tabs->GetChosen(); }
    int GetList() const { return _lists->GetChosen(); }
    int GetCard() const { return _card; } // -1 for none
    // Silently:
    void ChooseTab(int tab) { _tabs->ChooseSilently(tab); }
    void ChooseList(int list) { _lists->ChooseSilently(list); }
    void ChooseCard(int card) { _card = card; }
    void Refresh();

    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void BuildFrame();
    void ListChosen(int list);
    void CardChosen(engine::Ref<ui::CardButton> card);
    void ActionPressed();
    void ShowCards(const std::vector<OlderCard>& cards);

    std::vector<OlderCard> _shown; // on the cards
    int _card = -1;
    ui::FirstLook _look; // at what has come after a press
    bool _isChoosingItself = false;
};

} // namespace older
