#include "game/facilities/care/BusPictureCapture.h"

#include "engine/core/Guarded.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneLighting.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

using namespace engine;

namespace facilities {

namespace {

constexpr int captureLayer = static_cast<int>(foundation::Layer::Capture);

// A clear morning on the side that is seen, whatever the hour: at night only its lamps would be.
class Daylight {
public:
    explicit Daylight(const SceneObject& bus) : _outside(std::exchange(SceneLighting::Get(), SceneLighting())) {
        SceneLighting& morning = SceneLighting::Get();
        morning.sunDirection = bus.TransformDirection(Vector3{0.45f, 0.6f, 0.65f}.Normalized());
        morning.sunShadows = SunShadows::None;
        morning.hasFog = false;
    }
    ~Daylight() { SceneLighting::Get() = _outside; }
    Daylight(const Daylight&) = delete;

private:
    SceneLighting _outside;
};

// Puts what is to be seen on a layer of its own, for as long as this lives.
class Shown {
public:
    explicit Shown(const std::vector<Ref<MeshRenderer>>& renderers) {
        for (const Ref<MeshRenderer>& renderer : renderers) {
            _objects.emplace_back(&renderer->GetObject(), renderer->GetObject().GetLayer());
            renderer->GetObject().SetLayer(captureLayer);
        }
    }
    ~Shown() {
        for (const auto& [object, layer] : _objects) {
            object->SetLayer(layer);
        }
    }
    Shown(const Shown&) = delete;

private:
    std::vector<std::pair<SceneObject*, int>> _objects;
};

std::vector<Ref<MeshRenderer>> FindRenderers(const SceneObject& bus, LayerMask ignored) {
    std::vector<Ref<MeshRenderer>> found = bus.GetComponentsInChildren<MeshRenderer>();
    std::erase_if(found, [ignored](const Ref<MeshRenderer>& one) {
        return !one->IsActiveAndEnabled() || one->isForcedOff || one->shadowCasting == ShadowCasting::ShadowsOnly ||
               (ignored >> one->GetObject().GetLayer() & 1u) != 0;
    });
    return found;
}

// A corner of a box from -1 to 1.
Vector3 Corner(int number) { return {number & 1 ? 1.0f : -1.0f, number & 2 ? 1.0f : -1.0f, number & 4 ? 1.0f : -1.0f}; }

Bounds Measure(const SceneObject& bus, const std::vector<Ref<MeshRenderer>>& renderers) {
    Vector3 least = Vector3::One() * infinity, most = Vector3::One() * -infinity;
    for (const Ref<MeshRenderer>& renderer : renderers) {
        const Bounds box = renderer->GetLocalBounds();
        for (int i = 0; i < 8; ++i) {
            const Vector3 corner = box.center + Corner(i) * box.extents;
            const Vector3 point = bus.InverseTransformPoint(renderer->GetObject().TransformPoint(corner));
            least = Min(least, point);
            most = Max(most, point);
        }
    }
    return {(least + most) * 0.5f, (most - least) * 0.5f};
}

// The corners of a box as a camera sees them from far away along one line.
struct SeenBox {
    std::array<float, 8> x, y, towards;
    float tanH, tanV;

    Rect GetSpan(float distance) const {
        Rect span{{infinity, infinity}, {-infinity, -infinity}};
        for (std::size_t i = 0; i < x.size(); ++i) {
            const float depth = distance - towards[i];
            const Vector2 point{x[i] / (depth * tanH), y[i] / (depth * tanV)};
            span.min = {std::min(span.min.x, point.x), std::min(span.min.y, point.y)};
            span.max = {std::max(span.max.x, point.x), std::max(span.max.y, point.y)};
        }
        return span;
    }
};

float GetHalf(const Rect& span) { return 0.5f * std::max(span.GetSize().x, span.GetSize().y); }

bool IsDrawn(const Picture& picture, std::size_t pixel) { return picture.rgba[pixel * 4 + 3] > 7; }

void Brighten(Picture& picture, const BusPictureSettings& settings) {
    double sum = 0.0;
    int count = 0;
    for (std::size_t i = 0; i * 4 < picture.rgba.size(); ++i) {
        if (IsDrawn(picture, i)) {
            const std::uint8_t* pixel = &picture.rgba[i * 4];
            sum += (0.2126 * pixel[0] + 0.7152 * pixel[1] + 0.0722 * pixel[2]) / 255.0;
            ++count;
        }
    }
    const float mean = count > 0 ? static_cast<float>(sum / count) : 1.0f;
    const float gain = std::clamp(settings.brightness / std::max(mean, 0.001f), 1.0f, settings.maxGain);
    for (std::size_t i = 0; gain > 1.01f && i < picture.rgba.size(); ++i) {
        if (i % 4 != 3) {
            picture.rgba[i] = static_cast<std::uint8_t>(std::min(255.0f, static_cast<float>(picture.rgba[i]) * gain));
        }
    }
}

} // namespace

BusPictureCapture::~BusPictureCapture() {
    if (_camera) {
        _camera->GetObject().Destroy();
    }
}

Camera& BusPictureCapture::GetCamera() {
    if (!_camera) {
        _camera = &SceneObject::Create("Bus Picture Camera").AddComponent<Camera>();
        _camera->SetEnabled(false);
        _camera->clear = CameraClear::Color;
        _camera->background = Color::Clear();
        _camera->cullingMask = foundation::MaskOf({foundation::Layer::Capture});
        _camera->hasPostEffects = false;
        _camera->hasShadows = false;
    }
    return *_camera;
}

void BusPictureCapture::Show(SceneObject& bus, const BusPictureSettings& settings) {
    const Renderers renderers = FindRenderers(bus, settings.ignoredLayers);
    if (!_image || renderers.empty()) {
        return;
    }
    Guarded("the picture of the bus", [&] {
        Picture picture = Capture(bus, renderers, settings);
        Brighten(picture, settings);
        auto texture = Texture::FromPicture(picture, {.wrap = TextureWrap::Clamp});
        _image->SetOwnSprite(std::make_shared<Sprite>("Bus", std::move(texture)));
    });
}

// Once to see how large it comes out, and once to fill the picture.
Picture BusPictureCapture::Capture(const SceneObject& bus, const Renderers& renderers,
                                   const BusPictureSettings& settings) {
    const Shown shown(renderers);
    const Daylight light(bus);
    Camera& camera = GetCamera();
    camera.target =
        Texture::Create(settings.width, settings.height, {.isSrgb = false, .hasMips = false, .isTarget = true});
    Frame(bus, Measure(bus, renderers), settings);
    camera.RenderNow();
    Picture picture = camera.target->Read();
    if (RefitToPixels(picture, settings)) {
        camera.RenderNow();
        picture = camera.target->Read();
    }
    camera.target = nullptr;
    return picture;
}

void BusPictureCapture::Frame(const SceneObject& bus, const Bounds& bounds, const BusPictureSettings& settings) {
    const float yaw = settings.yaw * degreesToRadians, pitch = settings.pitch * degreesToRadians;
    const Vector3 out{std::sin(yaw) * std::cos(pitch), std::sin(pitch), std::cos(yaw) * std::cos(pitch)};
    const Quaternion look = Quaternion::LookRotation(-out);
    SeenBox box{};
    box.tanV = std::tan(settings.fov * 0.5f * degreesToRadians);
    box.tanH = box.tanV * static_cast<float>(settings.width) / static_cast<float>(settings.height);
    for (int i = 0; i < 8; ++i) {
        const Vector3 corner = Corner(i) * bounds.extents;
        const auto place = static_cast<std::size_t>(i);
        box.x[place] = Dot(look * Vector3::Right(), corner);
        box.y[place] = Dot(look * Vector3::Up(), corner);
        box.towards[place] = Dot(out, corner);
    }
    const float nearest = std::ranges::max(box.towards), size = bounds.extents.Length();
    float least = nearest + 0.01f, distance = 100.0f * size + nearest;
    for (int i = 0; i < 32; ++i) {
        const float middle = (least + distance) * 0.5f;
        (GetHalf(box.GetSpan(middle)) > settings.fill ? least : distance) = middle;
    }
    Camera& camera = GetCamera();
    camera.GetObject().SetPose(bus.TransformPoint(bounds.center + out * distance), bus.GetRotation() * look);
    camera.nearClip = std::max((distance - nearest) * 0.5f, 0.05f);
    camera.farClip = size + distance - std::ranges::min(box.towards);
    camera.fieldOfView = settings.fov;
    camera.ResetProjection();
    Matrix4x4 projection = camera.GetProjection();
    const Vector2 middle = box.GetSpan(distance).GetCenter();
    projection.At(0, 2) = middle.x;
    projection.At(1, 2) = middle.y;
    camera.SetProjection(projection);
}

bool BusPictureCapture::RefitToPixels(const Picture& picture, const BusPictureSettings& settings) {
    int left = picture.width, right = -1, bottom = picture.height, top = -1;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (IsDrawn(picture, static_cast<std::size_t>(y * picture.width + x))) {
                left = std::min(left, x);
                right = std::max(right, x);
                bottom = std::min(bottom, y);
                top = std::max(top, y);
            }
        }
    }
    if (right < 0) {
        return false;
    }
    const auto toUnits = [](int pixel, int size) {
        return static_cast<float>(pixel) / static_cast<float>(size) * 2.0f - 1.0f;
    };
    const Rect span{{toUnits(left, picture.width), toUnits(bottom, picture.height)},
                    {toUnits(right + 1, picture.width), toUnits(top + 1, picture.height)}};
    const float scale = settings.fill / GetHalf(span);
    Matrix4x4 projection = GetCamera().GetProjection();
    projection.At(0, 0) *= scale;
    projection.At(1, 1) *= scale;
    projection.At(0, 2) = scale * (span.GetCenter().x + projection.At(0, 2)) - 2.0f * settings.offset.x;
    projection.At(1, 2) = scale * (span.GetCenter().y + projection.At(1, 2)) - 2.0f * settings.offset.y;
    GetCamera().SetProjection(projection);
    return true;
}

} // namespace facilities
