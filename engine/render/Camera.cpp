#include "engine/render/Camera.h"

#include "engine/device/Window.h"
#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(Camera)

namespace {

std::vector<Ref<Camera>>& GetCameras() {
    static auto* cameras = new std::vector<Ref<Camera>>; // cameras in static variables sign off while the program ends
    return *cameras;
}

Matrix4x4 MakePerspective(float fieldOfView, float aspect, float nearClip, float farClip) {
    const float scale = 1.0f / std::tan(fieldOfView * 0.5f * degreesToRadians);
    const float depth = nearClip - farClip;
    Matrix4x4 projection{{}};
    projection.At(0, 0) = scale / aspect;
    projection.At(1, 1) = scale;
    projection.At(2, 2) = (farClip + nearClip) / depth;
    projection.At(2, 3) = 2.0f * farClip * nearClip / depth;
    projection.At(3, 2) = -1.0f;
    return projection;
}

Matrix4x4 MakeOrthographic(float halfHeight, float aspect, float nearClip, float farClip) {
    Matrix4x4 projection;
    projection.At(0, 0) = 1.0f / (halfHeight * aspect);
    projection.At(1, 1) = 1.0f / halfHeight;
    projection.At(2, 2) = -2.0f / (farClip - nearClip);
    projection.At(2, 3) = -(farClip + nearClip) / (farClip - nearClip);
    return projection;
}

} // namespace

void Camera::WhenEnabled() { GetCameras().emplace_back(this); }

void Camera::WhenDisabled() { std::erase(GetCameras(), Ref<Camera>(this)); }

Ref<Camera> Camera::GetMain() {
    for (const Ref<Camera>& camera : GetCameras()) {
        if (camera && camera->GetObject().GetTag() == "MainCamera") {
            return camera;
        }
    }
    return {};
}

std::vector<Ref<Camera>> Camera::GetAll() {
    std::erase_if(GetCameras(), [](const Ref<Camera>& camera) { return !camera; });
    return GetCameras();
}

Vector2 Camera::GetPictureSize() const {
    return target ? Vector2{static_cast<float>(target->GetWidth()), static_cast<float>(target->GetHeight())}
                  : Window::GetSize();
}

float Camera::GetAspect() const {
    const Vector2 size = GetPictureSize();
    return _aspect.value_or(size.x / size.y);
}

void Camera::SetAspect(float aspect) { _aspect = aspect; }

Matrix4x4 Camera::GetWorldToView() const {
    const SceneObject& object = GetObject();
    const Quaternion back = object.GetRotation().Inverse(); // an object's scale doesn't stretch what its camera sees
    Matrix4x4 view = Matrix4x4::Trs(-(back * object.GetPosition()), back, Vector3::One());
    for (int column = 0; column < 4; ++column) {
        view.At(2, column) = -view.At(2, column);
    }
    return view;
}

Matrix4x4 Camera::GetProjection() const {
    if (_projection) {
        return *_projection;
    }
    return isOrthographic ? MakeOrthographic(orthographicSize, GetAspect(), nearClip, farClip)
                          : MakePerspective(fieldOfView, GetAspect(), nearClip, farClip);
}

void Camera::SetProjection(const Matrix4x4& projection) { _projection = projection; }
void Camera::ResetProjection() { _projection.reset(); }

std::array<Plane, 6> Camera::GetFrustum() const { return GetFrustumPlanes(GetWorldToClip()); }

Vector3 Camera::WorldToViewport(Vector3 world) const {
    const Vector3 view = GetWorldToView().TransformPoint(world);
    const Vector4 clip = GetProjection().Transform({view.x, view.y, view.z, 1.0f});
    const float w = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, -view.z};
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
    const Vector3 place = WorldToViewport(world);
    const Vector2 size = GetPictureSize();
    return {place.x * size.x, place.y * size.y, place.z};
}

Ray Camera::ViewportToRay(Vector2 place) const {
    // By way of the camera's own space: far from the world's middle nothing is lost to rounding.
    const Matrix4x4 clipToView = GetProjection().Inverse();
    const SceneObject& object = GetObject();
    const auto unproject = [&](float depth) {
        const Vector4 point = clipToView.Transform({place.x * 2.0f - 1.0f, place.y * 2.0f - 1.0f, depth, 1.0f});
        return Vector3{point.x, point.y, -point.z} / point.w;
    };
    const Vector3 start = unproject(-1.0f);
    const Vector3 way = unproject(0.5f) - start;
    return {object.GetPosition() + object.GetRotation() * start, object.GetRotation() * way.Normalized()};
}

Ray Camera::ScreenToRay(Vector2 pixel) const {
    const Vector2 size = GetPictureSize();
    return ViewportToRay({pixel.x / size.x, pixel.y / size.y});
}

void Camera::RenderNow() { Renderer::DrawNow(*this); }

} // namespace engine
