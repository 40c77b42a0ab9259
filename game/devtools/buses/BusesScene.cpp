/*
 * Registers a scene that stands the catalogue's models on a paved plane before a fixed camera, and
 * two console commands. "bus.brand" repaints buses that are already built, wherever
 * Scenes::FindAll finds their builders. "bus.photographs" doesn't use those buses: it goes through
 * the catalogue and lets BusStudio take a picture from each design and livery.
 */
#include "game/devtools/buses/BusesScene.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/garage/VehicleBuilder.h"
#include "game/menus/garage/BusStudio.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/builders/Surfaces.h"

namespace devtools {

using namespace engine;
using garage::GarageInfo;
using garage::VehicleSO;

namespace {

constexpr const char* sceneName = "buses";

garage::VehicleBuilder& AddBuilder(Scene& scene, const VehicleSO& model) {
    garage::VehicleBuilderInput input =
        garage::TruckResourcePathManager::GenerateTruckBuilderInput(model.GenerateBaseTruck());
    // The buses just stand here, so they need no controller. This has to be set before Build gets
    // the input.
    input.shouldRemoveVehicleController = true;
    auto& builder = scene.AddObject("Place of " + model.vehicleName).AddComponent<garage::VehicleBuilder>();
    builder.Build(input);
    return builder;
}

// Two rows, the simpler models in front.
void AddAll(Scene& scene) {
    const Quaternion turn = Quaternion::Euler(0, 62, 0);
    const auto& models = GarageInfo::Get().truckInfo->vehicleSOs;
    // Rounded up, so that an odd model goes to the front row: 7 models give 4 and 3. With no
    // models this is 0, but then the loop with its division by rowLength doesn't run.
    const std::size_t rowLength = (models.size() + 1) / 2;
    for (std::size_t i = 0; i < models.size(); ++i) {
        // Whole-number division picks the row, the remainder the place in it. With rows of 4,
        // model 5 is in column 1 of row 1, at x 9.5 and z -15.
        const Vector3 front{9.5f * static_cast<float>(i % rowLength), 0, -15.0f * static_cast<float>(i / rowLength)};
        // The front end is what stands on the grid, and the middle lies half a length behind it
        // along the turned axis: 6 for a bus of length 12. So long and short buses line up at
        // their fronts.
        const Vector3 middle = front - turn * Vector3{0, 0, 0.5f * models[i]->design.length};
        AddBuilder(scene, *models[i]).GetObject().SetPose(middle, turn);
    }
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().fieldOfView = 27.0f;
    camera.SetPosition({13, 17, 56});
    camera.LookAt({13, 0, -13});
}

void Build(Scene& scene) {
    AddTestPlane(scene);
    AddAll(scene);
    sky::AddSky(scene.AddObject("Sky"), {.hour = 15.0f});
}

// Returns the usage as its answer when the words don't fit, and an empty text when the buses have
// been dressed.
std::string Brand(const std::vector<std::string>& arguments) {
    world::BusLivery livery;
    Color pattern;
    // The count is tested first, because the tests after it read words 0 to 2, and the pattern's
    // number is word 3.
    if (arguments.size() < 4 || !Color::TryParse(arguments[0], livery.body) ||
        !Color::TryParse(arguments[1], pattern) || !Color::TryParse(arguments[2], livery.text)) {
        return "three colours as #B3261E, and a pattern's number";
    }
    livery.SetPatternColor(pattern);
    livery.pattern = static_cast<world::BusPattern>(ReadNumber<int>(arguments, 3));
    // The words from the fifth on are the name, so it needs no quotes: "Marigold Travels" gets the
    // short name "Marigold". For a single word find returns npos, and substr takes the whole word.
    livery.name = Join({arguments.begin() + 4, arguments.end()}, " ");
    livery.shortName = livery.name.substr(0, livery.name.find(' '));
    livery.website = "www." + livery.shortName + ".com";
    for (const Ref<garage::VehicleBuilder>& builder : Scenes::FindAll<garage::VehicleBuilder>()) {
        const world::Bus& bus = builder->GetLoadedBus();
        // A builder may have no bus loaded yet; it is passed over.
        if (bus.root) {
            // Writes to the paint material that the bus already has, so no bus is built again.
            world::WearLivery(*bus.materials[static_cast<std::size_t>(world::BusSlot::Paint)], livery,
                              bus.model->measures);
        }
    }
    return "";
}

std::string Photograph(const std::vector<std::string>& arguments) {
    for (const Ref<garage::VehicleSO>& model : GarageInfo::Get().truckInfo->vehicleSOs) {
        // at() throws when no folder is given. The scale may be left out and is then 1.
        const std::filesystem::path file = std::filesystem::path(arguments.at(0)) / (model->vehicleName + ".png");
        const menus::BusPhoto photo{.design = model->design, .outfit = model->livery, .backdrop = Color::Clear()};
        menus::BusStudio::Get().Take(photo, ReadNumber<float>(arguments, 1, 1.0f))->Read().SavePng(file);
    }
    return "";
}

} // namespace

// Collider and mesh get the same box, so what is seen is also what carries. Its centre at -0.5 and
// its height of 1 put the top at 0.
void AddTestPlane(Scene& scene) {
    constexpr float width = 1000.0f; // metres
    constexpr float length = 2000.0f;
    SceneObject& ground = scene.AddObject("Ground");
    ground.SetLayer(static_cast<int>(foundation::Layer::Road));
    ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {width, 1, length});
    MeshData mesh;
    mesh.AddBox({0, -0.5f, 0}, {width, 1, length}, world::Coat(world::Surface::Paving, Color::FromHex(0xB9B4A8)));
    // Works on the mesh data, so it has to come before the data is moved into Mesh::Create.
    world::LaySurfaces(mesh);
    ground.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Test Plane"), world::GetTownMaterial());
}

void RegisterBusesScene() {
    Scenes::Register({.buildIndex = 100, .name = sceneName, .build = Build});
    Console::Add("bus.photographs", "FOLDER [SCALE]: a picture of each model, cut out, as large as for the catalogue",
                 Photograph);
    Console::Add("bus.brand",
                 "BODY PATTERN TEXT NUMBER [NAME]: dresses all buses that one sees, as \"bus.brand #F2EBDC #B3261E "
                 "#1F3A5F 2 Marigold Travels\"",
                 Brand);
}

} // namespace devtools
