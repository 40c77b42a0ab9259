#include "game/menus/garage/CompanyTrucksTab.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/PriceText.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/company/slots/CommonSlotSO.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/helpers/Placing.h"
#include "game/foundation/time/TimerManager.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/deals/PlayerCompensationSO.h"
#include "game/garage/record/RatingSystem.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/YardBus.h"
#include "game/menus/drivers/DriverDesk.h"
#include "game/menus/garage/BusSale.h"
#include "game/menus/garage/BusSlots.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/garage/CustomizationScreenControllerV2.h"
#include "game/menus/garage/LookPhoto.h"
#include "game/menus/yard/YardCamera.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using company::HeadQuartersSaveData;
using company::HeadQuatersLevelUpData;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(CompanyTrucksTab)

static Button& AddTool(SceneObject& row, Icon icon, const char* name, ButtonKind kind = ButtonKind::Quiet) {
    Button& button = AddIconButton(row, icon, kind);
    NameForRing(button, name);
    return button;
}

// --- How it looks: the list on the right, the yard with the bus on the left ---

static constexpr float listWidth = 980.0f;

void CompanyTrucksTab::Build(SceneObject& root) {
    Image& shade = root.AddChild("Shade").AddComponent<Image>();
    shade.takesPointers = false;
    shade.GetComponent<RectTransform>()->SetAnchors({0, 1}, {1, 1}).SetOffsets({0, -260}, {0, 0});
    shade.box = {.top = colors::night.WithAlpha(0.8f), .bottom = colors::night.WithAlpha(0.0f)};
    CompanyTrucksTab& screen = root.AddComponent<CompanyTrucksTab>();
    AddText(AddBar(screen), "Slots and sale", TextKind::Heading, colors::snow);

    Image& window = AddPanel(root, "Window", PanelKind::Window);
    window.GetObject().SetTag("AnimateRect");
    window.GetComponent<RectTransform>()
        ->SetAnchors({1, 0}, {1, 1})
        .SetOffsets({-screenMargin - listWidth, screenMargin}, {-screenMargin, -160.0f});
    LinearLayout& column = window.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = smallGap;
    column.padding = {36.0f, 30.0f, 36.0f, 30.0f};
    screen._slots = &AddHeading(window.GetObject(), " ");
    LinearLayout& list = AddList(window.GetObject(), "Buses");
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    screen._cards = &list.GetObject();
}

// --- The list ---

void CompanyTrucksTab::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    YardCamera::ShowBusIn({{0.0f, 0.1f}, {1.0f - (listWidth + screenMargin) / size.x, 0.8f}});
    CreateTruckCards();
    if (GetScreenController()->TryGetCustomScreenData<bool>(screenId).value_or(false)) {
        PulseLockedSlots();
    }
}

// For whoever was sent here because his garage is full. Their locks and prices beat: larger rows would be cut off at
// the list's edges.
void CompanyTrucksTab::PulseLockedSlots() const {
    for (SceneObject* row : _cards->GetChildren()) {
        if (!row->FindChild("Icon/" + std::string(ToText(Icon::Lock)))) {
            continue;
        }
        for (const int part : {0, row->GetChildCount() - 1}) {
            ScaleTo(row->GetChild(part), {1.1f, 1.1f, 1}, 0.25f)
                .SetDelay(0.5f)
                .SetLoops(4, LoopKind::PingPong)
                .SetUnscaled();
        }
    }
}

void CompanyTrucksTab::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    YardCamera::ShowYard();
}

void CompanyTrucksTab::CreateTruckCards() {
    foundation::DestroyAllChild(*_cards);
    _away.clear();
    GetComponent<FocusArea>()->first = nullptr;
    const auto garage = GarageSaveData::Instance();
    const int owned = static_cast<int>(garage->truckSaveDatas.size());
    int number = GarageSaveData::GetNumberOfSlots();
    _slots->SetText(Format("{0} of {1} slots taken · <sprite name=Star> {2:F1}", owned, number,
                           garage::RatingSystem::GetCompanyRating()));
    for (const Bus& bus : garage->truckSaveDatas) {
        AddBusCard(bus);
    }
    for (int slot = owned + 1; slot <= number; ++slot) {
        AddFreeSlot(slot);
    }
    const company::SlotData* next = garage::BusDeals::FindNextSlot();
    for (const company::SlotData* each = next; each; each = company::CommonSlotSO::GetBusSlots().Find(each->slot + 1)) {
        AddLockedSlot(*each, ++number, each == next);
    }
}

static std::string GetDetails(const garage::GarageSaveItem& bus, const garage::VehicleSO& model,
                              const facilities::BusConditionStatus& status) {
    if (garage::IsRetired(bus.truckBuildSaveData)) {
        return onlyForSale;
    }
    return Format("{0} · <sprite name=Star> {1:F1} · <sprite name=Wrench> {2} %", ToText(model.truckType),
                  bus.vehicleRating, status.displayPercent);
}

// The same as in the hall.
static void AddPhotograph(SceneObject& row, const garage::GarageSaveItem& bus, const garage::VehicleSO& model) {
    Image& photo = row.AddChild("Photograph").AddComponent<Image>();
    photo.takesPointers = false;
    photo.box.radius = 16.0f;
    FixSize(photo, {132.0f, 76.0f});
    photo.GetObject().SetSiblingIndex(0);
    BusStudio::Get().Photograph(photo, GetOwnPhoto(bus, model));
}

void CompanyTrucksTab::AddBusCard(const Bus& bus) {
    Ref<garage::VehicleSO> model;
    if (!garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        return;
    }
    const std::string id = bus->uniqueID;
    facilities::BusConditionStatus status;
    facilities::BusRepairService::TryGetStatus(id, status);
    const ListRow row = AddListRow(*_cards, std::nullopt, bus->truckName, GetDetails(*bus, *model, status));
    AddPhotograph(row.object, *bus, *model);
    ShowAsWritten(row.title);
    if (const company::EmployeeSaveItem* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(id)) {
        _away.push_back({id, &AddBadge(row.end, Format("With {0}", ToText(driver->employeeID)), colors::sky)});
        return; // it isn't here
    }
    if (!garage::IsRetired(bus->truckBuildSaveData)) {
        AddTools(row.end, *bus, status.repair.needsRepair);
    }
    AddTool(row.end, Icon::Trash, "Sell").OnClicked.Add(this, [this, id] {
        AskToSellBus(*GetScreenController(), id, [this] { CreateTruckCards(); });
    });
}

// For a bus that he drives.
void CompanyTrucksTab::AddTools(SceneObject& row, const garage::GarageSaveItem& bus, bool needsRepair) {
    const std::string id = bus.uniqueID;
    if (const Bus shown = GarageSaveData::GetHomeScreenBus(); shown && shown->uniqueID == id) {
        AddBadge(row, "Shown", colors::leaf);
    } else {
        AddTool(row, Icon::Eye, "Show", ButtonKind::Info).OnClicked.Add(this, [this, id] { Choose(id); });
    }
    AddTool(row, Icon::Edit, "Customize").OnClicked.Add(this, [this, id] {
        GetScreenController()->UpdateScreen(customizationScreen, ScreenParameter::OpenExclusive().SetData(id));
    });
    if (needsRepair) {
        AddTool(row, Icon::Wrench, "Repair").OnClicked.Add(this, [this, id] { AskToRepair(id); });
    }
}

void CompanyTrucksTab::EachFrame() {
    for (const Away& bus : _away) {
        if (const auto* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(bus.uniqueID); driver && bus.badge) {
            const double left = foundation::TimerManager::GetInstance()->GetSecondsLeft(driver->GetTimerID());
            bus.badge->SetText(
                Format("{0} · {1}", ToText(driver->employeeID), foundation::TimeClass::TimeFormat(left, "is back")));
        }
    }
}

void CompanyTrucksTab::AddFreeSlot(int slot) {
    const ListRow row = AddListRow(*_cards, Icon::Garage, Format("Bus Slot {0}", slot), "Free", colors::leaf);
    Button& buy = AddButton(row.end, "Buy a bus", ButtonKind::Primary, Icon::Bus);
    buy.OnClicked.Add(
        this, [this] { GetScreenController()->UpdateScreen(screens::showroom, ScreenParameter::OpenExclusive()); });
    BeginAt(buy);
}

// Keys find the first slot that is free or can be had, not the buses before it.
void CompanyTrucksTab::BeginAt(Button& control) {
    if (Ref<Selectable>& first = GetComponent<FocusArea>()->first; !first) {
        first = &control;
    }
}

// Slots open one after the other.
void CompanyTrucksTab::AddLockedSlot(const company::SlotData& slot, int number, bool isNext) {
    const int required = HeadQuatersLevelUpData::Get().GetRequiredLevelForVehicleSlot(slot.slot - 1);
    const bool isOpen = HeadQuartersSaveData::Instance()->currentLevel >= required;
    const std::string reason = !isOpen  ? Format("Headquarters level {0}", required)
                               : isNext ? "Room for one more bus"
                                        : "Unlock the slot before it first";
    const ListRow row = AddListRow(*_cards, Icon::Lock, Format("Bus Slot {0}", number), reason, colors::softInk);
    if (isOpen && isNext) {
        Button& buy = AddButton(row.end, "", ButtonKind::Good);
        SetOffer(buy, "", slot.itemBuyValueData);
        const Purchase purchase{.question = "Another slot?",
                                .gain = reason,
                                .price = slot.itemBuyValueData,
                                .terms =
                                    std::string(Trim(Format("Hired drivers earn with it: a trip takes them {0}.\n{1}",
                                                            GetTripTimes(), TellOfSlotAfterNext())))};
        buy.OnClicked.Add(this,
                          [this, purchase] { AskToBuy(*GetScreenController(), purchase, [this] { AddSlot(); }); });
        BeginAt(PressInRow(row.object, buy));
    } else if (!isOpen) {
        Button& locked = AddButton(row.end, "", ButtonKind::Quiet, Icon::Lock);
        SetOffer(locked, "", slot.itemBuyValueData);
        SetPayment(locked, Payment::Asked);
        locked.OnClicked.Add(this, [this, number, required] { ShowLockedSlot(number, required); });
    }
}

void CompanyTrucksTab::Choose(const std::string& uniqueID) {
    GarageSaveData::Instance()->lastEquippedTruckUniqueId = uniqueID;
    GarageSaveData::SetTruckAsEquipped(uniqueID);
    Scenes::FindFirst<YardBus>()->Show();
    CreateTruckCards();
}

} // namespace menus
