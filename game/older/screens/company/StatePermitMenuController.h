#pragma once
// StatePermitMenuController: the first screen that sold permits for further states. Each costs more the more he has,
// and the more cities the state has. They bring the same as those that the map sells, and open at the same levels.

#include "engine/animation/Tween.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/places/StateSO.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/world/regions/RegionSO.h"

namespace older {

class StatePermitCard : public engine::Component {
    COMPONENT(StatePermitCard, Component)

public:
    engine::Ref<engine::Label> StateName;
    engine::Ref<engine::Image> StateIcon;
    engine::Ref<engine::Label> ActivationStatusText;
    engine::Ref<engine::Image> ActivationStatusIcon;
    engine::Ref<engine::Image> _cardBG;
    FIELDS(StateName, StateIcon, ActivationStatusText, ActivationStatusIcon, _cardBG)

    career::StateInfoData data; // made at run time: the state that it shows
};

class StatePermitMenuController : public ui::CanvasScreen {
    COMPONENT(StatePermitMenuController, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    // Without, the menu's own wallet pays.
    void Initialize(career::ICurrencyResolver& currencyResolver) { _currencyResolver = &currencyResolver; }
    // Whose card is to be in front when the screen is opened the next time.
    void SetSelectedCard(world::StateID state) { SelectState = state; }
    engine::Event<> OnStatePermitBought;

    std::string GetInfoText() const; // "2/31": bought, and all there are
    int GetPrice(const career::StateInfoData& state) const;

    Ref<ui::CardButtonsSelector> selector;
    Ref<career::StateSO> stateSOs;
    Ref<world::RegionSO> _regionSO;
    Ref<engine::Label> StateName; // of the state in front
    Ref<engine::Label> StateDescription;
    Ref<engine::Label> StatePermitPrice;
    Ref<engine::Image> StateIcon;
    Ref<engine::SceneObject> StatePriceObj;
    Ref<engine::RectTransform> PermitLogo; // the stamp on what is owned
    Ref<engine::Button> BuyButton;
    Ref<engine::Label> bought;
    FIELDS(selector, stateSOs, _regionSO, StateName, StateDescription, StatePermitPrice, StateIcon, StatePriceObj,
           PermitLogo, BuyButton, bought)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void CreateCards();
    void SetCardData(StatePermitCard& card) const;
    void SetDisplayDetails(Ref<ui::CardButton> card);
    void OnBuyButtonClicked();
    engine::Routine SelectLater(Ref<ui::CardButton> card);

    career::ICurrencyResolver* _currencyResolver = nullptr;
    career::StateInfoData _infoData; // the state in front
    world::StateID SelectState = world::StateID::Default;
    Ref<engine::Sequence> _stamping;
};

} // namespace older
