/*
 * Runs the life of the map's model. Show starts a build: the plan is made on the spot, land,
 * pictures and meshes follow in the background, and Place turns the results into scene objects and
 * materials. While shown, the map takes camera and light over from the yard; Hide gives the
 * picture back, and a model hidden for longer than a minute is let go. _land doubles as the sign
 * of readiness, which GetPlace, GetScale and the Add methods rely on. What Paint was told outlives
 * the model, so a rebuilt one gets its colours back.
 */
#include "game/country/CountryMap.h"

#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"
#include "game/world/yard/GarageHall.h"

#include <algorithm>
#include <span>

using namespace engine;
using world::StateID;

namespace country {

COMPONENT_CODE(CountryMap)

namespace {

constexpr Vector3 farFromYard{20000.0f, 0, 0};
constexpr double keptFor = 60.0; // seconds after it was last seen
// The width of the permit picture: a texel for a state's number. With a number of 64 or more,
// shares.at in ShowPermits throws.
constexpr std::size_t stateCount = 64;

// From the left, and a little from the front: the walls that one sees are lit.
SceneLighting MakeLight() {
    SceneLighting light;
    light.sunDirection = light.sunPlace = Vector3{-0.72f, 0.56f, -0.22f}.Normalized();
    light.sunColor = Color::FromHex(0xFFE6C0);
    light.sunIntensity = 4.6f;
    light.ambientIntensity = 0.85f;
    light.skyHorizon = light.skySunward = Color::FromHex(0xF0E6D4);
    light.skyMiddle = light.skyZenith = Color::FromHex(0xC9DCE6);
    return light;
}

} // namespace

// Plain results of another thread.
struct CountryMap::Model {
    std::shared_ptr<CountryPlan> plan;
    std::shared_ptr<CountryLand> land;
    std::shared_ptr<Texture> ground;
    std::shared_ptr<Texture> ways;
    std::shared_ptr<Texture> states;
    std::shared_ptr<Mesh> relief;
    std::vector<std::shared_ptr<Mesh>> pieces;

    // Members are initialised in the order of their declaration, so plan must stay before land,
    // and land before the pictures and the relief made from it. itsPlan is empty after the first
    // step; read plan instead.
    explicit Model(std::shared_ptr<CountryPlan> itsPlan)
        : plan(std::move(itsPlan)), land(std::make_shared<CountryLand>(*plan)), ground(land->PaintLand()),
          ways(land->PaintWays()), states(land->PaintStates()), relief(Mesh::Create(land->MakeMesh(), "Land")) {
        for (MeshData& piece : CountryModels(*plan, *land).MakeTownsAndWoods()) {
            pieces.push_back(Mesh::Create(std::move(piece), "Towns and Woods"));
        }
    }
};

CountryMap& CountryMap::Add(SceneObject& parent) { return parent.AddChild("Country").AddComponent<CountryMap>(); }

// --- Coming and going ---

void CountryMap::Show() {
    if (std::exchange(_isShown, true)) {
        return;
    }
    // If a build is still under way, nothing more is to be done here: Build looks at _isShown when
    // it ends and takes the light itself.
    if (IsReady()) {
        TakeLight();
    } else if (!std::exchange(_isBuilding, true)) {
        StartRoutine(Build());
    }
}

void CountryMap::Hide() {
    if (std::exchange(_isShown, false)) {
        _hiddenAt = Time::GetUnscaledNow();
        GiveBackLight();
    }
}

void CountryMap::EachFrame() {
    if (!_isShown && IsReady() && Time::GetUnscaledNow() - _hiddenAt > keptFor) {
        LetGo();
    }
}

Routine CountryMap::Build() {
    // The map and the geography are read here, before the background work begins. The lambda holds
    // its own share of the plan, which keeps it alive on the other thread.
    const auto plan =
        std::make_shared<CountryPlan>(world::WorldMap::Get(), *Resources::Load<Geography>("World/Geography"));
    const std::shared_ptr<Model> model = co_await InBackground([plan] { return std::make_shared<Model>(plan); });
    _isBuilding = false;
    Place(*model);
    if (_isShown) {
        TakeLight();
    }
}

void CountryMap::Place(Model& model) {
    _plan = model.plan;
    _land = model.land;
    _root = &SceneObject::Create("Country Model");
    _root->SetPosition(farFromYard);
    _root->SetLocalScale(Vector3::One() * GetScale());
    // Nearest and without mips, so that the shares of two states with neighbouring numbers never
    // blend.
    _permits = Texture::Create(stateCount, 1,
                               {.format = TextureFormat::R8,
                                .isSrgb = false,
                                .hasMips = false,
                                .filter = TextureFilter::Nearest,
                                .wrap = TextureWrap::Clamp});
    _ground = Material::Create("country", "Country");
    _models = Material::Create("countrymodel", "Country Models");
    const Rect area = _land->GetArea();
    const Vector2 size = area.GetSize();
    _ground->values.SetTexture("_Land", model.ground);
    for (const auto& material : {_ground, _models}) {
        material->values.SetTexture("_Ways", model.ways);
        material->values.SetTexture("_States", model.states);
        material->values.SetTexture("_Permits", _permits);
        // Scale in xy and shift in zw: place * xy + zw runs from 0 to 1 over the area. With x from
        // -100 to 300 that is 1/400 and 0.25, so -100 gives 0 and 300 gives 1.
        material->values.SetVector("_Area",
                                   Vector4{1.0f / size.x, 1.0f / size.y, -area.min.x / size.x, -area.min.y / size.y});
        material->values.SetFloat("_Unit", _land->GetUnit());
    }
    MeshRenderer& relief = _root->AddChild("Land").AddComponent<MeshRenderer>();
    relief.SetMesh(model.relief, _ground);
    relief.shadowCasting = ShadowCasting::Off; // the hills' shadows are in their colours
    for (const std::shared_ptr<Mesh>& piece : model.pieces) {
        _root->AddChild("Towns and Woods").AddComponent<MeshRenderer>().SetMesh(piece, _models);
    }
    PlaceCamera();
}

void CountryMap::PlaceCamera() {
    constexpr float nearest = 7.0f; // metres above the model
    SceneObject& eye = _root->AddChild("Camera");
    // Stays off until TakeLight. GiveBackLight reads this state to tell whether the picture was
    // taken at all.
    eye.SetActive(false);
    // Undoes the scale of the root, so that the camera itself has a scale of one in the world.
    eye.SetLocalScale(Vector3::One() / GetScale());
    Camera& camera = eye.AddComponent<Camera>();
    camera.fieldOfView = 28.0f;
    camera.nearClip = 1.0f;
    camera.farClip = 1500.0f;
    _camera = &eye.AddComponent<cameras::CameraControl>();
    TouchCamera& touch = _camera->GetTouchCamera();
    const Vector3 low = GetPlace(_plan->area.min);
    const Vector3 high = GetPlace(_plan->area.max);
    touch.lowestPoint = FromAbove(low);
    touch.highestPoint = FromAbove(high);
    touch.zoomMin = nearest;
    // Grows with the longer side of the country: 400 by 300 metres in the world allow a zoom of
    // 760.
    touch.zoomMax = std::max(high.z - low.z, high.x - low.x) * 1.9f;
    touch.nearPitch = 37.0f;
    touch.farPitch = 46.0f;
    touch.focusSeconds = 0.9f;
}

// Called while hidden, when the yard has its picture back. Clearing _land makes IsReady false, so
// the next Show builds anew; clearing _shownPermits forces an upload into the new picture, even if
// no share has changed.
void CountryMap::LetGo() {
    _root->Destroy();
    _root = nullptr;
    _camera = nullptr;
    _plan = nullptr;
    _land = nullptr;
    _ground = _models = nullptr;
    _shownPermits.clear();
    _permits = nullptr;
}

// The root was created on its own and not as a child of this object, so it has to be destroyed
// here.
void CountryMap::WhenDestroyed() {
    if (_root) {
        _root->Destroy();
    }
}

// --- The picture is the map's ---

static void SetYardActive(bool isActive) {
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        for (const Ref<SceneObject>& object : hall->outside) {
            object->SetActive(isActive);
        }
    }
}

void CountryMap::TakeLight() {
    // Asked for before our own camera gets the tag and is switched on, so that it is the yard's
    // camera that is remembered.
    _formerCamera = Camera::GetMain();
    if (_formerCamera) {
        _formerCamera->SetEnabled(false);
    }
    SetYardActive(false); // with its sky, which would light the map
    SceneLighting::Get() = MakeLight();
    _camera->GetObject().SetTag("MainCamera");
    _camera->GetObject().SetActive(true);
}

void CountryMap::GiveBackLight() {
    // Hide may come before the build has ended. Then nothing was taken, and there is nothing to
    // give back.
    if (!_camera || !_camera->GetObject().IsActive()) {
        return;
    }
    _camera->GetObject().SetActive(false);
    SetYardActive(true);
    if (_formerCamera) {
        _formerCamera->SetEnabled(true);
    }
}

// The same haze from near and far, and colours that spread over a state.
void CountryMap::EachLateFrame() {
    if (!_isShown || !IsReady()) {
        return;
    }
    const TouchCamera& touch = _camera->GetTouchCamera();
    const float distance = touch.GetDistance(touch.GetZoom());
    SceneLighting& light = SceneLighting::Get();
    // Density times distance stays 0.13, hence the same haze at any zoom: 0.0013 at 100 metres,
    // 0.00065 at 200. Shadows reach 145 and 290 metres there.
    light.fogDensity = 0.13f / distance;
    light.shadowDistance = distance * 1.45f;

    ShowPermits();
}

void CountryMap::ShowPermits() {
    constexpr float seconds = 1.6f;
    std::vector<std::uint8_t> shares(stateCount);
    for (const auto& [state, wanted] : _wanted) {
        float& share = _painted[state];
        // A full change from 0 to 1 takes 1.6 seconds, in unscaled time, so the game's time scale
        // does not alter it.
        share = MoveTowards(share, wanted, Time::GetUnscaledDelta() / seconds);
        shares.at(static_cast<std::size_t>(state)) = static_cast<std::uint8_t>(share * 255.0f);
    }
    // Compared as bytes, so a finished or tiny change costs no upload.
    if (shares != _shownPermits) {
        _permits->UploadRaw(std::as_bytes(std::span(shares)));
        _shownPermits = std::move(shares);
    }
}

// Works before the model is ready, as it only notes the wish. A slow change leaves _painted where
// it is, at 0 for a state not seen before, and ShowPermits moves it, which happens only while the
// map is shown.
void CountryMap::Paint(StateID state, bool isPainted, bool isSlow) {
    _wanted[state] = isPainted ? 1.0f : 0.0f;
    if (!isSlow) {
        _painted[state] = _wanted[state];
    }
}

void CountryMap::Highlight(StateID state) {
    if (_ground) {
        _ground->values.SetFloat("_Chosen", static_cast<float>(state));
    }
}

// --- What stands on it ---

float CountryMap::GetScale() const { return 0.35f / _plan->detail; } // so shadows are as fine as on streets

Vector3 CountryMap::GetPlace(Vector2 place, float above) const {
    // Ground below 0 counts as 0, so things over the sea stand at its level and not on its floor.
    return farFromYard + Vector3{place.x, std::max(0.0f, _land->GetHeight(place)) + above, place.y} * GetScale();
}

Vector2 CountryMap::FindPlace(Vector3 place) const {
    const Vector3 at = (place - farFromYard) / GetScale();
    return FromAbove(at);
}

StateID CountryMap::GetState(Vector3 place) const {
    const Vector2 at = FindPlace(place);
    return _land->GetShore(at) > 0.0f ? _land->GetState(at) : StateID::Default;
}

SceneObject& CountryMap::AddModel(std::string name, MeshData mesh) {
    SceneObject& object = _root->AddChild(name);
    MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(Mesh::Create(std::move(mesh), std::move(name)), _models);
    renderer.tint = Color::White().WithAlpha(0.0f); // painted wherever it is
    return object;
}

SceneObject& CountryMap::AddToyBus(Color color) {
    SceneObject& bus = AddModel("Toy Bus", CountryModels::MakeToyBus(color));
    // The detail cancels out against GetScale: a bus 6 units long is 6 * 0.95 * 0.35, about 2
    // metres in the world, whatever the detail.
    bus.SetLocalScale(Vector3::One() * (0.95f * GetDetail()));
    return bus;
}

SceneObject& CountryMap::AddDisc(Vector2 place, Color color) {
    SceneObject& disc = AddModel("Disc", CountryModels::MakeDisc(color));
    disc.SetPosition(GetPlace(place, 0.25f * GetDetail()));
    disc.SetLocalScale(Vector3::One() * GetDetail());
    return disc;
}

SceneObject& CountryMap::AddRibbon() {
    SceneObject& ribbon = AddModel("Way", {});
    MeshRenderer& renderer = *ribbon.GetComponent<MeshRenderer>();
    renderer.shadowCasting = ShadowCasting::Off;
    renderer.receivesShadows = false;
    return ribbon;
}

// Replaces the whole mesh at each call. A way of fewer than two points, or an empty share, gives
// an empty mesh and so wipes the ribbon.
void CountryMap::DrawRibbon(SceneObject& ribbon, const Line& way, Color color, float from, float to) const {
    MeshData mesh =
        way.size() < 2 || from >= to ? MeshData() : CountryModels(*_plan, *_land).MakeRibbon(way, color, from, to);
    ribbon.GetComponent<MeshRenderer>()->SetMesh(Mesh::Create(std::move(mesh), "Way"), _models);
}

} // namespace country
