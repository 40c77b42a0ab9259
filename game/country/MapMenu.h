#pragma once
// MapMenu: the map of the country in the menu: states in the company's colours or on paper, cities with what the
// company has there, and the ways that screens draw on it. It doesn't open by itself: a screen shows it behind its own
// content, and says which part of the picture it leaves free.
//
//   MapMenu& map = *MapMenu::GetInstance();
//   map.SetRoom({{0.05f, 0.05f}, {0.65f, 0.85f}});
//   map.onCitySelected = [this](world::CityID city) { ShowCity(city); };
//   map.Open();
//   map.FocusState(world::StateID::Kerala);
//   map.Close();
//
// What is asked of it before it is ready, it does then.

#include "engine/scene/Routine.h"
#include "game/country/CountryMap.h"
#include "game/country/MapCards.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace engine {
class CanvasGroup;
}

namespace career {
class TopBarMenu;
}

namespace world {
class RouteInfo;
}

namespace country {

class LandOnScreen;

class MapMenu : public engine::Component {
    COMPONENT(MapMenu, Component)

public:
    // None outside the menu.
    static engine::Ref<MapMenu> GetInstance();
    static MapMenu& Add(engine::Scene& scene, engine::Ref<world::RouteInfo> routeInfo);

    engine::Ref<world::RouteInfo> _routeInfo;
    FIELDS(_routeInfo, container, _cards)

    // --- Set by the screen that shows it, and forgotten when it closes ---

    // Made at run time.
    std::function<void(world::StateID)> onStateSelected;
    std::function<void(world::CityID)> onCitySelected;
    std::function<void()> onNothingSelected;          // a tap beside all of them
    void SetRoom(engine::Rect room) { _room = room; } // in shares of the picture, from its bottom left

    void Open();
    void OpenIf(bool show);
    void Close();
    bool IsOpen() const { return _isOpen; }
    bool IsReady() const { return _isOpen && _country->IsReady() && !mapStateCards.empty(); }
    // At once when it is ready.
    void WhenReady(std::function<void()> then);
    CountryMap& GetCountry() const { return *_country; }
    // Once it is ready: the region's outline in white, for as long as the menu lasts. None for one without land.
    engine::Ref<engine::Sprite> GetRegionPicture(world::RegionType region);
    // The same of one state, on an image: once another thread has painted it.
    engine::Task<> ShowStatePicture(engine::Ref<engine::Image> image, world::StateID state);

    // --- What the company has ---

    // Colours of states and pictures of cities, as the records say. What is new spreads before one's eyes.
    void UpdatePermitIcon();
    static bool IsStateOpen(world::StateID state); // by its permit, or as the company is at home there
    static OfficeStatus GetOfficeStatus(world::CityID city);

    // --- Which cities are named: all of them by how near they are, or only those of some states ---

    void ShowStates();
    void ShowState(world::StateID state) { ShowState(std::vector{state}); }
    void ShowState(const std::vector<world::StateID>& states);
    void ChangeSourceAndDestinationCards(world::TerrainID source, world::TerrainID destination);

    // --- Highlights ---

    void HighlightState(world::StateID state); // and glides there
    void StopHighlightState();
    void HighlightCity(world::CityID city);
    void StopHighlightCity();
    void HighlightRegion(world::RegionType region); // its states get their colours for a while, and show their cities
    void ResetRegionHighlight();

    // --- What others put over it, as the face of a driver over his bus ---

    // Follows the object with its lower middle; `above` in metres of the model's world. Give it a size of its own:
    // names keep clear of it. It goes with the map's cards, or when the object does.
    engine::SceneObject& AddMark(std::string name, engine::Ref<engine::SceneObject> followed, engine::Vector3 above);

    // --- Where it looks ---

    void FocusCompany(); // all that it can reach
    void FocusState(world::StateID state) { FocusState(std::vector{state}); }
    void FocusState(const std::vector<world::StateID>& states);
    void UnFocusState(world::StateID state); // from farther away
    void FocusCity(world::CityID city);
    void FocusWay(const Line& way);

    engine::Ref<engine::CanvasGroup> container;                        // all that lies over the model
    std::map<world::StateID, engine::Ref<MapStateCard>> mapStateCards; // made at run time

private:
    struct Mark {
        engine::Ref<engine::SceneObject> card;
        engine::Ref<engine::SceneObject> followed;
        engine::Vector3 above;
    };

    void EachFrame();
    void EachLateFrame();
    void WhenDestroyed();
    void WatchTaps();
    void TapLand(engine::Vector2 pixel);
    void Prepare();
    void CreateCards();
    MapCityCard& AddCityCard(const world::MapCity& city);
    std::vector<engine::Rect> GetCoveredPlaces() const; // in units of the canvas
    void PlaceMarks(const LandOnScreen& land, std::vector<engine::Rect>& taken);
    void PlaceCities(const LandOnScreen& land, std::vector<engine::Rect>& taken);
    void PlaceStates(const LandOnScreen& land, std::vector<engine::Rect>& taken);
    void Look(const std::vector<engine::Vector3>& places, float farther = 1.0f);
    std::vector<engine::Vector3> GetPlaces(const std::vector<world::StateID>& states) const;
    std::vector<engine::Vector3> GetSurroundings(const world::MapCity& city, float radius) const;
    engine::Ref<MapCityCard> FindCityCard(world::CityID city) const;
    std::vector<world::StateID> GetStatesOfRegion(world::RegionType region) const;

    engine::Ref<engine::SceneObject> _cards;
    engine::Ref<CountryMap> _country;
    engine::Ref<engine::Image> _cover;                // until all of it is to be seen
    std::vector<engine::Ref<MapCityCard>> _cityCards; // the most important first
    std::vector<Mark> _marks;
    std::vector<std::function<void()>> _waiting;
    engine::Ref<career::TopBarMenu> _topBar; // names keep clear of its balances
    std::vector<std::unique_ptr<engine::Sprite>> _regionPictures;
    std::map<world::StateID, std::unique_ptr<engine::Sprite>> _statePictures;
    engine::Ref<MapCityCard> selectedCard;
    engine::Rect _room{{0.07f, 0.06f}, {0.93f, 0.84f}};
    bool _isOpen = false;
    bool _isFirstLook = true;
    int _tapFinger = -1;
    engine::Vector2 _tapPlace; // pixels
};

} // namespace country
