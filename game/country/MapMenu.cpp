#include "game/country/MapMenu.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiTweens.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/country/MapView.h"
#include "game/country/RegionPicture.h"
#include "game/ui/Theme.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>
#include <ranges>

using namespace engine;
using world::CityID;
using world::RegionType;
using world::StateID;
namespace colors = ui::colors;

namespace country {

COMPONENT_CODE(MapMenu)

static constexpr Color cloudColor = Color::FromHex(0xE4EAEC);

// They lie over the map until all of it is to be seen, and close towards the edges, where some of them stay.
static ui::Painting DrawClouds() {
    constexpr int width = 1200, height = 540;
    constexpr Vector2 middle{width * 0.5f, height * 0.5f};
    ui::Painting drawing(width, height);
    drawing.Fill(ui::Box({}, {width, height}), {.top = Color::FromHex(0x6FAEB4)}); // the sea
    Random random(4);
    for (int puffs = 700; puffs > 0; --puffs) {
        const Vector2 from{random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)}; // in shares of the way to the edges
        const Vector2 place = middle + Vector2{from.x * middle.x, from.y * middle.y};
        const float radius = random.Range(22.0f, 60.0f);
        if (random.Chance(0.2f + 1.2f * from.Length())) {
            drawing.Fill(ui::Oval(place, {radius, radius * 0.62f}), {.top = Color::White(),
                                                                     .bottom = Color::FromHex(0xB4C4CE),
                                                                     .reach = radius * 0.5f,
                                                                     .blur = radius * 0.3f});
        }
    }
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
        _cover->SetColor(cloudColor);
        _cover->GetComponent<RectTransform>()->Stretch();
        constexpr Vector2 least{2400.0f, 1080.0f}; // as wide as any phone
        const Vector2 screen = GetComponent<RectTransform>()->GetSize();
        const Vector2 size = least * std::max({1.0f, screen.x / least.x, screen.y / least.y});
        ui::AddPainted(_cover->GetObject(), "Clouds", &DrawClouds, size)
            .GetComponent<RectTransform>()
            ->Place({0.5f, 0.5f}, {}, size);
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
    _topBar = Scenes::FindFirst<career::TopBarMenu>();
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
    if (!IsReady()) {
        return Prepare(); // the first pictures of it are drawn behind the clouds
    }
    if (!Renderer::IsWhole()) {
        return;
    }
    constexpr float seconds = 0.4f;
    SceneObject& cover = std::exchange(_cover, nullptr)->GetObject();
    FadeTo(cover.AddComponent<CanvasGroup>(), 0.0f, seconds).SetUnscaled().OnCompleted.Add(this, [&cover] {
        cover.Destroy();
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

} // namespace country
