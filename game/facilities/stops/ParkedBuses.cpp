/*
 * Registers a scene template for each entry of a table of paths and liveries, and loads them by
 * the same paths. RegisterParkedBuses has to run first, as LoadParkedBuses asks for paths that it
 * registers.
 */
#include "game/facilities/stops/ParkedBuses.h"

#include "engine/assets/Resources.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/BusAssembly.h"

using namespace engine;

namespace facilities {

namespace {

struct ParkedBus {
    const char* path;
    world::BusLivery livery;
};

const ParkedBus buses[] = {
    {"Facilities/Parked Bus Red",
     {.body = Color::FromHex(0xC8342B),
      .wave = Color::FromHex(0x8E1F1B),
      .line = Color::FromHex(0xF0B23A),
      .skirt = Color::FromHex(0x7A1B18)}},
    {"Facilities/Parked Bus Blue",
     {.body = Color::FromHex(0xF3EFE4),
      .wave = Color::FromHex(0x1F6FA8),
      .line = Color::FromHex(0xE8A326),
      .skirt = Color::FromHex(0x174A70)}},
};

} // namespace

void RegisterParkedBuses() {
    for (const ParkedBus& bus : buses) {
        // The builder keeps a reference to its entry and may run long after this loop; that holds
        // because the table has static storage.
        Resources::RegisterTemplate(bus.path, [&bus](SceneObject& root) {
            world::AddBus(root, "Bus", bus.livery);
            root.SetLayerOfTree(static_cast<int>(foundation::Layer::AIVehicle));
        });
    }
}

std::vector<Ref<SceneObject>> LoadParkedBuses() {
    std::vector<Ref<SceneObject>> templates;
    for (const ParkedBus& bus : buses) {
        templates.push_back(Resources::LoadTemplate(bus.path));
    }
    return templates;
}

} // namespace facilities
