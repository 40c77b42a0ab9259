#pragma once
// NewGarageScreen: the player's own buses, one of them on the stage: what it is like, how it is, and the ways to mend,
// paint and equip it. The chosen one also stands in the yard afterwards.
//
//   controller->UpdateScreen(screens::garage, ScreenParameter::OpenExclusive().SetData(bus->uniqueID));
//
// With a MissingAmenity instead it opens the amenities of that bus, and with `true` the
// customization of the one that he drives.

#include "engine/ui/Controls.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/garage/TruckNameSelectionPanel.h"
#include "game/menus/showroom/TruckDetailsDisplayCard.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

// To open it with, after a purchase: the new bus rolls onto the stage.
struct NewBusArrives {};

// The same, from a job that asks for it: it stands first in the list.
struct MissingAmenity {
    std::string busID;                                       // empty without one at home
    garage::AmenityType amenity = garage::AmenityType::None; // none where any will do
};

// Opens it with a new bus from the screen on which the player has bought one, once he has collected the reward's cards.
engine::Routine BringNewBus(engine::Ref<ui::CanvasScreen> shop);

// One of his buses on the carousel, in its own paint.
class GarageTruckSampleCard : public engine::Component {
    COMPONENT(GarageTruckSampleCard, Component)

public:
    static constexpr engine::Vector2 size{248.0f, 224.0f};

    static void Build(ui::CardButton& sample);
    void Initialize(const garage::GarageSaveItem& bus, const garage::VehicleSO& model);
    void ShowFreeSlot(); // where one more could stand

    std::string uniqueID; // none of a free slot
    engine::Ref<engine::Image> _truckImage;
    engine::Ref<engine::Image> _plus; // on it
    engine::Ref<engine::Label> _truckName;
    engine::Ref<engine::Label> _busRarityText; // its class, or who is away with it
    FIELDS(uniqueID, _truckImage, _plus, _truckName, _busRarityText)
};

class NewGarageScreen : public ui::CanvasScreen {
    COMPONENT(NewGarageScreen, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    Ref<ui::CardButtonsSelector> _truckSelector;
    Ref<engine::Label> _currentOwnedTruckCount;
    Ref<engine::SceneObject> _paper; // gives its place to the next one while a new bus gets its name
    Ref<TruckNameSelectionPanel> _naming;
    Ref<TruckDetailsDisplayCard> _details;
    Ref<engine::Label> _distanceTravlled;
    Ref<engine::Label> _jobsTakenText;
    Ref<engine::Label> _stars;
    Ref<engine::Label> _busConditionStateText;
    Ref<engine::Button> _serviceBtn; // with its price
    Ref<engine::Button> _cleanBtn;
    Ref<engine::Button> _amenitiesBtn;
    Ref<engine::Button> _takeScreenshotBtn;
    Ref<engine::Button> _sellBtn;
    Ref<engine::Button> _customizationBtn;
    FIELDS(_truckSelector, _currentOwnedTruckCount, _paper, _naming, _details, _distanceTravlled, _jobsTakenText,
           _stars, _busConditionStateText, _serviceBtn, _cleanBtn, _amenitiesBtn, _takeScreenshotBtn, _sellBtn,
           _customizationBtn)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    engine::Routine WelcomeNewBus();
    void ShowNaming(bool isOpen);
    void ShowCards();
    std::string FindWishedBus(); // that the screen was opened for
    void OnTruckSelected(Ref<ui::CardButton> card);
    void ShowBus(const garage::GarageSaveItem& bus);
    void RefreshBusCondition();
    void EachFrame();

    void RepairSelectedBus();
    void HandleOnCustomizeButtonClicked();
    void HandleOnCleanButtonClicked();
    void HandleOnAmenitiesButtonClicked();
    void OpenAmenities(garage::AmenityType wanted);
    void HandleOnAddTruckButtonClicked();
    void TakeScreenShot();
    void SellBus();
    void OpenBranding();
    void OpenParts();
    void OpenSlots();

    std::string _currentTruckUniqueId;
};

} // namespace menus
