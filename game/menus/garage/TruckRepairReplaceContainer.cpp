#include "game/menus/garage/TruckRepairReplaceContainer.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageHelper.h"
#include "game/garage/deals/BusDeals.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/AskToBuy.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using garage::GarageSaveData;
using garage::PartsSaveData;
using garage::TruckPart;

namespace menus {

COMPONENT_CODE(TruckRepairReplaceContainer)

void TruckRepairReplaceContainer::Build(SceneObject& root) {
    auto& screen = root.AddComponent<TruckRepairReplaceContainer>();
    const ScreenFrame frame = AddScreenFrame(screen, "Parts", 1300.0f);
    LinearLayout& rows = AddColumn(frame.content, 14.0f);
    rows.expandsWidth = true;
    screen._rows = &rows.GetObject();
    screen._repairAllButton = &AddButton(frame.content, "Repair all", ButtonKind::Primary, Icon::Wrench);
    AddMenuKey(*screen._repairAllButton, MenuKey::Yes);
    FitToContent(frame);
}

void TruckRepairReplaceContainer::OnInit() {
    CanvasScreen::OnInit();
    _repairAllButton->OnClicked.Add(this, &TruckRepairReplaceContainer::RepairAll);
    GetComponent<FocusArea>()->first = _repairAllButton; // and not on a new engine
}

void TruckRepairReplaceContainer::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    const GarageSaveData::Bus home = GarageSaveData::GetHomeScreenBus();
    _uniqueID = GetScreenController()->TryGetCustomScreenData<std::string>(screenId).value_or(home ? home->uniqueID
                                                                                                   : std::string());
    UpdateUI();
}

void TruckRepairReplaceContainer::UpdateUI() {
    foundation::DestroyAllChild(*_rows);
    if (const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_uniqueID)) {
        for (const PartsSaveData& part : bus->partsSaveCollection.partsSaveDatas) {
            AddPart(part);
        }
        OfferAll(*bus);
    }
}

void TruckRepairReplaceContainer::OfferAll(const garage::GarageSaveItem& bus) {
    const auto worn = std::ranges::count_if(bus.partsSaveCollection.partsSaveDatas, &garage::BusDeals::CanRepairPart);
    const auto price = career::ItemBuyValueData::Cash(garage::BusDeals::GetPriceOfAllRepairs(bus));
    _repairAllButton->GetObject().SetActive(worn > 1);
    SetOffer(*_repairAllButton, "Repair all", price);
}

static Icon GetIcon(TruckPart part) {
    switch (part) {
    case TruckPart::Engine:
        return Icon::Engine;
    case TruckPart::GearBox:
        return Icon::Settings;
    case TruckPart::Brakes:
        return Icon::Brake;
    default:
        return Icon::Wrench;
    }
}

void TruckRepairReplaceContainer::AddPart(const PartsSaveData& part) {
    constexpr float good = 0.6f;
    const Color color = part.health >= good ? colors::leaf : part.health >= 0.3f ? colors::sun : colors::berry;
    const ListRow row =
        AddListRow(*_rows, GetIcon(part.truckPart), jobs::GetPlainName(ToText(part.truckPart)),
                   Format("{0:F0} % of {1:F0} %", part.health * 100.0f, part.maxHealth * 100.0f), color);
    if (garage::BusDeals::CanReplacePart(part)) { // for as much as a small bus costs
        const Purchase purchase{"A new part?", row.title.GetText(),
                                career::ItemBuyValueData::Cash(garage::GarageHelper::GetReplaceCash(part.truckPart))};
        Button& renew = AddButton(row.end, "", ButtonKind::Quiet);
        SetOffer(renew, "New", purchase.price);
        SetPayment(renew, Payment::Asked);
        renew.OnClicked.Add(this, [this, purchase, type = part.truckPart] {
            AskToBuy(*GetScreenController(), purchase, [this, type] { Buy(type, true); });
        });
    }
    if (garage::BusDeals::CanRepairPart(part)) {
        const auto price = career::ItemBuyValueData::Cash(garage::GarageHelper::GetCurrentRepairCash(part));
        Button& repair = AddButton(row.end, "", ButtonKind::Good);
        SetOffer(repair, "Repair", price);
        repair.OnClicked.Add(this, [this, type = part.truckPart] { Buy(type, false); });
    }
}

void TruckRepairReplaceContainer::RepairAll() {
    if (garage::BusDeals::TryRepairAll(_uniqueID, *gameflow::MainMenuController::GetInstance())) {
        UpdateUI();
    }
}

void TruckRepairReplaceContainer::Buy(TruckPart part, bool isNew) {
    if (_pricesLook.IsOver() &&
        garage::BusDeals::TryRenewPart(_uniqueID, part, isNew, *gameflow::MainMenuController::GetInstance())) {
        _pricesLook.Begin();
        UpdateUI();
    }
}

} // namespace menus
