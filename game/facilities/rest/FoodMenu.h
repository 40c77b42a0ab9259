#pragma once
// FoodMenu: what the driver can eat at a rest stop. He puts a meal together, sees what it will do for him, and pays for
// it once.

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

#include <string>
#include <vector>

namespace career {
class ICurrencyResolver;
}
namespace services {
class WatchAdButtonArray;
}
namespace ui {
class PreviewBar;
}

namespace facilities {

GAME_ENUM(FoodType, int, MainDish, Drinks, Snacks)

struct FoodSO {
    FoodType foodType = FoodType::MainDish;
    std::string foodName;
    int cost = 0;                 // cash
    float regenationLevel = 0.0f; // share of a full stomach
    RECORD(FoodSO, foodType, foodName, cost, regenationLevel)
};

class FoodInfo : public engine::DataAsset {
    DATA_ASSET(FoodInfo, DataAsset)

public:
    std::vector<FoodSO> foodSO;
    FIELDS(foodSO)
};

// A line of the menu.
struct FoodCard {
    engine::Ref<engine::Label> count;
    engine::Ref<engine::Button> addButton;
    engine::Ref<engine::Button> reduceButton;
    int Amount = 0;
    RECORD(FoodCard, count, addButton, reduceButton, Amount)
};

class FoodMenu : public engine::Component {
    COMPONENT(FoodMenu, Component)

public:
    // On a sheet of paper over the road.
    static FoodMenu& Add(engine::SceneObject& canvas);

    // With nothing chosen. `hunger` is what he has in his stomach, 0..1.
    void OpenFoodMenu(float hunger, career::ICurrencyResolver& currencyResolver);
    void Close();

    float GetEnergyAddedAmount() const; // by all that is chosen
    int GetTotalAmount() const;         // its price

    engine::Event<> OnClose;
    engine::Event<float> OnEatButtonClicked; // paid: the new level
    engine::Event<float> OnEatWithAd;        // the same for an advertisement

    // --- What it is built of ---

    engine::Ref<engine::Label> _title; // says when he is full
    engine::Ref<FoodInfo> _foodInfo;
    engine::Ref<engine::CanvasGroup> _foodMenuContainer;
    std::vector<FoodCard> _foodCards; // one for each dish
    engine::Ref<ui::PreviewBar> _hungerFillBar;
    engine::Ref<services::WatchAdButtonArray> _buyWithAddButton;
    engine::Ref<engine::Button> _buyButton;
    FIELDS(_title, _foodInfo, _foodMenuContainer, _foodCards, _hungerFillBar, _buyWithAddButton, _buyButton)

    // For its buttons.
    void Change(std::size_t dish, int by);
    void Buy();
    void BuyWithAd();

private:
    void ShowChoice();
    void Eat(engine::Event<float>& event);

    career::ICurrencyResolver* _currencyResolver = nullptr;
    float _hunger = 1.0f;
    bool _isOpen = false; // and nothing is bought yet
};

} // namespace facilities
