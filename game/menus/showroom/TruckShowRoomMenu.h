#pragma once
// TruckShowRoomMenu: the showroom: all models of the catalogue by their class, with what each is like and what it
// costs. The chosen one stands in the yard. The player buys it, or while he has none of his own, rents it for one ride.
//
//   controller->UpdateScreen(screens::showroom, ScreenParameter::OpenExclusive().SetData(
//                                                   ShowRoomScreenParameters{.truckType = BusType::Comfort}));

#include "engine/ui/Controls.h"
#include "game/garage/GarageInfo.h"
#include "game/menus/showroom/TruckDetailsDisplayCard.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"

#include <set>

namespace menus {

// What the showroom can be opened with: one model, or the models of one class.
struct ShowRoomScreenParameters {
    garage::VehicleID truckID = garage::VehicleID::None;
    garage::BusType truckType = garage::BusType::None;
};

class TruckShowRoomMenu : public ui::CanvasScreen {
    COMPONENT(TruckShowRoomMenu, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    // What Build makes.
    Ref<ui::NamedTabs> _truckTypes; // all, then class by class
    Ref<ui::CardButtonsSelector> _truckCards;
    Ref<TruckDetailsDisplayCard> _truckDetailsDisplayCard;
    Ref<ui::NamedTabs> _paints; // the company's look, or the factory's
    Ref<engine::Button> _fullScreenButton;
    std::vector<Ref<engine::SceneObject>> _menuElements; // that step aside for the bus
    Ref<engine::Label> _priceText;
    Ref<engine::Label> _noOfTrucksOwnedText;
    Ref<engine::Button> _amenitiesButton; // shows which of them the model has
    Ref<engine::Label> _purchaseInfoText; // why he can't buy it
    Ref<engine::Button> _purchaseButton;
    Ref<engine::Button> _lockButton;
    Ref<engine::Button> _rentTruckButton; // plays an advertisement
    FIELDS(_truckTypes, _truckCards, _truckDetailsDisplayCard, _paints, _fullScreenButton, _menuElements, _priceText,
           _noOfTrucksOwnedText, _amenitiesButton, _purchaseInfoText, _purchaseButton, _lockButton, _rentTruckButton)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    // --- Browsing ---

    void ShowFullScreen(bool isFullScreen); // the bus alone
    void TruckTypeCardSelected(int tab);
    void TruckCardSelected(Ref<ui::CardButton> card);
    void ShowBus();
    void UpdateTruckDisplayDetailsCard();
    bool CanRent() const; // the chosen one, for a ride
    bool NeedsSlotFirst() const;
    std::string GetPurchaseInfo() const;
    Ref<ui::CardButton> FindCard(garage::VehicleID model) const;

    // --- Buying and renting: TruckShowRoomPurchase.cpp ---

    void PurchaseButtonClicked();
    void BuySelected();
    void ExplainMissingMoney();
    void OpenSlots();
    void LockButtonClicked();
    void RentButtonClicked();
    void RentCurrentSelectedTruck();
    void OpenQuickJobs();

    // --- Reports ---

    // One for each time that the showroom is open.
    struct Visit {
        double startedAt = 0.0; // real seconds
        int cashAtOpen = 0;
        std::string entry = "menu"; // "bus_link" and "class_link" from other screens
        std::set<std::string> buses = {};
        int lockedViewed = 0;
        std::string lastBus = {};
        std::string purchasedBus = {};
    };

    void RecordBusSelected();
    void EndVisit();

    Ref<garage::VehicleSO> _selected;
    std::optional<Visit> _visit;
    std::shared_ptr<engine::Sprite> _newBusPhoto; // while its card shows it
    bool _isFullScreen = false;
    bool _isChoosingItself = false; // what the screen selects isn't a choice of the player
};

} // namespace menus
