#pragma once
// MapStateCard, MapCityCard: names on the map: of a state over its land, of a city beside its town, with a picture of
// what the company has there. They lie on the map's canvas; MapMenu keeps them in their places.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/screens/CanvasElement.h"
#include "game/world/ids/WorldIds.h"

#include <functional>
#include <vector>

namespace country {

// What the company has in a city.
GAME_ENUM(OfficeStatus, int, Headquarters, Bought, CanBeBought, Locked)

class MapCityCard : public ui::CanvasElement {
    COMPONENT(MapCityCard, CanvasElement)

public:
    static MapCityCard& Add(engine::SceneObject& parent, world::CityID city);

    world::CityID cityId = world::CityID::Default;
    engine::Ref<engine::Image> cityStatus;
    engine::Ref<engine::Label> cityName;
    engine::Ref<engine::Button> btn;
    std::function<void(world::CityID)> onClick; // made at run time, as all of the card

    void UpdateCard(OfficeStatus status);
    OfficeStatus GetStatus() const { return _status; }
    bool IsOurs() const { return _status == OfficeStatus::Headquarters || _status == OfficeStatus::Bought; }

    // From afar only large cities are named, and those with an office; see MapStateCard::OnUpdate.
    bool IsShownAt(int zoomLevel) const;

    void Highlight(); // it beats
    void StopHighlight();
    bool IsChosen() const { return _isChosen; }

    // --- Its place, in units of the canvas ---

    engine::Vector3 place; // of the town, in the world
    float reach = 0.0f;    // of the town, metres
    int tier = 2;          // 1 is a large city, 3 a small town; made at run time
    // Its picture stands right beside `town`, and the name leads on from there to where it covers least of what is
    // taken and of other `towns`. Only the picture where there is little room, and nothing where even that would hide a
    // name. Takes its own place.
    void Stand(const engine::Rect& town, std::vector<engine::Rect>& taken, const std::vector<engine::Rect>& towns);

    FIELDS(cityId, cityStatus, cityName, btn, place, reach)

protected:
    void OnInit() override;

private:
    std::size_t FindSide(const engine::Rect& town, const std::vector<engine::Rect>& taken,
                         const std::vector<engine::Rect>& towns) const;
    engine::Vector2 GetOffset(std::size_t side, const engine::Rect& town) const; // of the picture, from the town
    engine::Rect GetPlate(std::size_t side, engine::Vector2 picture) const;      // all of it, the picture being there
    void PlaceParts();
    void Show(OfficeStatus status, bool isChosen);

    OfficeStatus _status = OfficeStatus::CanBeBought;
    engine::Vector2 _size; // with its name; the picture is as wide as it is high
    bool _isChosen = false;
    bool _isBare = false;
    bool _isHidden = false;
    bool _isPlaced = false;
    std::size_t _side = 0;
    engine::Vector2 _offset; // of its picture, from the town
};

class MapStateCard : public ui::CanvasElement {
    COMPONENT(MapStateCard, CanvasElement)

public:
    static MapStateCard& Add(engine::SceneObject& parent, world::StateID state);

    world::StateID stateID = world::StateID::Default;
    engine::Ref<engine::Label> stateName;
    engine::Ref<engine::Label> levelName; // from which it can be bought
    engine::Ref<engine::Button> btn;
    std::function<void(world::StateID)> onClick; // made at run time
    std::vector<engine::Ref<MapCityCard>> MapCityCards;
    bool CanUpdateZoomLevel = true; // made at run time

    void UpdateStatus(bool isUnlocked); // how it looks
    bool IsUnlocked() const { return _isUnlocked; }
    void ToggleCities(bool areOpen);

    // 0 is nearest, 100 farthest: from afar states are named, from nearby more and more of their cities.
    void OnUpdate(float zoomPercent);

    void HighLight();
    void StopHighlight();
    bool IsSelected() const { return _isSelected; }

    engine::Vector3 place; // of its name, in the world
    using IsOwnLand = std::function<bool(engine::Vector2 place)>;
    // Stays in sight as long as some of its land does.
    void Stand(engine::Vector2 at, engine::Vector2 screen, std::vector<engine::Rect>& taken,
               const IsOwnLand& isOwnLand);

    FIELDS(stateID, stateName, levelName, btn, MapCityCards, place)

protected:
    void OnInit() override;

private:
    void ShowLevel();

    bool _isUnlocked = false;
    bool _isSelected = false;
    float _currentZoomLevel = -1.0f; // percent
    int _zoomLevel = 0;              // 0 from afar to 3
};

} // namespace country
