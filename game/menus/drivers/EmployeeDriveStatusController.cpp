#include "game/menus/drivers/EmployeeDriveStatusController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/career/places/BusPlaces.h"
#include "game/country/MapMenu.h"
#include "game/country/RouteDrawing.h"
#include "game/foundation/time/TimerManager.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/jobs/DriverPortraits.h"
#include "game/ui/ride/RideParts.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using company::EmployeeID;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using country::MapMenu;

namespace menus {

COMPONENT_CODE(EmployeeDriveStatusButton)
COMPONENT_CODE(EmployeeDriveStatusController)

// --- The face ---

static std::string GetStand(const EmployeeSaveItem& trip) {
    Ref<career::FactoryItemSO> stand;
    return Resources::Load<career::FactoryInfo>("Career/Factories")->TryGetFactory(trip.factoryID, stand)
               ? stand->GetFactoryName()
               : "";
}

EmployeeDriveStatusButton& EmployeeDriveStatusButton::Add(SceneObject& mark, const company::EmployeeSO& driver) {
    constexpr float size = 84.0f;
    const EmployeeSaveItem& trip = *EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID);
    mark.GetComponent<RectTransform>()->SetSize({size, size});
    EmployeeDriveStatusButton& button = mark.AddComponent<EmployeeDriveStatusButton>();
    button.employeeID = driver.employeeID;
    Image& ring = mark.AddChild("Ring").AddComponent<Image>();
    ring.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {size, size});
    ring.box = {.top = driver.employeeColorID,
                .bottom = driver.employeeColorID,
                .radius = size * 0.5f,
                .shadowSize = 12,
                .shadowOffset = {0, -4},
                .shadowColor = colors::night.WithAlpha(0.35f)};
    AddPortrait(ring.GetObject(), driver, size - 12.0f);

    Image& card = AddPanel(mark, "Trip", PanelKind::Card);
    card.GetComponent<RectTransform>()->Place({1, 0.5f}, {348, 0}, {336, 132});
    button._statusContainer = &card.GetObject();
    const auto addLine = [&](std::string text, float height, float textSize, Color color) -> Label& {
        Label& line = FillRow(AddLine(card.GetObject(), std::move(text), textSize, color, textSize > 26.0f));
        line.GetComponent<RectTransform>()->Place({0, 1}, {22, height}, {296, 36});
        return line;
    };
    addLine(Format("{0} > {1}", jobs::GetPlainName(ToText(trip.source)), jobs::GetPlainName(ToText(trip.destination))),
            -12, 29, colors::ink);
    addLine(GetStand(trip), -48, 24, colors::softInk);
    button._time = &addLine(" ", -84, 28, colors::ink);
    button.OpenEmployeeDetails(false);
    ring.GetObject().AddComponent<Button>().OnClicked.Add(&button, [shown = Ref<EmployeeDriveStatusButton>(&button)] {
        shown->OpenEmployeeDetails(!shown->_statusContainer->IsActiveSelf());
    });
    return button;
}

void EmployeeDriveStatusButton::EachFrame() {
    const EmployeeSaveItem* trip = EmployeeSaveData::TryGetEmployeeSaveData(employeeID);
    if (trip && Time::GetUnscaledNow() >= _nextTimeUpdate) {
        _nextTimeUpdate = Time::GetUnscaledNow() + 1.0;
        const int left = static_cast<int>(foundation::TimerManager::GetInstance()->GetSecondsLeft(trip->GetTimerID()));
        _time->SetText(Format("<sprite name=Clock> {0} : {1:D2} : {2:D2}", left / 3600, left / 60 % 60, left % 60));
    }
}

// --- All of them ---

EmployeeDriveStatusController& EmployeeDriveStatusController::Add(SceneObject& menu) {
    return menu.AddChild("Drivers on the map").AddComponent<EmployeeDriveStatusController>();
}

void EmployeeDriveStatusController::EachFrame() {
    const Ref<MapMenu> map = MapMenu::GetInstance();
    const bool isOpen = map && map->IsReady();
    if (isOpen && !_isShown) {
        Initialize();
    } else if (!isOpen && _isShown) {
        Close();
    }
}

void EmployeeDriveStatusController::Initialize() {
    Close();
    const Ref<MapMenu> map = MapMenu::GetInstance();
    _isShown = map && map->IsReady();
    if (!_isShown) {
        return;
    }
    for (const EmployeeSaveItem& trip : EmployeeSaveData::Instance()->employeeSaveDatas) {
        const company::EmployeeSO* driver = company::EmployeeInfo::Get().TryGetEmployee(trip.employeeID);
        if (driver && trip.IsDriving()) {
            CreateEmployeeDriveStatus(*map, *driver, trip);
        }
    }
}

void EmployeeDriveStatusController::CreateEmployeeDriveStatus(MapMenu& map, const company::EmployeeSO& driver,
                                                              const EmployeeSaveItem& trip) {
    world::NodePath path;
    map._routeInfo->TryGetPathInstant(trip.source, trip.destination, path);
    const country::Line way = country::FindWay(path);
    if (way.size() < 2) {
        return; // a place of an older map
    }
    country::DrawReducingLineOverTime& line =
        GetObject().AddChild(driver.employeeName).AddComponent<country::DrawReducingLineOverTime>();
    const EmployeeID id = driver.employeeID;
    line.StartDrawingLine(way, driver.employeeColorID, [id] {
        const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(id);
        return item ? jobs::DriverTrips::GetShare(*item) : 1.0f;
    });
    line.OnComplete.Add(this, [this, id] {
        Initialize(); // without him
        OnDriveComplete.Raise(id);
    });
    SceneObject& mark = map.AddMark(driver.employeeName, &line.GetBus(), {0, 1, 0});
    _employeeDriveStatuses.push_back({id, &line, &EmployeeDriveStatusButton::Add(mark, driver)});
}

void EmployeeDriveStatusController::Close() {
    for (const Drive& drive : _employeeDriveStatuses) {
        if (drive.line) {
            drive.line->GetObject().Destroy();
        }
        if (drive.button) {
            drive.button->GetObject().Destroy();
        }
    }
    _employeeDriveStatuses.clear();
    _isShown = false;
}

void EmployeeDriveStatusController::Focus(EmployeeID driver) {
    for (const Drive& drive : _employeeDriveStatuses) {
        if (drive.button) {
            drive.button->OpenEmployeeDetails(drive.driver == driver);
        }
        if (drive.driver == driver && drive.line) {
            MapMenu::GetInstance()->FocusWay(drive.line->GetPath());
        }
    }
}

} // namespace menus
