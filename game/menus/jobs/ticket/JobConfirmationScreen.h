#pragma once
// JobConfirmationScreen: the last look at a contract before it begins: way, pay and bus, and who drives. The player
// starts the trip himself, or sends a hired driver. Opened with a JobOrder.
//
//   UpdateScreen(screens::jobConfirmation, ScreenParameter::OpenExclusive().SetData(order));

#include "game/jobs/records/JobOrder.h"
#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class JobConfirmationScreen : public ui::CanvasScreen {
    COMPONENT(JobConfirmationScreen, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    Ref<engine::SceneObject> _tripDetailsContainer;
    Ref<engine::Label> _vehicleNameTxt;
    Ref<engine::Label> _seatCategoryTypeTxt;
    Ref<engine::Image> _healthBar;
    Ref<engine::Image> _cleanlinessBar;
    Ref<engine::Image> _fuelBar;
    Ref<engine::Label> _healthTxt;
    Ref<engine::Label> _cleanlinessTxt;
    Ref<engine::Label> _fuelTxt;
    Ref<engine::Label> _cashReward;
    Ref<engine::Button> _acceptButton;
    Ref<engine::Button> _acceptButtonAd;
    Ref<ui::CardButtonsSelector> _employeeSelector;
    FIELDS(_tripDetailsContainer, _vehicleNameTxt, _seatCategoryTypeTxt, _healthBar, _cleanlinessBar, _fuelBar,
           _healthTxt, _cleanlinessTxt, _fuelTxt, _cashReward, _acceptButton, _acceptButtonAd, _employeeSelector)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void ShowTrip();
    void ShowDrivers();
    void OnTruckSelected(); // also after a repair
    void OnEmployeeSelected(Ref<ui::CardButton> card);
    void AskToHire();
    void Accept();

    jobs::JobOrder _order;
    Ref<engine::SceneObject> _experience; // only whoever drives himself learns something
};

} // namespace menus
