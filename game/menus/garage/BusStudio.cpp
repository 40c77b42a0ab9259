#include "game/menus/garage/BusStudio.h"

#include "engine/core/FrameBudget.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ShaderRehearsal.h"
#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/garage/customization/TruckCustomizationsApplicator.h"
#include "game/world/builders/BusPreparation.h"
#include "game/world/yard/HallLight.h"

#include <algorithm>

using namespace engine;

namespace menus {

COMPONENT_CODE(BusStudio)

static constexpr int layer = static_cast<int>(foundation::Layer::Capture);

// A sheet that runs from the floor up the wall without an edge.
static MeshData BuildBackdrop() {
    constexpr int steps = 14;
    constexpr float radius = 9.0f;
    std::vector<Vector2> line{{-40, 0}};
    for (int i = 0; i <= steps; ++i) {
        const float angle = 0.5f * pi * static_cast<float>(i) / steps;
        line.push_back({10 + radius * std::sin(angle), radius * (1 - std::cos(angle))});
    }
    line.push_back({10 + radius, 40});
    MeshData sheet;
    for (const Vector2& point : line) {
        sheet.AddVertex({{-60, point.y, point.x}});
        sheet.AddVertex({{60, point.y, point.x}});
    }
    for (std::uint32_t i = 0; i + 2 < sheet.vertices.size(); i += 2) {
        sheet.AddTriangle(i, i + 2, i + 3);
        sheet.AddTriangle(i, i + 3, i + 1);
    }
    sheet.RecalculateNormals();
    return sheet;
}

BusStudio& BusStudio::Get() {
    const Ref<BusStudio> studio = Scenes::FindFirst<BusStudio>();
    return studio ? *studio : SceneObject::Create("Studio").AddComponent<BusStudio>();
}

void BusStudio::WhenCreated() {
    SceneObject& root = GetObject();
    root.SetPosition({900, 0, 0}); // where nobody looks
    _place = &root.AddChild("Place");
    _place->SetLocalEulerAngles({0, 130, 0});
    _paper = Material::Create("lit", "Backdrop");
    SceneObject& sheet = root.AddChild("Backdrop");
    auto& renderer = sheet.AddComponent<MeshRenderer>();
    renderer.SetMesh(Mesh::Create(BuildBackdrop(), "Backdrop"), _paper);
    renderer.shadowCasting = ShadowCasting::Off;
    sheet.SetLayer(layer);
    _backdrop = &sheet;
    _camera = &root.AddChild("Camera").AddComponent<Camera>();
    _camera->SetEnabled(false);
    _camera->cullingMask = foundation::MaskOf({foundation::Layer::Capture});
    _camera->clear = CameraClear::Color;
}

void BusStudio::Photograph(Image& image, BusPhoto photo) {
    DropRequest(image);
    std::string name = PhotoAlbum::GetName(photo);
    _requests.push_back({&image, std::move(photo), std::move(name)});
}

void BusStudio::DropRequest(const Image& image) {
    std::erase_if(_requests, [&image](const Request& request) { return !request.image || &*request.image == &image; });
}

void BusStudio::Forget(Image& image) {
    DropRequest(image);
    image.SetSprite(nullptr);
}

void BusStudio::EachFrame() {
    while (!_requests.empty()) {
        const Request next = _requests.front();
        if (!next.image || ShowKnown(next)) {
            _requests.erase(_requests.begin());
            continue;
        }
        if (!world::PrepareBus(next.photo.design)) {
            return;
        }
        const ShaderRehearsal::Patience patience(!FrameBudget::HasLimit()); // there is no player
        const std::shared_ptr<Texture> picture = Take(next.photo);
        if (patience.HasLeftOut()) {
            return; // it's taken again until all is on it
        }
        _requests.erase(_requests.begin());
        const auto photo = std::make_shared<Sprite>(next.name, picture);
        next.image->SetOwnSprite(photo);
        _album.Add(next.name, photo);
        if (next.photo.isKept) {
            PhotoAlbum::Keep(next.name, picture->Read());
        }
        return; // that was enough for a frame
    }
}

bool BusStudio::ShowKnown(const Request& request) {
    if (const std::shared_ptr<Sprite> photo = _album.Find(request.name)) {
        request.image->SetOwnSprite(photo);
        return true;
    }
    const bool isFiled = request.photo.isKept && !PhotoAlbum::FindFile(request.name).empty();
    if (isFiled) {
        StartRoutine(LoadFile(request));
    }
    return isFiled;
}

// Others may ask for the image meanwhile.
Routine BusStudio::LoadFile(Request request) {
    const Sprite* before = request.image->GetSprite().Get();
    const std::optional<Picture> picture =
        co_await InBackground([file = PhotoAlbum::FindFile(request.name)] { return PhotoAlbum::Read(file); });
    if (!request.image || request.image->GetSprite().Get() != before) {
        co_return;
    }
    if (!picture) {
        Photograph(*request.image, request.photo);
        co_return;
    }
    const auto photo =
        std::make_shared<Sprite>(request.name, Texture::FromPicture(*picture, {.wrap = TextureWrap::Clamp}));
    request.image->SetOwnSprite(photo);
    _album.Add(request.name, photo);
}

const world::Bus& BusStudio::ShowBus(const BusPhoto& photo) {
    for (const auto& [name, bus] : _buses) {
        bus.root->SetActive(name == photo.design.name);
    }
    world::Bus& bus = _buses[photo.design.name];
    if (!bus.root) {
        bus = world::AddBus(*_place, photo.design.name, photo.outfit.livery, photo.design);
        bus.root->SetLayerOfTree(layer);
    }
    garage::TruckCustomizationsApplicator::Of(bus).Apply(
        photo.outfit, photo.shot == BusShot::Side ? world::PatternDetail::Coarse : world::PatternDetail::Fine);
    return bus;
}

struct Framing {
    Vector3 eye;
    Vector3 aim;
    float fieldOfView;
};

// In the bus's own space.
static Framing GetFraming(const world::BusMeasures& bus, const BusPhoto& photo) {
    const float front = bus.front;
    switch (photo.shot) {
    case BusShot::Front:
        return {{4.6f, 1.7f, front + 6.2f}, {0.25f, 1.02f, front + 0.1f}, 21};
    case BusShot::Wheel:
        return {{5.0f, 0.85f, bus.frontAxle + 1.9f}, {1.2f, 0.56f, bus.frontAxle - 0.02f}, 21};
    case BusShot::Roof:
        return {{7.4f, 5.1f, front + 7.5f}, {0.1f, bus.height - 0.10f, front - 2.0f}, 17};
    case BusShot::Side:
        return {{26, 2.2f, 1.0f}, {1.2f, bus.height * 0.47f, -0.2f}, 17.4f};
    case BusShot::Inside:
        return {{0.02f, bus.floor + 1.56f, front - 3.1f}, {0, bus.floor + 0.80f, bus.back + 3}, 58};
    case BusShot::Cabin: {
        const auto mount = std::ranges::find(bus.mounts, photo.mount, &world::BusMount::name);
        const Vector3 place = mount != bus.mounts.end() ? mount->place : Vector3{0, bus.floor + 1.1f, front - 0.4f};
        const bool isHanging = place.y > bus.floor + 1.3f;
        return {place + Vector3{0.18f, 0.10f, -0.62f}, place + Vector3{0, isHanging ? -0.12f : 0.08f, 0}, 46};
    }
    case BusShot::Whole:
        break;
    }
    // From where all of it fills the picture.
    const Vector3 towards = Vector3{0.80f, 0.11f, 0.62f}.Normalized();
    const float far = 3.35f * bus.length + 5.0f;
    return {Vector3{0, 1.5f, 0} + towards * far, {0, bus.height * 0.46f, 0}, 10.0f};
}

std::shared_ptr<Texture> BusStudio::Take(const BusPhoto& photo, float scale) {
    const world::Bus& bus = ShowBus(photo);
    const Framing framing = GetFraming(bus.model->measures, photo);
    SceneObject& eye = _camera->GetObject();
    eye.SetPosition(bus.root->TransformPoint(framing.eye));
    eye.LookAt(bus.root->TransformPoint(framing.aim));
    _backdrop->SetLocalEulerAngles({0, eye.GetEulerAngles().y, 0});
    _backdrop->SetActive(photo.backdrop.a > 0);
    _paper->values.SetColor("_Color", photo.backdrop);
    _camera->background = photo.backdrop;
    _camera->fieldOfView = framing.fieldOfView;
    const Vector2 pixels = size * (photo.shot == BusShot::Side ? 0.5f * scale : scale);
    const auto picture = Texture::Create(static_cast<int>(pixels.x), static_cast<int>(pixels.y),
                                         {.isTarget = true, .wrap = TextureWrap::Clamp});
    const SceneLighting outside = std::exchange(SceneLighting::Get(), world::GetHallLight(1.0f));
    const LitRoom otherBus = std::exchange(LitRoom::Get(), world::GetCabinLight(*bus.root, 1.0f));
    _camera->target = picture;
    _camera->RenderNow();
    _camera->target = nullptr;
    SceneLighting::Get() = outside;
    LitRoom::Get() = otherBus;
    picture->GenerateMips();
    return picture;
}

} // namespace menus
