#include "game/menus/drivers/EmployeeMenu.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/career/currencies/PriceText.h"
#include "game/country/MapMenu.h"
#include "game/foundation/helpers/Placing.h"
#include "game/foundation/time/TimeClass.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/drivers/EmployeeDriveStatusController.h"
#include "game/menus/jobs/DriverPortraits.h"
#include "game/menus/jobs/DriverSampleCard.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/HandsText.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using company::EmployeeID;
using company::EmployeeInfo;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using company::EmployeeSO;
using company::EmployeeState;
using country::MapMenu;

namespace menus {

COMPONENT_CODE(EmployeeMenu)

void EmployeeMenu::Build(SceneObject& root) {
    EmployeeMenu& screen = root.AddComponent<EmployeeMenu>();
    ui::AddBar(screen);
    screen._content = &AddYardPaper(root);
}

static Ref<EmployeeDriveStatusController> GetBuses() { return Scenes::FindFirst<EmployeeDriveStatusController>(); }

void EmployeeMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    SetCurrentSubMenuDepth(0);
    analytics::AnalyticsHelper::LogScreenViewed("drivers");
    OpenMapBesidePaper(*this);
    OpenCurrentEmployeeTab();
}

void EmployeeMenu::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    MapMenu::GetInstance()->Close();
}

static std::string DescribeAdHire() {
    return Format("Stays {0} more",
                  foundation::TimeClass::TimeFormat(EmployeeSaveData::GetAdHireSeconds(), "for this trip, no"));
}

void EmployeeMenu::EachFrame() {
    if (_adHireText && EmployeeSaveData::ReleaseDrivers()) {
        return OpenCurrentEmployeeTab();
    }
    if (_adHireText && _adHireText->GetText() != DescribeAdHire()) {
        _adHireText->SetText(DescribeAdHire());
    }
    for (const Countdown& countdown : _countdowns) {
        const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(countdown.driver);
        if (const std::string now = item ? GetDriverStatus(*item) : "";
            countdown.text && countdown.text->GetText() != now) {
            countdown.text->SetText(now);
        }
    }
}

void EmployeeMenu::StartPage(bool isSubMenu) {
    foundation::DestroyAllChild(*_content);
    _countdowns.clear();
    _adHireText = nullptr;
    _shown = EmployeeID::None;
    if (isSubMenu && GetCurrentSubMenuDepth() == 0) {
        SetCurrentSubMenuDepth(1);
    }
}

// Each change shows the page anew on which the player is.
DriverDesk EmployeeMenu::GetDesk() {
    return {*GetScreenController(), [menu = Ref<EmployeeMenu>(this), driver = _shown] {
                if (!menu || menu->GetScreenState() != ScreenState::Open) {
                    return;
                }
                if (const Ref<EmployeeDriveStatusController> buses = GetBuses()) {
                    buses->Initialize();
                }
                if (EmployeeSaveData::TryGetEmployeeSaveData(driver)) {
                    menu->ShowEmployee(driver);
                } else {
                    menu->SetCurrentSubMenuDepth(0);
                    menu->OpenCurrentEmployeeTab();
                }
            }};
}

// --- Rows ---

EmployeeMenu::Row EmployeeMenu::AddRow(SceneObject& list, const EmployeeSO* driver, std::string name,
                                       std::string status) {
    constexpr float faceSize = 76.0f;
    Image& card = AddPanel(list, name, PanelKind::Inset);
    SceneObject& object = card.GetObject();
    LinearLayout& row = object.AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = 16.0f;
    row.padding = {12, 10, 18, 10};
    row.alignment = ChildAlignment::MiddleLeft;
    SceneObject& place = object.AddChild("Face");
    FixSize(place.AddComponent<RectTransform>(), {faceSize, faceSize});
    if (driver) {
        AddPortrait(place, *driver, faceSize);
    } else {
        AddIcon(place, Icon::People, 48.0f, colors::softInk)
            .GetComponent<RectTransform>()
            ->Place({0.5f, 0.5f}, {}, {48, 48});
    }
    LinearLayout& texts = AddColumn(object, 0.0f);
    texts.expandsWidth = true;
    texts.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    FillRow(AddLine(texts.GetObject(), std::move(name), 30.0f, colors::ink));
    Label& line = FillRow(AddLine(texts.GetObject(), std::move(status), 24.0f, colors::softInk, false));
    return {object, line, ui::AddRow(object, 8.0f).GetObject()};
}

void EmployeeMenu::OpenCurrentEmployeeTab() {
    StartPage(false);
    EmployeeSaveData::ReleaseDrivers();
    const int slots = EmployeeSaveData::GetNumberOfSlots();
    FillRow(AddHeading(*_content, slots == 0
                                      ? "Drivers"
                                      : Format("Drivers {0}/{1}", EmployeeSaveData::GetNoOfEmployeesBought(), slots)));
    AddText(*_content, Format("A trip takes them {0}, whether you play or not.", GetTripTimes()), TextKind::Small,
            colors::softInk);
    LinearLayout& list = AddList(*_content, "Drivers", 10.0f);
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    for (const EmployeeSaveItem& item : EmployeeSaveData::Instance()->employeeSaveDatas) {
        if (const EmployeeSO* driver = EmployeeInfo::Get().TryGetEmployee(item.employeeID)) {
            const Row row = AddRow(list.GetObject(), driver, driver->employeeName, GetDriverStatus(item));
            row.object.AddComponent<Button>().OnClicked.Add(this,
                                                            [this, id = driver->employeeID] { ShowEmployee(id); });
            _countdowns.push_back({driver->employeeID, &row.status});
        }
    }
    AddSlots(list.GetObject());
    Button& hire = AddButton(*_content, "Hire somebody", ButtonKind::Good, Icon::Plus);
    hire.OnClicked.Add(this, [this] { OpenHireTab(); });
    AddMenuKey(hire, MenuKey::Yes); // arrows come to it only after all slots
}

// Free ones, and then what is for sale: only the next one can be bought.
void EmployeeMenu::AddSlots(SceneObject& list) {
    int slot = EmployeeSaveData::GetNoOfEmployeesBought() + 1;
    for (const int last = EmployeeSaveData::GetNumberOfSlots(); slot <= last; ++slot) {
        const Row row = AddRow(list, nullptr, Format("Driver Slot {0}", slot), " ");
        SayForHands(row.status, "Tap To Hire A Driver", "Hire A Driver", "Hire A Driver");
        row.object.AddComponent<Button>().OnClicked.Add(this, [this] { OpenHireTab(); });
    }
    const company::SlotData* next = DriverDesk::FindNextSlot();
    for (const company::SlotData* each = next; each;
         each = company::CommonSlotSO::GetDriverSlots().Find(each->slot + 1), ++slot) {
        const int level = DriverDesk::GetRequiredLevel(*each);
        if (level < 0) {
            return;
        }
        const bool isOpen = each == next && DriverDesk::IsForSale(*each);
        const Row row = AddRow(list, nullptr, Format("Driver Slot {0}", slot),
                               each == next ? Format("HQ level {0}", level) : Format("After slot {0}", slot - 1));
        if (isOpen) {
            SayForHands(row.status, "Tap To Unlock Slot", "Unlock Slot", "Unlock Slot");
        }
        AddLine(row.end, GetPriceText(each->itemBuyValueData), 27.0f, isOpen ? colors::ink : colors::softInk);
        Button& button = row.object.AddComponent<Button>();
        if (each == next) {
            button.OnClicked.Add(this, [this] { GetDesk().BuySlot(); });
        } else { // pale, but keys and gamepads reach it: they move the list
            button.normalColor = button.disabledColor;
            button.OnClicked.Add(this, [] { ShowToast("Unlock the slot before it first"); });
        }
    }
}

// The driver who comes for an advertisement stands first.
void EmployeeMenu::OpenHireTab() {
    StartPage(true);
    FillRow(AddHeading(*_content, "Who wants to come"));
    AddText(*_content, "<sprite name=Clock> how long a trip takes", TextKind::Small, colors::softInk);
    LinearLayout& list = AddList(*_content, "Drivers", 10.0f);
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    for (const bool isForAd : {true, false}) {
        for (const EmployeeSO& driver : EmployeeInfo::Get().employees) {
            if (driver.isAdEmployee != isForAd || EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID)) {
                continue;
            }
            const Row row = AddRow(
                list.GetObject(), &driver, driver.employeeName,
                Format("<sprite name=Star> {0:0.0}  <sprite name=Clock> {1}", driver.rating, GetTripTime(driver)));
            Button& hire = AddButton(row.end, "30 min", ButtonKind::Good, isForAd ? Icon::Ad : Icon::Cash);
            if (!isForAd) {
                SetOffer(hire, "", career::ItemBuyValueData::Cash(driver.cost));
            }
            FitIntoRow(hire);
            FixSize(hire, {200.0f, 72.0f});
            hire.OnClicked.Add(this, [this, &driver] { GetDesk().Hire(driver); });
            PressInRow(row.object, hire);
        }
    }
}

// --- One of them ---

void EmployeeMenu::AddDeed(const char* words, ButtonKind kind, std::function<void(const DriverDesk&)> deed,
                           std::optional<Icon> icon) {
    Button& button = AddButton(*_content, words, kind, icon);
    FixHeight(button, kind == ButtonKind::Primary ? 104.0f : controlHeight);
    button.OnClicked.Add(this, [this, deed = std::move(deed)] { deed(GetDesk()); });
    if (kind == ButtonKind::Primary) {
        AddMenuKey(button, MenuKey::Yes);
    }
}

void EmployeeMenu::ShowEmployee(EmployeeID id) {
    const EmployeeSO* driver = EmployeeInfo::Get().TryGetEmployee(id);
    const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(id);
    if (!driver || !item) {
        return OpenCurrentEmployeeTab();
    }
    StartPage(true);
    _shown = id;
    LinearLayout& details = AddColumn(*_content, 14.0f);
    details.expandsWidth = true;
    ShowDriverDetails(details.GetObject(), *driver);
    Label& status = AddLine(*_content, GetDriverStatus(*item), 34.0f, colors::sky);
    _countdowns.push_back({id, &status});
    if (item->isHiredForAd && item->employeeState != company::EmployeeState::Driving) { // else his trip decides
        _adHireText = &AddText(*_content, DescribeAdHire(), TextKind::Small, colors::softInk);
    }
    AddSpace(*_content);
    AddDeeds(*driver, *item);
    if (const Ref<EmployeeDriveStatusController> buses = GetBuses()) {
        buses->Focus(id);
    }
}

void EmployeeMenu::AddDeeds(const EmployeeSO& driver, const EmployeeSaveItem& item) {
    const EmployeeID id = driver.employeeID;
    if (item.IsDriving()) {
        AddDeed("Call back", ButtonKind::Quiet, [id](const DriverDesk& desk) { desk.CallBack(id); });
        AddDeed("-30 Mins", ButtonKind::Info, [id](const DriverDesk& desk) { desk.SkipTime(id); }, Icon::Ad);
        AddDeed("All drivers", ButtonKind::Primary, [this](const DriverDesk& /*desk*/) {
            SetCurrentSubMenuDepth(0);
            OpenCurrentEmployeeTab();
        });
    } else if (item.HasFinished()) {
        AddDeed("Claim", ButtonKind::Primary, [id](const DriverDesk& desk) { desk.Collect(id); });
    } else {
        AddDeed("Let go", ButtonKind::Quiet, [&driver](const DriverDesk& desk) { desk.Fire(driver); });
        AddDeed("Assign Job", ButtonKind::Primary, [this, id](const DriverDesk& /*desk*/) {
            GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(id));
        });
    }
}

} // namespace menus
