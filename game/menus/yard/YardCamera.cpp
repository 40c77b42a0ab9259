#include "game/menus/yard/YardCamera.h"

#include "engine/animation/Tween.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/garage/BusOutfit.h"
#include "game/menus/YardBus.h"
#include "game/world/yard/GarageHall.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace menus {

COMPONENT_CODE(YardCamera)

namespace {

constexpr Vector3 busMiddle{0.5f, 1.6f, 2.0f};
constexpr float busWidth = 12.6f; // metres, as one of 12 m stands there
constexpr float eyeHeight = 2.1f;
constexpr float shortestDistance = 17.0f;

float ToDegrees(float radians) { return radians * 57.29578f; }

} // namespace

void YardCamera::WhenCreated() {
    _homePosition = GetObject().GetPosition();
    _homeRotation = GetObject().GetRotation();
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

static View FindView(const Camera& camera, Rect room) {
    const float halfHeight = std::tan(camera.fieldOfView / 2.0f / 57.29578f); // of the picture, a metre away
    const float halfWidth = halfHeight * camera.GetAspect();
    const float distance = std::max(shortestDistance, GetBusWidth() / (room.GetSize().x * 2.0f * halfWidth));
    const Vector2 middle = room.GetCenter() * 2.0f - Vector2{1, 1};
    const float yaw = -std::atan(middle.x * halfWidth);
    const float pitch = std::atan2(eyeHeight - busMiddle.y, distance) + std::atan(middle.y * halfHeight);
    return {{busMiddle.x, eyeHeight, busMiddle.z - distance}, Quaternion::Euler(ToDegrees(pitch), ToDegrees(yaw), 0)};
}

void YardCamera::OpenHall() {
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        const world::BusLivery company = garage::GetCompanyLivery();
        hall->Open();
        hall->SetCompany(company.name);
        hall->SetPaint(company.body);
    }
}

void YardCamera::ShowBusIn(Rect room) {
    OpenHall();
    ShowBusInYard(room);
}

void YardCamera::ShowBusInYard(Rect room) {
    if (const Ref<Camera> main = Camera::GetMain()) {
        const View view = FindView(*main, room);
        main->GetObject().GetOrAddComponent<YardCamera>().MoveTo(view.place, view.turn);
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
    if (const Ref<YardCamera> view = Scenes::FindFirst<YardCamera>()) {
        view->MoveTo(view->_homePosition, view->_homeRotation);
    }
}

void YardCamera::MoveTo(Vector3 position, Quaternion rotation) {
    constexpr float seconds = 0.6f;
    SceneObject& object = GetObject();
    Tweens::KillOf(object);
    engine::MoveTo(object, position, seconds).SetEase(Ease::InOutCubic).SetUnscaled();
    LocalRotateTo(object, rotation, seconds).SetEase(Ease::InOutCubic).SetUnscaled();
}

} // namespace menus
