#pragma once
// CountryMap: the model of the country that the menu's map shows: land, towns and trees, and whatever drives there. It
// is made in the background, and let go some time after it was last seen.
//
//   CountryMap& country = CountryMap::Add(menu);
//   country.Show();
//   co_await Until([&] { return country.IsReady(); });
//   country.AddToyBus(colors::berry).SetPosition(country.GetPlace(city.place));

#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/Routine.h"
#include "game/cameras/menu/CameraControl.h"
#include "game/country/CountryModels.h"

#include <map>
#include <memory>
#include <vector>

namespace country {

class CountryMap : public engine::Component {
    COMPONENT(CountryMap, Component)

public:
    static CountryMap& Add(engine::SceneObject& parent);

    void Show(); // begins to make it, if need be
    void Hide();
    bool IsShown() const { return _isShown; }
    bool IsReady() const { return !!_land; }

    // --- Once it is ready ---

    const CountryPlan& GetPlan() const { return *_plan; }
    std::shared_ptr<const CountryLand> GetLand() const { return _land; }
    engine::Vector3 GetPlace(engine::Vector2 place, float above = 0.0f) const; // in the world
    world::StateID GetState(engine::Vector3 place) const;                      // Default for foreign land and the sea
    cameras::CameraControl& GetCamera() const { return *_camera; }
    // Metres of the world for a unit of the map, and how much larger than usual things are drawn.
    float GetScale() const;
    float GetDetail() const { return _plan->detail; }

    // The company may work there: its land gets its colours, slowly or at once.
    void Paint(world::StateID state, bool isPainted, bool isSlow = false);
    void Highlight(world::StateID state); // Default for none

    // Things on it. They go with their objects, or with the map.
    engine::SceneObject& AddToyBus(engine::Color color);
    engine::SceneObject& AddDisc(engine::Vector2 place, engine::Color color); // where a way ends
    engine::SceneObject& AddRibbon();
    // Lays it over a part of a way, from one share of it to another.
    void DrawRibbon(engine::SceneObject& ribbon, const Line& way, engine::Color color, float from, float to) const;

private:
    struct Model;

    engine::Vector2 FindPlace(engine::Vector3 place) const; // the way back from GetPlace
    engine::Routine Build();
    void Place(Model& model);
    void PlaceCamera();
    void LetGo();
    void ShowPermits();
    void TakeLight();
    void GiveBackLight();
    void EachFrame();
    void EachLateFrame();
    void WhenDestroyed();
    engine::SceneObject& AddModel(std::string name, engine::MeshData mesh);

    std::shared_ptr<CountryPlan> _plan;
    std::shared_ptr<CountryLand> _land;
    engine::Ref<engine::SceneObject> _root; // of all that is drawn, far away from the yard
    engine::Ref<cameras::CameraControl> _camera;
    engine::Ref<engine::Camera> _formerCamera;
    std::shared_ptr<engine::Material> _ground;
    std::shared_ptr<engine::Material> _models;
    std::shared_ptr<engine::Texture> _permits;
    std::map<world::StateID, float> _painted; // 0..1
    std::map<world::StateID, float> _wanted;
    std::vector<std::uint8_t> _shownPermits; // as the picture has them
    bool _isShown = false;
    bool _isBuilding = false;
    double _hiddenAt = 0.0;
};

} // namespace country
