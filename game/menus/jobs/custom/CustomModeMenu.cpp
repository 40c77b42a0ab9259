#include "game/menus/jobs/custom/CustomModeMenu.h"

#include "engine/core/Format.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/country/MapMenu.h"
#include "game/country/RouteDrawing.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/economy/Fares.h"
#include "game/jobs/records/JobOrder.h"
#include "game/menus/jobs/JobDetails.h"
#include "game/menus/jobs/JobStart.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>
#include <array>

using namespace engine;
using namespace ui;
using company::HeadQuartersSaveData;
using country::MapMenu;
using garage::GarageSaveData;
using weather::WeatherType;
using world::TerrainID;

namespace menus {

COMPONENT_CODE(CustomModeMenu)

namespace {

constexpr std::array startHours{6, 10, 12, 16, 20, 0};
constexpr std::array skies{std::pair(WeatherType::Clear, "Clear"), std::pair(WeatherType::Cloudy, "Cloudy"),
                           std::pair(WeatherType::Cloudy2, "Overcast"),
                           std::pair(WeatherType::LightRain, "Light rain")};

enum Choice : std::size_t {
    Bus,
    Length,
    Time,
    Weather,
    Choices
};

Ref<Button> AddCityButton(SceneObject& column, Icon icon, Color color) {
    Button& button = AddButton(column, " ", ButtonKind::Quiet, icon);
    FixHeight(button, controlHeight);
    button.GetObject().FindChild(ToText(icon))->GetComponent<Image>()->SetColor(color);
    return &button;
}

// What is chosen, between two arrows.
void AddChoice(SceneObject& column, CustomModeMenu& screen) {
    constexpr float size = 64.0f;
    SceneObject& row = AddRow(column, 10.0f).GetObject();
    const auto addArrow = [&](float degrees) {
        Button& arrow = AddIconButton(row, Icon::Forward, ButtonKind::Quiet, size);
        arrow.GetObject().FindChild(ToText(Icon::Forward))->SetLocalRotation(Quaternion::Euler(0, 0, degrees));
        screen._arrows.emplace_back(&arrow);
    };
    addArrow(180.0f);
    Label& value = FillRow(ShowAsWritten(AddLine(row, " ", 30.0f, colors::ink, true, HorizontalAlignment::Center)));
    screen._choices.emplace_back(&value);
    addArrow(0.0f);
}

} // namespace

void CustomModeMenu::Build(SceneObject& root) {
    CustomModeMenu& screen = root.AddComponent<CustomModeMenu>();
    ui::AddBar(screen);
    SceneObject& paper = AddYardPaper(root);
    const auto addPage = [&paper]() -> SceneObject& {
        LinearLayout& page = AddColumn(paper, 14.0f);
        page.expandsWidth = true;
        page.GetObject().AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
        return page.GetObject();
    };
    SceneObject& main = addPage();
    screen._mainScreen = &main;
    screen._citiesContainer = &addPage();
    screen._customModeSelectionScreen = &root.AddComponent<CustomModeSelectionScreen>();
    screen._route = &root.AddComponent<country::MinimapDrawRoute>();
    SceneObject& ends = AddRow(main, 12.0f).GetObject();
    LinearLayout& cities = AddColumn(ends, 10.0f);
    cities.expandsWidth = true;
    cities.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    screen._originSelection = AddCityButton(cities.GetObject(), Icon::Pin, colors::leaf);
    screen._destinationSelection = AddCityButton(cities.GetObject(), Icon::Pin, colors::sun);
    screen._changeSelection = &AddIconButton(ends, Icon::Refresh);
    screen._distanceTxt = &AddFact(main, Icon::Route, " ", colors::sky, colors::ink, 29.0f);
    for (std::size_t i = 0; i < Choices; ++i) {
        AddChoice(main, screen);
    }
    AddSpace(main);
    screen._incomeTxt = &AddPayLine(main);
    screen._startJobBtn = &AddButton(main, "Start Trip", ButtonKind::Primary, Icon::Steering);
    FixHeight(*screen._startJobBtn, 104.0f);
    AddMenuKey(*screen._startJobBtn, MenuKey::Yes);
}

void CustomModeMenu::OnInit() {
    CanvasScreen::OnInit();
    _originSelection->OnClicked.Add(this, [this] { SelectCities(true); });
    _destinationSelection->OnClicked.Add(this, [this] { SelectCities(false); });
    _changeSelection->OnClicked.Add(this, [this] {
        std::swap(_customModeJobData.PickupPoint, _customModeJobData.DestinationPoint);
        FindLengths();
        UpdateDistance();
        DrawWay();
    });
    for (std::size_t i = 0; i < _arrows.size(); ++i) {
        _arrows[i]->OnClicked.Add(this, [this, i] { Step(i / 2, i % 2 == 0 ? -1 : 1); });
    }
    _startJobBtn->OnClicked.Add(this, &CustomModeMenu::StartNewCustomModeJob);
    _customModeSelectionScreen->onCitySelected = [this](TerrainID city) { OnCitySelected(city); };
}

void CustomModeMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    SetCurrentSubMenuDepth(0);
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"MM_Open", "CustomMode"}));
    MapMenu& map = OpenMapBesidePaper(*this);
    map.onCitySelected = [this](world::CityID city) {
        TerrainID place{};
        if (GetCurrentSubMenuDepth() > 0 && MapMenu::GetInstance()->_routeInfo->TryGetTerrainId(city, place)) {
            _customModeSelectionScreen->SelectCity(place);
        }
    };
    _buses.clear();
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        if (bus->CanDrive()) {
            _buses.push_back(bus->uniqueID);
        }
    }
    _bus = 0;
    ChooseFirstCities();
    FindLengths();
    ShowMain(true);
    UpdateDistance();
    map.WhenReady([screen = Ref<CustomModeMenu>(this)] {
        if (screen && screen->GetScreenState() == ScreenState::Open) {
            screen->DrawWay();
        }
    });
}

void CustomModeMenu::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    _route->Reset();
    MapMenu::GetInstance()->Close();
}

// From home to a city that can be reached; those that were chosen before stay.
void CustomModeMenu::ChooseFirstCities() {
    TerrainID& origin = _customModeJobData.PickupPoint;
    TerrainID& destination = _customModeJobData.DestinationPoint;
    const std::vector<TerrainID> offices = HeadQuartersSaveData::GetBoughtTerrainID();
    if (std::ranges::count(offices, origin) == 0 && !offices.empty()) {
        const TerrainID home = HeadQuartersSaveData::Instance()->headQuartersID;
        origin = std::ranges::count(offices, home) > 0 ? home : offices.front();
    }
    const auto isPossible = [&](TerrainID city) {
        return city != origin && CustomModeSelectionScreen::IsEligibleFroDestination(origin, city);
    };
    if (!isPossible(destination)) {
        const auto first = std::ranges::find_if(offices, isPossible);
        destination = first != offices.end() ? *first : TerrainID::None;
    }
}

// --- Where ---

void CustomModeMenu::ShowMain(bool isShown) {
    _mainScreen->SetActive(isShown);
    _citiesContainer->SetActive(!isShown);
}

void CustomModeMenu::SelectCities(bool isOrigin) {
    _isOriginSelection = isOrigin;
    ShowMain(false);
    SetCurrentSubMenuDepth(1);
    _customModeSelectionScreen->OpenStateSelector(
        *_citiesContainer, *GetScreenController(),
        {_customModeJobData.PickupPoint, _customModeJobData.DestinationPoint, isOrigin});
}

// Another origin may have its destination out of reach: then the next one is taken.
void CustomModeMenu::OnCitySelected(TerrainID city) {
    (_isOriginSelection ? _customModeJobData.PickupPoint : _customModeJobData.DestinationPoint) = city;
    ChooseFirstCities();
    FindLengths();
    SetCurrentSubMenuDepth(0);
    ShowMain(true);
    UpdateDistance();
    DrawWay();
}

void CustomModeMenu::DrawWay() {
    const Ref<MapMenu> map = MapMenu::GetInstance();
    if (!map->IsReady() || !_job) {
        return _route->Reset();
    }
    world::NodePath path;
    map->_routeInfo->TryGetPathInstant(_job->sourceID, _job->destinationID, path);
    _route->DrawRoute(path, _job->distanceInMeters);
    if (const country::Line way = country::FindWay(path); way.size() > 1) {
        map->FocusWay(way);
    }
}

// --- How ---

static std::size_t Turn(std::size_t value, int by, std::size_t count) {
    return count == 0 ? 0 : (value + count + static_cast<std::size_t>(by + static_cast<int>(count))) % count;
}

// Nobody sets out into a dark afternoon. A clear sky is always possible.
static bool CanStart(std::size_t time, std::size_t sky) {
    return weather::RideStartWeather::ForDeparture(skies.at(sky).first, startHours.at(time) * 60) ==
           skies.at(sky).first;
}

void CustomModeMenu::Step(std::size_t choice, int by) {
    if (choice == Bus) {
        _bus = Turn(_bus, by, _buses.size());
    } else if (choice == Length) {
        _length = Turn(_length, by, _lengths.size());
    } else if (choice == Time) {
        _time = Turn(_time, by, startHours.size());
        if (!CanStart(_time, _weather)) {
            ui::ShowToast(Format("{0}: not at {1}. You would set out under a clear sky.", skies[_weather].second,
                                 NewJobCard::GetDeparture({.timeInHours = startHours[_time]})));
            _weather = 0;
        }
    } else {
        do {
            _weather = Turn(_weather, by, skies.size());
        } while (!CanStart(_time, _weather));
    }
    UpdateDistance();
}

// The whole way, until he wants less of it.
void CustomModeMenu::FindLengths() {
    _lengths = jobs::GetLengths(_customModeJobData.PickupPoint, _customModeJobData.DestinationPoint,
                                *MapMenu::GetInstance()->_routeInfo);
    _length = _lengths.size() - 1;
    for (const std::size_t arrow : {2 * Length, 2 * Length + 1}) {
        _arrows[arrow]->SetInteractable(_lengths.size() > 1);
    }
}

// By DistanceType.
static constexpr std::array<const char*, 4> lengthNames = {"A short way", "A longer way", "A long way",
                                                           "The whole way"};

void CustomModeMenu::UpdateDistance() {
    jobs::CustomModeJobData& wish = _customModeJobData;
    wish.uniqueID = _buses.empty() ? "" : _buses[_bus];
    wish.longest = _lengths[_length];
    wish.SelectedTime = startHours[_time];
    wish.SelectedWeather = skies[_weather].first;
    _job = jobs::MakeCustomRide(wish, *MapMenu::GetInstance()->_routeInfo);

    const auto setCity = [](const Button& button, TerrainID city) {
        button.GetComponentInChildren<Label>(true)->SetText(city == TerrainID::None ? "Choose a city"
                                                                                    : jobs::GetPlainName(ToText(city)));
    };
    setCity(*_originSelection, wish.PickupPoint);
    setCity(*_destinationSelection, wish.DestinationPoint);
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(wish.uniqueID);
    _choices[Bus]->SetText(bus ? bus->truckName : "No Bus");
    _choices[Length]->SetText(lengthNames.at(static_cast<std::size_t>(wish.longest)));
    _choices[Time]->SetText(NewJobCard::GetDeparture({.timeInHours = wish.SelectedTime}));
    _choices[Weather]->SetText(skies[_weather].second);
    _distanceTxt->SetText(_job ? Format("{0:0} km, +{1} XP", _job->distanceInMeters / 1000.0f, _job->xpCount) : "0 km");
    _incomeTxt->SetText(
        foundation::CashFormatUtility::ToCashFormat(_job ? jobs::Fares(*_job, wish.uniqueID).Get().left : 0));
    _startJobBtn->SetInteractable(_job.has_value());
}

void CustomModeMenu::StartNewCustomModeJob() {
    if (career::PlayerData::Instance()->gameLevel < requiredLevel) {
        ShowPopUp(*GetScreenController(),
                  PopUpData::Ok("Insufficient Master Level", "Reach Master Level 5 for custom trips", {}, "Okay"));
        return;
    }
    const jobs::JobOrder order{.job = *_job, .busID = _customModeJobData.uniqueID};
    CheckBus(*GetScreenController(), order.busID,
             [&screens = *GetScreenController(), order] { TakeOrder(screens, order, {}, gameflow::GameType::Custom); });
}

} // namespace menus
