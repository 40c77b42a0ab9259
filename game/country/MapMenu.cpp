#include "game/country/MapMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiTweens.h"
#include "game/career/permits/StatePermitData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/country/LandOnScreen.h"
#include "game/country/MapView.h"
#include "game/country/RegionPicture.h"
#include "game/ui/Theme.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>
#include <ranges>
#include <tuple>

using namespace engine;
using company::HeadQuartersSaveData;
using world::CityID;
using world::RegionType;
using world::StateID;
using world::TerrainID;
namespace colors = ui::colors;

namespace country {

COMPONENT_CODE(MapMenu)

static constexpr Color paperColor = Color::FromHex(0xDCD0BA);

// What lies there until the model stands: the coasts, drawn on paper.
static ui::Painting DrawLand(const std::vector<GeographyLine>& coasts) {
    constexpr int size = 960;
    constexpr Vector2 southWest{66.0f, 6.0f}; // degrees
    constexpr float pixelsADegree = 31.0f;
    constexpr Color land = Color::FromHex(0xB9C48E);
    ui::Painting drawing(size, size);
    for (const GeographyLine& coast : coasts) {
        ui::Outline shore;
        for (std::size_t i = 0; i + 1 < coast.line.size(); i += 2) {
            shore.push_back((Vector2{coast.line[i], coast.line[i + 1]} - southWest) * pixelsADegree);
        }
        drawing.Fill(ui::Smooth(shore), {.top = land, .shade = 0.3f, .reach = 10.0f});
    }
    drawing.Fade(Vector2{0.5f, 0.5f} * size, 0.5f * size);
    return drawing;
}

static Ref<MapMenu> instance;

Ref<MapMenu> MapMenu::GetInstance() { return instance; }

MapMenu& MapMenu::Add(Scene& scene, Ref<world::RouteInfo> routeInfo) {
    SceneObject& canvas = scene.AddObject("Map");
    canvas.AddComponent<Canvas>().order = -10; // below all screens
    SceneObject& content = canvas.AddChild("Content");
    content.AddComponent<RectTransform>().Stretch();
    MapMenu& map = content.AddComponent<MapMenu>();
    instance = &map;
    map._routeInfo = routeInfo;
    map.container = &content.AddComponent<CanvasGroup>();
    map.container->Show(false);
    map._cards = &content.AddChild("Cards");
    map._cards->AddComponent<RectTransform>().Stretch();
    return map;
}

// --- Opening and closing ---

void MapMenu::OpenIf(bool show) {
    if (show) {
        Open();
    }
}

void MapMenu::Open() {
    if (std::exchange(_isOpen, true)) {
        return;
    }
    if (!_country) {
        _country = &CountryMap::Add(GetObject());
    }
    _isFirstLook = true;
    container->Show(true);
    _country->Show();
    if (_country->IsReady()) {
        Prepare();
    } else {
        _cover = &GetObject().AddChild("Cover").AddComponent<Image>();
        _cover->takesPointers = false;
        _cover->SetColor(paperColor);
        _cover->GetComponent<RectTransform>()->Stretch();
        constexpr Vector2 drawingSize{1000.0f, 1000.0f};
        const auto draw = [coasts = Resources::Load<Geography>("World/Geography")->coasts] { return DrawLand(coasts); };
        ui::AddPainted(_cover->GetObject(), "Land", draw, drawingSize)
            .GetComponent<RectTransform>()
            ->Place({0.5f, 0.5f}, {}, drawingSize);
    }
    FocusCompany();
}

void MapMenu::Close() {
    if (!std::exchange(_isOpen, false)) {
        return;
    }
    container->Show(false);
    _country->Hide();
    _waiting.clear();
    if (_cover) {
        _cover->GetObject().Destroy();
    }
    onStateSelected = nullptr;
    onCitySelected = nullptr;
    onNothingSelected = nullptr;
}

void MapMenu::WhenDestroyed() {
    if (_country) {
        _country->Hide();
    }
}

void MapMenu::WhenReady(std::function<void()> then) { IsReady() ? then() : _waiting.push_back(std::move(then)); }

void MapMenu::Prepare() {
    CreateCards();
    for (const auto& [state, card] : mapStateCards) {
        _country->Paint(state, IsStateOpen(state));
    }
    UpdatePermitIcon();
    _country->Highlight(StateID::Default);
    _country->GetCamera().CamZoomLevel = [this](float percent) {
        for (const auto& [state, card] : mapStateCards) {
            card->OnUpdate(percent);
        }
    };
    for (const auto& then : std::exchange(_waiting, {})) {
        then();
    }
}

void MapMenu::EachFrame() {
    if (IsReady()) {
        WatchTaps();
    }
    if (!_isOpen || !_cover || !_country->IsReady()) {
        return;
    }
    Prepare();
    constexpr float seconds = 0.4f;
    SceneObject& cover = std::exchange(_cover, nullptr)->GetObject();
    FadeTo(cover.AddComponent<CanvasGroup>(), 0.0f, seconds).SetUnscaled().OnCompleted.Add(this, [&cover] {
        cover.Destroy();
    });
}

// --- Cards ---

void MapMenu::CreateCards() {
    for (SceneObject* old : _cards->GetChildren()) {
        old->Destroy();
    }
    mapStateCards.clear();
    _cityCards.clear();
    selectedCard = nullptr;
    const CountryPlan& plan = _country->GetPlan();
    for (const world::MapCity& city : plan.cities) {
        Ref<MapStateCard>& state = mapStateCards[city.state];
        if (!state) {
            state = &MapStateCard::Add(*_cards, city.state);
            state->place = _country->GetPlace(plan.GetMiddle(city.state));
            state->onClick = [this](StateID id) {
                if (onStateSelected) {
                    onStateSelected(id);
                }
            };
        }
        state->MapCityCards.emplace_back(&AddCityCard(city));
    }
}

MapCityCard& MapMenu::AddCityCard(const world::MapCity& city) {
    using world::TerrainType;
    MapCityCard& card = MapCityCard::Add(*_cards, city.city);
    card.place = _country->GetPlace(city.place, 0.6f * _country->GetDetail());
    card.reach = _country->GetPlan().GetTownRadius(city) * _country->GetScale();
    card.tier = city.size == TerrainType::CityLarge ? 1 : city.size == TerrainType::CityMedium ? 2 : 3;
    card.onClick = [this](CityID id) {
        if (onCitySelected) {
            onCitySelected(id);
        }
    };
    card.ForceClose();
    _cityCards.emplace_back(&card);
    return card;
}

bool MapMenu::IsStateOpen(StateID state) {
    const auto& cities = world::WorldMap::Get().cities;
    const std::string_view home = ToText(HeadQuartersSaveData::Instance()->headQuartersID);
    return career::StatePermitData::IsStatePermitBought(state) ||
           std::ranges::any_of(
               cities, [&](const world::MapCity& city) { return city.state == state && ToText(city.city) == home; });
}

// Places and cities have the same names.
static TerrainID GetTerrain(CityID city) { return FromText<TerrainID>(ToText(city)).value_or(TerrainID::None); }

OfficeStatus MapMenu::GetOfficeStatus(CityID city) {
    const TerrainID terrain = GetTerrain(city);
    if (terrain != TerrainID::None && HeadQuartersSaveData::Instance()->headQuartersID == terrain) {
        return OfficeStatus::Headquarters;
    }
    if (HeadQuartersSaveData::IsBranchOfficeBought(terrain)) {
        return OfficeStatus::Bought;
    }
    if (HeadQuartersSaveData::GetBoughtBranchOfficeCount() == 0) {
        return OfficeStatus::CanBeBought; // the company may begin anywhere
    }
    const auto& cities = world::WorldMap::Get().cities;
    const auto found = std::ranges::find(cities, city, &world::MapCity::city);
    return found != cities.end() && IsStateOpen(found->state) ? OfficeStatus::CanBeBought : OfficeStatus::Locked;
}

void MapMenu::UpdatePermitIcon() {
    if (!_country || !_country->IsReady()) {
        return;
    }
    for (const auto& [state, card] : mapStateCards) {
        const bool isOpen = IsStateOpen(state);
        _country->Paint(state, isOpen, true);
        card->UpdateStatus(isOpen);
        for (const Ref<MapCityCard>& city : card->MapCityCards) {
            city->UpdateCard(GetOfficeStatus(city->cityId));
        }
    }
    std::ranges::stable_sort(_cityCards, {}, [this](const Ref<MapCityCard>& card) {
        return std::tuple(card->GetStatus(), card->tier,
                          _country->GetShore(card->place)); // few sides are free at a coast
    });
}

Ref<MapCityCard> MapMenu::FindCityCard(CityID city) const {
    const auto found = std::ranges::find_if(_cityCards, [city](const auto& card) { return card->cityId == city; });
    return found != _cityCards.end() ? *found : nullptr;
}

// --- Which cities are named ---

void MapMenu::ShowStates() {
    WhenReady([this] { StopHighlightState(); });
}

void MapMenu::ShowState(const std::vector<StateID>& states) {
    WhenReady([this, states] {
        for (const auto& [state, card] : mapStateCards) {
            const bool isShown = std::ranges::count(states, state) > 0;
            card->CanUpdateZoomLevel = false;
            isShown ? card->CloseCanvas() : card->OpenCanvas();
            card->ToggleCities(isShown);
        }
    });
}

void MapMenu::ChangeSourceAndDestinationCards(TerrainID source, TerrainID destination) {
    WhenReady([this, source, destination] {
        for (const auto& [state, card] : mapStateCards) {
            card->CanUpdateZoomLevel = false;
            if (card->IsUnlocked()) {
                card->CloseCanvas();
            }
        }
        for (const Ref<MapCityCard>& card : _cityCards) {
            const TerrainID terrain = GetTerrain(card->cityId);
            terrain == source || terrain == destination ? card->OpenCanvas() : card->CloseCanvas();
        }
    });
}

// --- Highlights ---

void MapMenu::HighlightState(StateID state) {
    WhenReady([this, state] {
        StopHighlightState();
        for (const auto& [other, card] : mapStateCards) {
            card->CanUpdateZoomLevel = false;
            card->ToggleCities(other == state);
        }
        if (const auto found = mapStateCards.find(state); found != mapStateCards.end()) {
            found->second->HighLight();
            _country->Highlight(state);
            FocusState(state);
        }
    });
}

void MapMenu::StopHighlightState() {
    for (const auto& [state, card] : mapStateCards) {
        card->StopHighlight();
        card->CanUpdateZoomLevel = true;
        card->UpdateStatus(card->IsUnlocked()); // its cities follow the zoom again
    }
    if (_country) {
        _country->Highlight(StateID::Default);
    }
}

void MapMenu::HighlightCity(CityID city) {
    WhenReady([this, city] {
        StopHighlightCity();
        selectedCard = FindCityCard(city);
        if (selectedCard) {
            selectedCard->OpenCanvas();
            selectedCard->Highlight();
        }
    });
}

void MapMenu::StopHighlightCity() {
    if (selectedCard) {
        selectedCard->StopHighlight();
        selectedCard = nullptr;
    }
}

std::vector<StateID> MapMenu::GetStatesOfRegion(RegionType region) const {
    const auto& regions = world::WorldMap::Get().regions;
    const auto found = std::ranges::find(regions, region, &world::MapRegion::region);
    return found != regions.end() ? found->states : std::vector<StateID>();
}

Ref<Sprite> MapMenu::GetRegionPicture(RegionType type) {
    auto& regions = world::RegionSO::Get().regions;
    const auto region = std::ranges::find(regions, static_cast<int>(type), &world::Region::regionType);
    if (region == regions.end()) {
        return {};
    }
    if (!region->regionSprite) {
        const Picture picture = PaintRegion(*_country->GetLand(), GetStatesOfRegion(type));
        if (picture.width == 0) {
            return {};
        }
        _regionPictures.push_back(std::make_unique<Sprite>(std::string(ToText(type)), Texture::FromPicture(picture)));
        region->regionSprite = _regionPictures.back().get();
    }
    return region->regionSprite;
}

Task<> MapMenu::ShowStatePicture(Ref<Image> image, StateID state) {
    const Ref<MapMenu> map = this;
    co_await Until([map, image] { return !map || !image || map->IsReady(); });
    if (!map || !image) {
        co_return;
    }
    if (!_statePictures.contains(state)) {
        const auto paint = [land = _country->GetLand(), state] { return PaintRegion(*land, {state}); };
        const Picture picture = co_await InBackground(paint);
        if (!map || picture.width == 0) {
            co_return;
        }
        _statePictures.try_emplace(state,
                                   std::make_unique<Sprite>(std::string(ToText(state)), Texture::FromPicture(picture)));
    }
    if (image) {
        image->SetSprite(_statePictures[state].get());
        image->SetEnabled(true);
    }
}

void MapMenu::HighlightRegion(RegionType region) {
    WhenReady([this, region] {
        const std::vector<StateID> states = GetStatesOfRegion(region);
        for (const auto& [state, card] : mapStateCards) {
            _country->Paint(state, IsStateOpen(state) || std::ranges::count(states, state) > 0, true);
        }
        ShowState(states);
        FocusState(states);
    });
}

void MapMenu::ResetRegionHighlight() {
    UpdatePermitIcon();
    ShowStates();
}

// --- Where it looks ---

// At once when it opens, else it glides.
void MapMenu::Look(const std::vector<Vector3>& places, float farther) {
    if (places.empty()) {
        return;
    }
    cameras::CameraControl& camera = _country->GetCamera();
    TouchCamera& touch = camera.GetTouchCamera();
    const MapView view = FindView(touch, places, _room);
    const float zoom = Clamp(view.zoom * farther, touch.zoomMin, touch.zoomMax);
    if (std::exchange(_isFirstLook, false)) {
        touch.Jump(view.center, zoom);
    } else {
        camera.MoveCameraToPosition(view.center, {}, zoom);
    }
}

std::vector<Vector3> MapMenu::GetSurroundings(const world::MapCity& city, float radius) const {
    const Vector2 way{radius, radius};
    return {_country->GetPlace(city.place - way), _country->GetPlace(city.place + way)};
}

std::vector<Vector3> MapMenu::GetPlaces(const std::vector<StateID>& states) const {
    const CountryPlan& plan = _country->GetPlan();
    std::vector<Vector3> places;
    for (const world::MapCity& city : plan.cities) {
        if (std::ranges::count(states, city.state) > 0) {
            std::ranges::copy(GetSurroundings(city, plan.GetTownRadius(city)), std::back_inserter(places));
        }
    }
    return places;
}

void MapMenu::FocusCompany() {
    WhenReady([this] {
        std::vector<StateID> open;
        for (const auto& [state, card] : mapStateCards) {
            if (IsStateOpen(state)) {
                open.push_back(state);
            }
        }
        if (open.empty()) { // there is no company yet: all of it is to be had
            std::ranges::copy(mapStateCards | std::views::keys, std::back_inserter(open));
        }
        Look(GetPlaces(open));
    });
}

void MapMenu::FocusState(const std::vector<StateID>& states) {
    WhenReady([this, states] {
        const CountryPlan& plan = _country->GetPlan();
        std::vector<Vector3> places = GetPlaces(states);
        for (const StatePlace& place : plan.states) {
            if (std::ranges::count(states, place.state) > 0) {
                places.push_back(_country->GetPlace(place.place));
            }
        }
        Look(places);
    });
}

void MapMenu::UnFocusState(StateID state) {
    constexpr float farther = 2.0f;
    WhenReady([this, state] { Look(GetPlaces({state}), farther); });
}

void MapMenu::FocusCity(CityID city) {
    WhenReady([this, city] {
        constexpr float around = 15.0f;
        if (const world::MapCity* found = _country->GetPlan().FindCity(city)) {
            Look(GetSurroundings(*found, around * _country->GetDetail()));
        }
    });
}

void MapMenu::FocusWay(const Line& way) {
    WhenReady([this, way] {
        std::vector<Vector3> places;
        const Vector2 around = Vector2{14.0f, 9.0f} * _country->GetDetail(); // a short one lies in its surroundings
        for (const Vector2 place : way) {
            places.push_back(_country->GetPlace(place - around));
            places.push_back(_country->GetPlace(place + around));
        }
        Look(places);
    });
}

// --- Taps beside the cards ---

void MapMenu::WatchTaps() {
    for (const Touch& touch : Input::GetTouches()) {
        if (touch.phase == TouchPhase::Began) {
            _tapFinger = EventSystem::IsOverInterface(touch.position) ? -1 : touch.id;
            _tapPlace = touch.position;
        } else if (touch.id == _tapFinger && touch.phase == TouchPhase::Ended) {
            _tapFinger = -1;
            if (Distance(touch.position, _tapPlace) < EventSystem::dragThreshold * Window::GetSize().y) {
                TapLand(touch.position);
            }
        }
    }
}

// The land of a state that can still be opened is as good as its name.
void MapMenu::TapLand(Vector2 pixel) {
    const StateID state = _country->GetState(_country->GetCamera().GetTouchCamera().FindPoint(pixel));
    const auto card = mapStateCards.find(state);
    if (card != mapStateCards.end() && !card->second->IsUnlocked() && onStateSelected) {
        onStateSelected(state);
    } else if (onNothingSelected) {
        onNothingSelected();
    }
}

// --- Each frame ---

void MapMenu::EachLateFrame() {
    if (!IsReady()) {
        return;
    }
    const LandOnScreen land(*_country->GetCamera().GetGameCamera(), *Canvas::FindOutermost(GetObject()));
    std::vector<Rect> taken = GetCoveredPlaces();
    PlaceMarks(land, taken);
    PlaceCities(land, taken);
    PlaceStates(land, taken);
}

SceneObject& MapMenu::AddMark(std::string name, Ref<SceneObject> followed, Vector3 above) {
    SceneObject& card = _cards->AddChild(std::move(name));
    card.AddComponent<RectTransform>().Place({0, 0}, {}, {0, 0});
    _marks.push_back({&card, followed, above});
    return card;
}

void MapMenu::PlaceMarks(const LandOnScreen& land, std::vector<Rect>& taken) {
    std::erase_if(_marks, [](const Mark& mark) {
        if (mark.card && !mark.followed) {
            mark.card->Destroy();
        }
        return !mark.card || !mark.followed;
    });
    for (const Mark& mark : _marks) {
        RectTransform& rect = *mark.card->GetComponent<RectTransform>();
        const Vector2 size = rect.GetSize();
        const Vector2 at = land.GetPlace(mark.followed->GetPosition() + mark.above) - Vector2{size.x * 0.5f, 0};
        rect.Place({0, 0}, at, size);
        taken.push_back({at, at + size});
    }
}

// The edges of the picture, and what the screens have there.
std::vector<Rect> MapMenu::GetCoveredPlaces() const {
    constexpr float edge = 12.0f;
    constexpr float beyond = 4000.0f;
    constexpr float gap = 36.0f; // between the room and the papers beside it, from behind which no name looks out
    const Vector2 screen = GetComponent<RectTransform>()->GetSize();
    const float right = std::min(screen.x - edge, _room.max.x * screen.x + gap);
    const float foot = std::max(edge, _room.min.y * screen.y - gap);
    return {{{-beyond, -beyond}, {edge, beyond}},
            {{right, -beyond}, {beyond, beyond}},
            {{-beyond, -beyond}, {beyond, foot}},
            {{0, screen.y - 150.0f}, {160, screen.y}},                   // the way back
            {{screen.x - 460.0f, screen.y - 150.0f}, {beyond, beyond}}}; // the balances
}

void MapMenu::PlaceCities(const LandOnScreen& land, std::vector<Rect>& taken) {
    for (const bool isChosen : {true, false}) { // which has the first choice of its place
        for (const Ref<MapCityCard>& card : _cityCards) {
            if (card->GetCanvasGroup().alpha > 0.0f && card->IsChosen() == isChosen) {
                const auto isLand = [this, find = land.FindAround(card->place)](Vector2 place) {
                    return _country->GetShore(find(place)) > 0.0f;
                };
                card->Stand(land.GetPlace(card->place), land.GetLength(card->reach, card->place), taken, isLand);
            }
        }
    }
}

void MapMenu::PlaceStates(const LandOnScreen& land, std::vector<Rect>& taken) {
    const Vector2 screen = GetComponent<RectTransform>()->GetSize();
    for (const auto& [state, card] : mapStateCards) {
        if (card->GetCanvasGroup().alpha > 0.0f) {
            const auto isOwnLand = [this, own = state, find = land.FindAround(card->place)](Vector2 place) {
                return _country->GetState(find(place)) == own;
            };
            card->Stand(land.GetPlace(card->place), screen, taken, isOwnLand);
        }
    }
}

} // namespace country
