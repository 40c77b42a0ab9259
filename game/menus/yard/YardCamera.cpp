#include "game/menus/yard/YardCamera.h"

#include "engine/device/Window.h"
#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/garage/BusOutfit.h"
#include "game/menus/YardBus.h"
#include "game/world/yard/GarageHall.h"
#include "game/world/yard/HeadOffice.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace menus {

COMPONENT_CODE(YardCamera)

namespace {

constexpr Vector3 busMiddle{0.5f, 1.6f, 2.0f};
constexpr float busWidth = 13.2f; // metres: one of 12 m fits in from all sides
constexpr float eyeHeight = 2.1f;
constexpr float shortestDistance = 17.0f;

} // namespace

void YardCamera::WhenCreated() {
    _homePosition = GetObject().GetPosition();
    _homeRotation = GetObject().GetRotation();
    cameras::OrbitCamera& orbit = *GetComponent<cameras::OrbitCamera>();
    orbit.followTargetPitchAndYaw = false;
    orbit.allowPanning = false;
    orbit.rotationSmoothing = 0.08f;
    orbit.verticalMinAngle = -4.0f; // nobody looks up from the ground
    orbit.verticalMaxAngle = 28.0f;
}

// Longer buses from farther away.
static float GetBusWidth() {
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    const world::BusModel* bus = yard ? yard->GetComponent<garage::VehicleBuilder>()->GetLoadedBus().model : nullptr;
    return busWidth * std::max(bus ? bus->measures.length / 12.0f : 1.0f, 0.92f);
}

struct View {
    Vector3 place;
    Quaternion turn;
};

// Beside the middle of the picture things look wider: so room is measured in angles.
static View FindView(const Camera& camera, Rect room) {
    const float halfHeight = std::tan(camera.fieldOfView / 2.0f * degreesToRadians); // of the picture, a metre away
    const float halfWidth = halfHeight * camera.GetAspect();
    const float left = std::atan((room.min.x * 2.0f - 1.0f) * halfWidth);
    const float right = std::atan((room.max.x * 2.0f - 1.0f) * halfWidth);
    const float distance = std::max(shortestDistance, GetBusWidth() / 2.0f / std::tan((right - left) / 2.0f));
    const float yaw = -(left + right) / 2.0f;
    const float pitch =
        std::atan2(eyeHeight - busMiddle.y, distance) + std::atan((room.GetCenter().y * 2.0f - 1.0f) * halfHeight);
    return {{busMiddle.x, eyeHeight, busMiddle.z - distance},
            Quaternion::Euler(pitch * radiansToDegrees, yaw * radiansToDegrees, 0)};
}

// The nearest one that has both in the room, from the foot of the bus to the roof of the house. From the left they
// stand side by side.
static View FindOfficeView(const Camera& camera, Rect room, float roof) {
    constexpr float eyeLeft = -8.0f, eyeAbove = 3.4f; // metres
    constexpr float nearest = 20.0f, farthest = 70.0f;
    constexpr Vector3 ends[] = {{-14.5f, 0, 15.5f}, {-2.5f, 0, 15.5f}, {-4.5f, 0, 6.0f}, {6.0f, 0, -2.5f}};
    const float halfHeight = std::tan(camera.fieldOfView / 2.0f * degreesToRadians);
    const float halfWidth = halfHeight * camera.GetAspect();
    const auto getAngle = [](float share, float half) { return std::atan((share * 2.0f - 1.0f) * half); };
    const Rect wanted{{getAngle(room.min.x, halfWidth), getAngle(room.min.y, halfHeight)},
                      {getAngle(room.max.x, halfWidth), getAngle(room.max.y, halfHeight)}};
    for (float distance = nearest;; distance += 1.0f) {
        const Vector3 eye{eyeLeft, eyeAbove, -distance};
        Rect seen{{infinity, infinity}, {-infinity, -infinity}};
        for (const Vector3& end : ends) {
            const float away = end.z - eye.z;
            const float side = std::atan((end.x - eye.x) / away);
            seen.min = {std::min(seen.min.x, side), std::min(seen.min.y, std::atan(-eye.y / away))};
            seen.max = {std::max(seen.max.x, side), std::max(seen.max.y, std::atan((roof - eye.y) / away))};
        }
        const Vector2 spare = wanted.GetSize() - seen.GetSize();
        if ((spare.x >= 0.0f && spare.y >= 0.0f) || distance >= farthest) {
            const Vector2 aside = (seen.GetCenter() - wanted.GetCenter()) * radiansToDegrees;
            return {eye, Quaternion::Euler(-aside.y, aside.x, 0)};
        }
    }
}

// The hall's light takes shaders of its own: they are rehearsed behind the loading screen. The player's camera rests
// meanwhile.
Routine YardCamera::WhenStarted() {
    const Ref<gameflow::BundleSceneLoader> loader = gameflow::BundleSceneLoader::GetInstance();
    if (!loader || !loader->IsLoadingScreenOpen() || !world::GarageHall::Find()) {
        BeginInYard();
        co_return;
    }
    const Ref<SceneObject> eye = &GetObject().AddChild("Rehearsal");
    eye->AddComponent<Camera>().target = Texture::Create(160, 90, {.isTarget = true});
    OpenHall();
    const int opening = _hallOpenings;
    co_await Seconds(0.5f); // until its lamps are on
    eye->Destroy();
    if (opening == _hallOpenings) { // else a screen is there already
        world::GarageHall::Find()->Close();
    }
    BeginInYard();
}

// The player can turn the bus at once, unless a screen is there already.
void YardCamera::BeginInYard() {
    if (!GetComponent<cameras::GarageCamera>()->orbitCamera->target) {
        ShowYard();
    }
}

void YardCamera::OpenHall() {
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        const world::BusLivery company = garage::GetCompanyLivery();
        ++_hallOpenings;
        hall->Open();
        hall->SetCompany(company.name);
        hall->SetPaint(company.body);
    }
}

void YardCamera::ShowBusIn(Rect room) {
    OpenHall();
    ShowBusInYard(room);
}

static constexpr float hallYaw = 105.0f; // the wall is near behind the bus
static constexpr float yardYaw = 32.0f;  // the street ends

static Ref<YardCamera> FindYardCamera() {
    const Ref<Camera> main = Camera::GetMain();
    return main ? &main->GetObject().GetOrAddComponent<YardCamera>() : nullptr;
}

void YardCamera::ShowBusInYard(Rect room) {
    if (const Ref<YardCamera> camera = FindYardCamera()) {
        const View view = FindView(*Camera::GetMain(), room);
        const Ref<world::GarageHall> hall = world::GarageHall::Find();
        const bool isInHall = hall && hall->GetObject().IsActive();
        camera->MoveTo(view.place, view.turn, {.yaw = isInHall ? hallYaw : yardYaw, .nearest = isInHall ? 0.5f : 1.0f});
    }
}

void YardCamera::ShowOfficeIn(Rect room) {
    constexpr float yaw = 12.0f; // the house stays in sight
    const Ref<world::HeadOffice> office = world::HeadOffice::Find();
    const Ref<YardCamera> camera = FindYardCamera();
    if (office && camera) {
        office->Refresh();
        const View view = FindOfficeView(*Camera::GetMain(), room, office->GetHeight());
        camera->MoveTo(view.place, view.turn, {.yaw = yaw});
    }
}

std::shared_ptr<Texture> YardCamera::Photograph(Rect room, int width, int height) {
    SceneObject& eye = SceneObject::Create("Photographer");
    auto& camera = eye.AddComponent<Camera>();
    camera.SetEnabled(false);
    camera.fieldOfView = 34.0f;
    camera.target = Texture::Create(width, height, {.isTarget = true, .wrap = TextureWrap::Clamp});
    const View view = FindView(camera, room);
    eye.SetPose(view.place, view.turn);
    camera.RenderNow();
    const std::shared_ptr<Texture> picture = std::exchange(camera.target, nullptr);
    picture->GenerateMips();
    eye.Destroy();
    return picture;
}

void YardCamera::ShowYard() {
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        hall->Close();
    }
    if (const Ref<world::HeadOffice> office = world::HeadOffice::Find()) {
        office->Refresh(); // the company may have painted all that it has
    }
    if (const Ref<YardCamera> view = Scenes::FindFirst<YardCamera>()) {
        view->MoveTo(view->_homePosition, view->_homeRotation, {.yaw = yardYaw});
    }
}

void YardCamera::ShowYardWithOwnBus() {
    ShowYard();
    if (const Ref<YardBus> bus = Scenes::FindFirst<YardBus>()) {
        bus->Show();
    }
}

// --- Round the bus ---

// The camera stands as asked, and from there on circles the bus, which keeps its place in the picture.
void YardCamera::MoveTo(Vector3 position, Quaternion rotation, Freedom freedom) {
    constexpr float seconds = 0.6f;
    constexpr float degreesForScreen = 200.0f; // when a finger crosses all of it
    const Ref<YardBus> bus = Scenes::FindFirst<YardBus>();
    if (!bus) {
        return GetObject().SetPose(position, rotation);
    }
    const Vector3 way = busMiddle - position;
    const Vector3 ahead = way.Normalized();
    const float yaw = std::atan2(ahead.x, ahead.z) * radiansToDegrees;
    const cameras::OrbitPlace place{.rot = {std::asin(-ahead.y) * radiansToDegrees, yaw},
                                    .distance = way.Length(),
                                    .aside = Quaternion::LookRotation(ahead).Inverse() * rotation};
    const Ref<cameras::GarageCamera> garage = GetComponent<cameras::GarageCamera>();
    cameras::OrbitCamera& orbit = *garage->orbitCamera;
    const bool isFirst = !orbit.target;
    const Vector2 before = orbit.GetRot();
    orbit.initXRotation = place.rot.x;
    orbit.initYRotation = yaw;
    garage->SetCameraTarget(&bus->GetObject());
    orbit.SetRot({before.x, yaw + DeltaAngle(yaw, before.y)}); // the short way round
    orbit.targetPositionOffset = bus->GetObject().InverseTransformPoint(busMiddle);
    orbit.horizontalMinAngle = yaw - freedom.yaw;
    orbit.horizontalMaxAngle = yaw + freedom.yaw;
    orbit.minDistance = place.distance * freedom.nearest;
    constexpr float roomBehind = 1.3f; // to see all of a long bus from the side
    orbit.maxDistance = place.distance * (freedom.nearest < 1.0f ? roomBehind : 1.0f);
    orbit.zoomSensitivity = freedom.nearest < 1.0f ? 0.02f : 0.0f;
    const float degrees = degreesForScreen / std::max(Window::GetSize().x, 1.0f);
    orbit.rotationSensitivity = {degrees, degrees * 0.5f};
    orbit._autoRotate = true;
    orbit._autoRotatePitch = place.rot.x;
    orbit.MoveTo(place, isFirst ? 0.0f : seconds);
}

// --- Near it ---

void YardCamera::ShowCabin() {
    const Ref<YardBus> bus = Scenes::FindFirst<YardBus>();
    const Ref<YardCamera> camera = FindYardCamera();
    Ref<SceneObject> cabin;
    if (bus && camera && bus->GetCameraAngles().TryGetCameraTarget(vehicle::CameraAngleEnum::GarageCabin, cabin)) {
        constexpr float nearClip = 0.05f; // the dashboard is near
        const Ref<cameras::GarageCamera> garage = camera->GetComponent<cameras::GarageCamera>();
        garage->SetOrbitTarget(cabin);
        garage->garageInteriorCamera->Iniialize(&bus->GetCameraAngles().GetObject());
        garage->garageCamera->nearClip = nearClip;
    }
}

void YardCamera::ShowPart(const garage::GarageCustomizationsParameter& part) {
    const Ref<YardCamera> camera = FindYardCamera();
    if (!camera) {
        return;
    }
    const Ref<cameras::GarageCamera> garage = camera->GetComponent<cameras::GarageCamera>();
    if (!garage->garageInteriorCamera->IsEnabled()) {
        SceneObject& eye = camera->GetObject();
        const Vector3 place = eye.GetPosition();
        const Quaternion rotation = eye.GetRotation();
        ShowCabin();
        eye.SetPose(place, rotation); // it glides from where the player looks from
    }
    garage->SwitchCamera(part);
}

} // namespace menus
