#pragma once
// GarageHall: where the company shows its buses: a stage on a polished floor, the company's paint on the tiles, its
// name in lights on the wall.
//
//   GarageHall& hall = GarageHall::Add(scene, place, {&yard}); // `place` is that of the bus; dark at first
//
//   hall.Open(); // instead of the yard
//
//   hall.SetCompany("Marigold Travels");

#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "game/world/yard/FloorMirror.h"

#include <string>
#include <vector>

namespace world {

class GarageHall : public engine::Component {
    COMPONENT(GarageHall, Component)

public:
    static GarageHall& Add(engine::Scene& scene, engine::SceneObject& busPlace,
                           std::vector<engine::Ref<engine::SceneObject>> outside);
    // None in scenes without one.
    static engine::Ref<GarageHall> Find();

    void Open(); // its lamps flicker on
    void Close();
    void SetCompany(const std::string& name);
    void ShowSign(bool isShown); // with that name; not where a screen has its buttons in front of it
    void SetPaint(engine::Color paint);
    // A light runs over the paint of the bus: it is new.
    void Gleam();

    engine::Ref<engine::SceneObject> busPlace;
    std::vector<engine::Ref<engine::SceneObject>> outside; // hidden while it is open
    FIELDS(busPlace, outside)

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();
    void Build();
    void SetPower(float power); // of the lamps, 0..1
    void LightBus(engine::SceneObject& bus, bool isOn);
    void ShowGleam(engine::SceneObject& bus);

    std::shared_ptr<engine::Material> _room;
    std::shared_ptr<engine::Material> _sign;
    std::shared_ptr<engine::Material> _floor;
    engine::Ref<engine::SceneObject> _signBoard;
    engine::Ref<FloorMirror> _mirror;
    engine::Ref<engine::SceneObject> _bus; // on the stage
    std::string _company;
    float _power = 0.0f;
    float _shadowDistance = 0.0f; // outside
    double _litAt = 0.0;
    double _closedAt = -10.0;
    double _gleamsFrom = -10.0;
};

} // namespace world
