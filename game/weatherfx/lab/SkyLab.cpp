/*
 * Sets up a street to try weather effects on: a bus drives it over and over, past a patch of fog
 * and three panes that get wet in different ways. Build lays out what has to exist beforehand and
 * hands bus, tile and camera to the SkyLab component. On its start that adds the effects one group
 * after another and, last, a window whose controls act on them. Each frame then moves the bus and
 * decides from its position whether the fog zone holds.
 */
#include "game/weatherfx/lab/SkyLab.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherZone.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/Rain.h"
#include "game/weather/WeatherGenerator.h"
#include "game/weatherfx/glass/WindshieldRainRig.h"
#include "game/weatherfx/lab/KestroLightManager.h"
#include "game/weatherfx/lab/NightDayCycle.h"
#include "game/weatherfx/lab/NightGlow.h"
#include "game/weatherfx/lab/PaneRain.h"
#include "game/weatherfx/lab/RainEffects.h"
#include "game/weatherfx/lab/WeatherTesters.h"
#include "game/weatherfx/lab/WindshieldGrabFeature.h"
#include "game/weatherfx/reflections/WetMirror.h"
#include "game/weatherfx/wet/WeatherFxIntegration.h"
#include "game/world/builders/BusAssembly.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/lamps/StreetLightManager.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(SkyLab)

namespace {

constexpr float lane = -7.25f;            // of the city's main street
constexpr float from = -190.0f, to = -60; // where the bus drives
// Two units short of the panes, which stand at from + 30.
constexpr Vector3 panesView{lane + 4.2f, 2.0f, from + 28.0f};
constexpr Vector3 fogPlace{lane, 0, -90};
// The bus keeps to the lane at height 0, so only its z counts: it is in fog between -115 and -65.
constexpr float fogReach = 25.0f;

void Build(Scene& scene) {
    SceneObject& street = scene.AddObject("Street");
    SceneObject& tile = Instantiate(world::TileTemplates::Prepare("city"), &street);
    SceneObject& sky = scene.AddObject("Sky");
    sky::AddSky(sky, {.hour = 17.0f});
    sky.AddComponent<weather::EnvironmentDirector>();
    scene.AddObject("Street Lights").AddComponent<world::StreetLightManager>();

    SceneObject& lab = scene.AddObject("Lab");
    SceneObject& view = scene.AddObject("Camera");
    view.SetTag("MainCamera");
    view.AddComponent<Camera>().farClip = 1500;
    view.SetPosition({lane + 6, 3, from + 12}); // beside the bus, ahead of it
    view.LookAt({lane, 1.5f, from});
    auto& camera = view.AddComponent<MobileFollowCamera>();
    auto& parts = lab.AddComponent<SkyLab>();
    // WhenStarted and what it calls use bus and tile without a check, so both are set while the
    // scene is being built.
    parts.bus = world::AddBus(lab, "Bus").root;
    parts.bus->SetPosition({lane, 0, from});
    parts.tile = &tile;
    parts.camera = &camera;
    camera.target = parts.bus;
}

void AddFrame(SceneObject& pane, Vector2 size) {
    constexpr float width = 0.05f;
    constexpr Color wood = Color::FromHex(0x4A3426);
    MeshData mesh;
    // Each pass adds an upright and a bar. Both are longer than the pane by one width, which fills
    // the corners: a pane of 1 by 0.8 gets uprights 0.85 high and bars 1.05 wide, with outer edges
    // that meet.
    for (const float side : {-0.5f, 0.5f}) {
        mesh.AddBox({side * size.x, 0, 0}, {width, size.y + width, width}, wood);
        mesh.AddBox({0, side * size.y, 0}, {size.x + width, width, width}, wood);
    }
    pane.AddChild("Frame").AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Frame"),
                                                                Material::Create("lit", "Frame"));
}

std::vector<Ref<SceneObject>> GetWheels(SceneObject& bus) {
    std::vector<Ref<SceneObject>> wheels;
    // These have to be the names that the bus gives its wheels.
    for (const char* name : {"Wheel Rear Left", "Wheel Rear Right"}) {
        wheels.push_back(bus.FindChild(name));
    }
    return wheels;
}

} // namespace

void SkyLab::RegisterScene() { Scenes::Register({.buildIndex = 84, .name = "skylab", .build = Build}); }

void SkyLab::WhenStarted() {
    AddWeather();
    AddPanes();
    AddLamps();
    AddGroundLevels();
    AddRoute();
    // Last, because its controls reach for what the steps before have made: _levels, _generator
    // and the "Grading" child.
    OpenWindow();
}

void SkyLab::AddWeather() {
    SceneObject& lab = GetObject();
    WeatherFxIntegration::EnsureInstalled();
    weather::Rain::Add(lab);
    lab.AddChild("Wet Mirror").AddComponent<WetMirror>();
    WindshieldRainRig::Install(*bus);
    auto& ripples = bus->AddComponent<CollisionRippleManager>();
    ripples.vehicle = bus;
    ripples.emitters = GetWheels(*bus);
    lab.AddComponent<WheelSplash>();
    // Comes before the RainController, which looks for the rings as it starts and draws their
    // controls in its own window.
    lab.AddComponent<MobileRippleControlGUI>().hosted = true;
    lab.AddComponent<RainController>();
    lab.AddComponent<NightDayCycle>();
    lab.AddComponent<TerrainWeatherSampleTester>();
    SceneObject& zone = lab.AddChild("Fog");
    zone.SetPosition(fogPlace);
    // Nothing here gives the zone a reach: EachFrame measures the distance and calls Enter and
    // Exit.
    _fogZone = &zone.AddComponent<sky::WeatherZone>();
    _fogZone->weather = Resources::Load<sky::WeatherType>("Sky/Weather/Foggy");
    _fogZone->transitionSeconds = 2.0f;
}

// Three panes on the footpath: one by its own slider, one by the scene's rain, one by the rain that shaders see.
void SkyLab::AddPanes() {
    constexpr Vector2 size{1.0f, 0.8f};
    std::vector<Ref<MobileWindshieldRain>> panes;
    for (int i = 0; i < 3; ++i) {
        SceneObject& stand = GetObject().AddChild("Pane");
        // The centres are 1.1 apart and the panes 1 wide. With frames that stick out 0.025 on
        // either side, a gap of 0.05 is left.
        stand.SetPose({lane + 3.9f + 1.1f * static_cast<float>(i), 1.8f, from + 30}, Quaternion::Euler(0, 180, 0));
        MeshData mesh;
        mesh.AddQuad({-0.5f * size.x, -0.5f * size.y, 0}, {0.5f * size.x, -0.5f * size.y, 0},
                     {0.5f * size.x, 0.5f * size.y, 0}, {-0.5f * size.x, 0.5f * size.y, 0}, Color::White(), 0);
        const auto glass = Material::Create("glass", "Pane");
        glass->renderQueue = RenderQueue::transparent;
        glass->isTwoSided = true;
        glass->castsShadow = false;
        glass->values.SetColor("_Color", {0.09f, 0.12f, 0.13f, 0.34f});
        // The lower left corner, then one over the size: subtracting the first and multiplying by
        // the second takes a point of the pane to 0..1. For x = 0.25 that is (0.25 + 0.5) * 1 =
        // 0.75, and for y = 0 it is (0 + 0.4) * 1.25 = 0.5. It has to agree with the corners of
        // the quad above.
        glass->values.SetVector("_RainPlane", Vector4{-0.5f * size.x, -0.5f * size.y, 1.0f / size.x, 1.0f / size.y});
        stand.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Pane"), glass);
        AddFrame(stand, size);
        auto& rain = stand.AddComponent<MobileWindshieldRain>();
        rain.settings.plane = size;
        // Cells come out nearly square on a pane of this shape: 1 / 36 is about 0.028 and 0.8 / 28
        // about 0.029.
        rain.settings.m_GridDimensions = {36, 28};
        rain.settings.m_MaxDropletsInCell = 8;
        rain.settings.m_SpawnAmount = 0.5f;
        rain.settings.m_SpawnRate = 1000;
        rain.settings.m_SizeRandomness = 0.55f;
        rain.settings.m_MaxDropletRadius = 0.5f;
        rain.settings.m_MinDropletRadius = 0.2f;
        // The very material that the renderer draws with. Each pane has one of its own, so that
        // the three can differ in how wet they look.
        rain.m_RainMaterial = glass;
        stand.AddComponent<MobileDropletsAcceleration>().m_GravityForce = {0, -4, 0};
        panes.emplace_back(&rain);
    }
    auto& controller = panes[0]->GetObject().AddComponent<MobileRainController>();
    controller.windshieldRains = {panes[0]};
    controller.m_CurrentRainAmount = 0.5f;
    controller.GetObject().AddComponent<MobileRainUI>().m_RainController = &controller;
    panes[1]->GetObject().AddComponent<MobileRainWeatherLink>().windshields = {panes[1]};
    // Gets no list of panes as the other two do: it needs the MobileWindshieldRain on its own
    // object.
    panes[2]->GetObject().AddComponent<WindshieldRainDriver>();
    GetObject().AddComponent<WindshieldGrabFeature>();
    // MobileRainGraphicsTier below is given no controller to follow. It finds this one in the
    // scene and so needs no window of its own.
    GetObject().AddComponent<GraphicsTierController>();
    GetObject().AddComponent<NightGraphicsTier>();
    GetObject().AddComponent<MobileRainGraphicsTier>().rainTargets = panes;
}

void SkyLab::AddLamps() {
    GetObject().AddComponent<NightGlowTuner>();
    auto& lamps = bus->AddComponent<KestroVehicleLights>();
    lamps.headlights = bus->GetComponentsInChildren<Light>(true);
    // Makes a pair of lamps, mirrored about the middle of the bus, as one mesh. Each pair has its
    // own material, so head and tail glow can change apart from each other. The front of the bus
    // is towards positive z.
    const auto addGlow = [this](const char* name, float z) {
        MeshData mesh;
        mesh.AddBox({-0.9f, 0.9f, z}, {0.25f, 0.12f, 0.1f}, Color::White(), 0);
        mesh.AddBox({0.9f, 0.9f, z}, {0.25f, 0.12f, 0.1f}, Color::White(), 0);
        const auto glass = Material::Create("lamp", name);
        glass->SetKeyword("_EMISSION", true);
        auto& renderer = bus->AddChild(name).AddComponent<MeshRenderer>();
        renderer.SetMesh(Mesh::Create(std::move(mesh), name), glass);
        return Ref(&renderer);
    };
    lamps.headlightGlowRenderers = {addGlow("Head Glow", 6.0f)};
    lamps.tailLightRenderers = {addGlow("Tail Glow", -6.0f)};

    SceneObject& grading = GetObject().AddChild("Grading");
    // Switched off before it gets its parts, so that they are completely set up by the time the
    // window's toggle first turns it on.
    grading.SetActive(false);
    auto& manager = grading.AddComponent<KestroLightManager>();
    manager.profile = &CreateAsset<KestroLightProfile>("Lab");
    manager.vehicleLights = {&lamps};
    auto& film = grading.AddComponent<foundation::PostFxVolume>();
    film.profile = std::make_shared<foundation::PostFxProfile>();
    film.profile->effects = {{foundation::PipelineFx::Bloom, {}}, {foundation::PipelineFx::Vignette, {}}};
    // The same profile that the volume has, handed over once its effects are listed.
    manager.SetProfile(film.profile);
}

void SkyLab::AddGroundLevels() {
    auto& manager = GetObject().AddComponent<RainEffectsManager>();
    auto& levels = GetObject().AddComponent<RainEffectsIntegration>();
    levels._rainEffectsManager = &manager;
    const auto load = [](const char* name) {
        return Resources::Load<sky::WeatherType>("Sky/Weather/" + std::string(name));
    };
    levels.rainEffectsIDAndEnvironmentWeatherPresets = {{RainEffectID::Light, load("Rain")},
                                                        {RainEffectID::Heavy, load("Heavy Rain")},
                                                        {RainEffectID::Heavy, load("Storm")}};
    auto& surfaces = tile->AddComponent<RainEffectsReference>();
    for (const Ref<MeshRenderer>& renderer : tile->GetComponentsInChildren<MeshRenderer>()) {
        // A renderer counts as ground if the road material is among its materials, even if it has
        // others besides.
        if (std::ranges::find(renderer->materials, world::GetRoadMaterial()) != renderer->materials.end()) {
            surfaces._meshRenderersParents.emplace_back(&renderer->GetObject());
        }
    }
    // Called by hand for the one tile of this scene. The manager and the list of parents have to
    // be complete by now, since the call reads both.
    levels.OnTerrainLoad(*tile);
    _levels = &levels;
}

void SkyLab::AddRoute() {
    SceneObject& object = GetObject().AddChild("Weather Generator");
    _generator = &object.AddComponent<weather::WeatherGenerator>();
    _generator->weatherSelector = &object.AddComponent<weather::WeatherSelector>();
}

// A town, a highway, a town ... as routes are.
void SkyLab::ShowWeatherOfTiles() {
    // Stands in if the areas can't be loaded, so that the generator still gets something to refer
    // to.
    static const weather::AreaWeatherData none;
    const auto areas = Resources::Load<weather::AreaWeatherData>("Sky/Areas");
    std::vector<world::TerrainGenData> route(8);
    for (std::size_t i = 0; i < route.size(); ++i) {
        route[i].generatedTerrainID = std::to_string(i);
        // Of the eight tiles 0, 3 and 6 are towns, and the other five are highways.
        route[i].terrainType = i % 3 == 0 ? world::TerrainType::CityLarge : world::TerrainType::Highway;
    }
    weather::RideEnvironmentPlan plan = weather::RideEnvironmentPlan::FromExplicit(9, 0, weather::WeatherType::Clear);
    // The plan goes in by address, and its timeline is read only after this call.
    _generator->Initialize(route, areas ? *areas : none, &plan, false);
    // Leaves before back(), which an empty list doesn't allow. Sky and ground stay as they were.
    if (_generator->weatherGeneratorDatas.empty()) {
        _tiles = "content/Sky/Areas names no weather";
        return;
    }
    _tiles.clear();
    for (const weather::WeatherType weather : plan.weatherTimeline) {
        _tiles += (_tiles.empty() ? "" : ", ") + std::string(ToText(weather));
    }
    const weather::WeatherGeneratorData& last = _generator->weatherGeneratorDatas.back();
    // The sky takes two seconds to change, the ground is told at once. The RainController hands
    // over its own weather only when one of its levels changes, so this one isn't replaced until
    // somebody moves a slider there.
    sky::SkyWeatherSystem::Active->weather.SetWeather(last.environmentWeatherPreset, 2.0f);
    _levels->CheckAndUpdateRainEffects(last.environmentWeatherPreset);
}

void SkyLab::OpenWindow() {
    _window = &NightUI::RunWindow("Sky Lab", {1560, 12}, 340);
    _window->Section("Bus");
    _window->Slider("Speed", _speed, 0, 20);
    _window->List(
        {"Next view", "Panes"}, [] { return -1; },
        [this](int choice) {
            // Off for the panes, so that following the bus doesn't carry the camera away from the
            // pose set next.
            camera->SetEnabled(choice == 0);
            camera->GetObject().SetPose(panesView, Quaternion::Identity());
            camera->NextView();
        },
        2);
    _window->Section("Street");
    _window->Toggle("Fog at the crossing", _hasFogZone);
    _window->Toggle("Graded picture", _isGraded, [this] { GetObject().FindChild("Grading")->SetActive(_isGraded); });
    _window->Toggle("Glass shows a grabbed picture", _grabs, [this] {
        // Two switches that belong together: the feature's own, and the keyword by which each
        // glass is told. The loop takes in all panes found in the scene, not just the three on the
        // footpath, and expects each to have its material.
        WindshieldGrabFeature::TierEnabled = _grabs;
        for (const Ref<MobileWindshieldRain>& pane : Scenes::FindAll<MobileWindshieldRain>()) {
            pane->m_RainMaterial->SetKeyword("_GRAB_GLASS", _grabs);
        }
    });
    _window->Section("Weather of a route");
    _window->List({"Another route"}, [] { return -1; }, [this](int) { ShowWeatherOfTiles(); });
    _window->Label([this] { return _tiles; });
    // Asks the manager afresh whenever the text is wanted, so level and count follow later
    // changes.
    _window->Label([this] {
        const RainEffectsManager& manager = *_levels->_rainEffectsManager;
        return "Ground: " + std::string(ToText(manager.GetLevel())) + ", " + std::to_string(manager.GetCount()) +
               " surfaces";
    });
}

void SkyLab::EachFrame() {
    // First, so that the fog is judged by where the bus is in this frame.
    DriveBus();
    const bool isInFog = _hasFogZone && Distance(bus->GetPosition(), fogPlace) < fogReach;
    // Enter and Exit are called only on a change, once each for a passage. Turning the fog off
    // while the bus is inside counts as leaving, so the zone doesn't stay entered.
    if (isInFog != _isFogged) {
        _isFogged = isInFog;
        isInFog ? _fogZone->Enter() : _fogZone->Exit();
    }
}

// Up the street, and again from its beginning.
void SkyLab::DriveBus() {
    // The stretch is 130 long. A step of 0.4 from 129.9 gives 130.3, which wraps to 0.3 and puts
    // the bus at z = -189.7. What goes beyond the end is kept, so the pace stays even.
    _way = Repeat(_way + _speed * Time::GetDelta(), to - from);
    bus->SetPosition({lane, 0, from + _way});
}

void SkyLab::WhenDisabled() {
    NightUI::Close(_window);
    // A static switch outlasts this scene, and the next one would otherwise start with it still
    // on.
    WindshieldGrabFeature::TierEnabled = false;
}

} // namespace weatherfx
