#pragma once
// TicketScreenController: what a seat costs on a contract. The player picks one of his buses that fit, and a price:
// seats fill and empty under his finger, and three lines say what is left. Opened with a JobOrder, it hands that on.
//
//   UpdateScreen(screens::ticket, ScreenParameter::OpenExclusive().SetData(jobs::JobOrder{.job = job}));

#include "game/jobs/records/JobOrder.h"
#include "game/menus/jobs/ticket/BusSelectionCardUI.h"
#include "game/menus/jobs/ticket/RouteDemandController.h"
#include "game/menus/jobs/ticket/TicketCostController.h"
#include "game/menus/jobs/ticket/TripDetailsController.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class TicketScreenController : public ui::CanvasScreen {
    COMPONENT(TicketScreenController, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<TripDetailsController> tripDetailsController;
    engine::Ref<TicketCostController> ticketCostController;
    engine::Ref<BusSelectionCardUI> _busSelectionCardUI;
    engine::Ref<RouteDemandController> routeDemandController;
    engine::Ref<engine::SceneObject> _companies;
    FIELDS(tripDetailsController, ticketCostController, _busSelectionCardUI, routeDemandController, _companies)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void OnBusSelected();
    void OnConfirmButtonClicked();

    jobs::JobOrder _order;
};

} // namespace menus
