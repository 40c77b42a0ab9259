#pragma once
// TruckBuilderMenu: the player puts a bus together: a step each for brand, chassis, engine, gearbox and cabin. It gets
// its name in the garage. garage::BusBuilder has the rules.

#include "engine/ui/Controls.h"
#include "game/garage/deals/BusBuilder.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class BuilderItemCard : public engine::Component {
    COMPONENT(BuilderItemCard, Component)

public:
    static constexpr engine::Vector2 size{252.0f, 240.0f};

    static void Build(ui::CardButton& sample);
    void Show(const garage::BuilderItem& item);

    engine::Ref<engine::Image> icon;
    engine::Ref<engine::Label> itemName;
    engine::Ref<engine::Label> spec;
    engine::Ref<engine::Label> priceText;
    FIELDS(icon, itemName, spec, priceText)
};

class TruckBuilderMenu : public ui::CanvasScreen {
    COMPONENT(TruckBuilderMenu, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    Ref<ui::NamedTabs> _stages;
    Ref<ui::CardButtonsSelector> _cards;
    Ref<engine::SceneObject> _chosen; // a row for each step
    Ref<engine::Label> _totalPrice;
    Ref<engine::Button> _selectButton; // Next, or Buy
    FIELDS(_stages, _cards, _chosen, _totalPrice, _selectButton)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void UpdateUI();
    void UpdateTruckInfo();
    void GoTo(int stage);
    void OnItemSelected(Ref<ui::CardButton> card);
    void Next();
    void Buy();

    garage::BusBuilder _builder;
    std::vector<garage::BuilderItem> _items;
    ui::FirstLook _look; // "Buy" stands where "Next" was
};

} // namespace menus
