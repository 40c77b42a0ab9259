#pragma once
// What one sees and feels of a damaged part of a bus: dents, cracked panes, black smoke, a weak engine, slow gears,
// wheels without grip. Each shows one amount, 0 to 1, and nothing of it stays at 0.

#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "engine/vehicle/VehicleController.h"

#include <memory>
#include <vector>

namespace garage {

class IDamageVisualizer {
public:
    virtual ~IDamageVisualizer() = default;
    virtual void SetDamage(float damage) = 0;
};

// Loses power, and smokes.
class DV_TruckEngine : public IDamageVisualizer {
public:
    DV_TruckEngine(engine::Ref<engine::VehicleController> vehicle, engine::Ref<engine::Particles> smoke);
    ~DV_TruckEngine() override;
    void SetDamage(float damage) override { _damage = damage; }
    void Smoke(); // each frame, while it runs

private:
    engine::Ref<engine::VehicleController> _vehicleController;
    engine::Ref<engine::Particles> _smoke;
    engine::Token _powerModifier = 0;
    float _damage = 0.0f;
};

// Dents in the paint around some places. The shader bends what the metal mirrors, and scratches it.
class DV_TruckPartModifier : public IDamageVisualizer {
public:
    static constexpr std::size_t mostDents = 12; // of a bus, as in content/shaders/include/dents.glsl

    // `first` is the number of the first of its dents among those of the bus.
    DV_TruckPartModifier(std::shared_ptr<engine::Material> paint, std::size_t first,
                         std::vector<engine::Vector3> places)
        : _paint(std::move(paint)), _first(first), _places(std::move(places)) {}
    void SetDamage(float damage) override;

private:
    std::shared_ptr<engine::Material> _paint;
    std::size_t _first;
    std::vector<engine::Vector3> _places; // in the bus's own space
};

// Takes longer for each gear.
class DV_TruckGearbox : public IDamageVisualizer {
public:
    explicit DV_TruckGearbox(engine::Ref<engine::VehicleController> vehicle) : _vehicleController(vehicle) {}
    void SetDamage(float damage) override;

private:
    engine::Ref<engine::VehicleController> _vehicleController;
};

class DV_TruckWheel : public IDamageVisualizer {
public:
    explicit DV_TruckWheel(engine::Ref<engine::VehicleWheel> wheel) : _wheelComponent(wheel) {}
    void SetDamage(float damage) override;

private:
    engine::Ref<engine::VehicleWheel> _wheelComponent;
};

// Cracks once there is more damage than it can bear.
class DV_TruckWindow : public IDamageVisualizer {
public:
    DV_TruckWindow(engine::Ref<engine::MeshRenderer> pane, float threshold)
        : _meshRenderer(pane), _damageThreshold(threshold) {}
    void SetDamage(float damage) override;

private:
    engine::Ref<engine::MeshRenderer> _meshRenderer;
    float _damageThreshold;
};

} // namespace garage
