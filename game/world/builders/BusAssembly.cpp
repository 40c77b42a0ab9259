#include "game/world/builders/BusAssembly.h"

#include "engine/core/FrameBudget.h"
#include "engine/core/Workers.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/BusParts.h"
#include "game/world/builders/BusPreparation.h"
#include "game/world/builders/ContactShade.h"
#include "game/world/builders/Surfaces.h"

#include <chrono>
#include <cstring>
#include <future>
#include <map>

namespace world {

using engine::Color;
using engine::Material;

namespace {

struct LampLook {
    BusSlot slot;
    const char* name;
    std::uint32_t glass;
    std::uint32_t light;
    float strength;
};

constexpr LampLook lampLooks[] = {
    {BusSlot::HeadLamp, "Head Lamp", 0xA8ACAE, 0xFFF2D8, 9.0f},
    {BusSlot::TailLamp, "Tail Lamp", 0x8E1410, 0xFF1008, 3.5f},
    {BusSlot::ReverseLamp, "Reverse Lamp", 0xD8DAD8, 0xFFF6E8, 4.0f},
    {BusSlot::LeftIndicator, "Left Indicator", 0xC8741A, 0xFF9A20, 5.0f},
    {BusSlot::RightIndicator, "Right Indicator", 0xC8741A, 0xFF9A20, 5.0f},
    {BusSlot::CabinLamp, "Cabin Lamp", 0xE8E8E2, 0xFFF4DC, 2.5f},
};

std::shared_ptr<Material> MakeGlass(const char* name) {
    auto glass = Material::Create("glass", name);
    glass->renderQueue = engine::RenderQueue::transparent;
    glass->isTwoSided = true;
    glass->castsShadow = false;
    glass->values.SetColor("_Color", {0.09f, 0.12f, 0.13f, 0.34f});
    return glass;
}

// The same for all buses of a design, which so keep being drawn together.
std::shared_ptr<Material> GetCabinMaterial(const BusDesign& design) {
    static std::map<std::string, std::shared_ptr<Material>> materials;
    std::shared_ptr<Material>& material = materials[design.name];
    if (!material) {
        const BusMeasures bus(design);
        material = MakeCabinMaterial();
        material->castsShadow = false;
        material->values.SetVector("_Cabin", engine::Vector4{bus.floor, bus.sill, bus.lintel, bus.height - 0.11f});
        material->values.SetVector("_CabinEnds", engine::Vector4{bus.back, bus.front, 1.21f, 0});
    }
    return material;
}

std::shared_ptr<Material> MakeInstruments() {
    auto instruments = Material::Create("instruments", "Instruments");
    instruments->values.SetTexture("_MainTex", GetInstrumentTexture());
    instruments->castsShadow = false;
    return instruments;
}

BusMaterials MakeMaterials(const BusLivery& livery, const BusDesign& design) {
    BusMaterials materials;
    materials[static_cast<std::size_t>(BusSlot::Trim)] = GetTownMaterial();
    materials[static_cast<std::size_t>(BusSlot::Paint)] = MakeBusPaint(livery, BusMeasures(design));
    materials[static_cast<std::size_t>(BusSlot::Glass)] = MakeGlass("Glass");
    materials[static_cast<std::size_t>(BusSlot::Windscreen)] = MakeGlass("Windscreen");
    materials[static_cast<std::size_t>(BusSlot::Mirror)] = Material::Create("mirrorpane", "Mirror");
    materials[static_cast<std::size_t>(BusSlot::Lining)] = GetCabinMaterial(design);
    materials[static_cast<std::size_t>(BusSlot::Instruments)] = MakeInstruments();
    for (const LampLook& look : lampLooks) {
        auto lamp = Material::Create("lamp", look.name);
        lamp->values.SetColor("_Color", Color::FromHex(look.glass));
        lamp->values.SetColor("_EmissionColor", Color::FromHex(look.light));
        lamp->values.SetFloat("_EmissionStrength", look.strength);
        materials[static_cast<std::size_t>(look.slot)] = lamp;
    }
    return materials;
}

struct SharedPart {
    std::string parent;
    std::string name;
    engine::Vector3 position;
    engine::Vector3 turn;
    std::shared_ptr<engine::Mesh> mesh; // null for parts that only hold others
    std::vector<std::size_t> slots;     // of its submeshes
    bool castsShadow = true;
    Color tint;
};

// Submeshes that hold nothing are left out.
SharedPart Share(const BusPart& part) {
    SharedPart shared;
    shared.castsShadow = part.castsShadow;
    shared.tint = part.tint;
    const std::size_t cut = part.path.rfind('/');
    shared.parent = cut == std::string::npos ? "" : part.path.substr(0, cut);
    shared.name = cut == std::string::npos ? part.path : part.path.substr(cut + 1);
    shared.position = part.position;
    shared.turn = part.turn;
    engine::MeshData mesh;
    mesh.vertices = part.mesh.vertices;
    mesh.submeshes.clear();
    for (std::size_t slot = 0; slot < part.mesh.submeshes.size(); ++slot) {
        if (!part.mesh.submeshes[slot].empty()) {
            mesh.submeshes.push_back(part.mesh.submeshes[slot]);
            shared.slots.push_back(slot);
        }
    }
    if (!shared.slots.empty()) {
        shared.mesh = engine::Mesh::Create(std::move(mesh), "Bus/" + part.path);
        shared.mesh->Release();
    }
    return shared;
}

bool AreEqual(const engine::MeshData& a, const engine::MeshData& b) {
    return a.submeshes == b.submeshes && a.vertices.size() == b.vertices.size() &&
           (a.vertices.empty() ||
            std::memcmp(a.vertices.data(), b.vertices.data(), a.vertices.size() * sizeof(engine::Vertex)) == 0);
}

// The shape of one design, with its meshes.
struct SharedBus {
    explicit SharedBus(const BusDesign& design) : model(BuildBus(design)) {
        for (const BusPart& part : model.parts) {
            parts.push_back(Share(part));
            const auto twin = std::ranges::find_if(
                model.parts, [&](const BusPart& other) { return AreEqual(other.mesh, part.mesh); });
            parts.back().mesh = parts[static_cast<std::size_t>(twin - model.parts.begin())].mesh; // drawn at once
        }
        model.parts = {}; // some MB
    }

    BusModel model; // without its parts
    std::vector<SharedPart> parts;
};

struct Shape {
    std::unique_ptr<SharedBus> bus;               // null while it is
    std::future<std::unique_ptr<SharedBus>> work; // built by another thread
};

std::map<std::string, Shape> shapes; // by design

const SharedBus& GetShared(const BusDesign& design) {
    Shape& shape = shapes[design.name];
    if (!shape.bus) {
        shape.bus = shape.work.valid() ? shape.work.get() : std::make_unique<SharedBus>(design);
    }
    return *shape.bus;
}

engine::Light& AddLight(engine::SceneObject& bus, const char* name, engine::Vector3 position, std::uint32_t color,
                        float intensity, float range) {
    engine::SceneObject& object = bus.AddChild(name);
    object.SetLocalPosition(position);
    auto& light = object.AddComponent<engine::Light>();
    light.color = Color::FromHex(color);
    light.intensity = intensity;
    light.range = range;
    light.SetEnabled(false);
    return light;
}

engine::Light& AddHeadlamps(engine::SceneObject& bus, const char* name, engine::Vector3 place, float intensity,
                            float range) {
    engine::Light& light = AddLight(bus, name, place, 0xFFE9C4, intensity, range);
    light.kind = engine::LightKind::Spot;
    return light;
}

// Both lamps shine as one.
void AddLights(engine::SceneObject& bus, const BusMeasures& measures) {
    const engine::Vector3 nose{0, 0.8f, measures.front + 0.1f};
    AddHeadlamps(bus, "Low Beam", nose, 6.0f, 95).isDipped = true;
    AddHeadlamps(bus, "High Beam", nose, 4.5f, 170).spotAngle = 20;
}

} // namespace

void WearFabric(const Bus& bus, const SeatFabric* fabric) {
    const std::shared_ptr<Material> usual = GetCabinMaterial(bus.model->design);
    std::shared_ptr<Material> seats = usual;
    std::shared_ptr<Material> lining = usual;
    if (fabric) {
        seats = usual->Copy();
        seats->values.SetInt("_Weave", static_cast<int>(fabric->weave));
        lining = usual->Copy();
        lining->values.SetColor("_Curtains", fabric->color);
    }
    const auto wear = [&bus](const char* path, const std::shared_ptr<Material>& material) -> engine::MeshRenderer& {
        auto& renderer = *bus.root->FindChild(path)->GetComponent<engine::MeshRenderer>();
        for (std::shared_ptr<Material>& part : renderer.materials) {
            part = part->name == material->name ? material : part;
        }
        return renderer;
    };
    wear("Body/Cabin", lining);
    wear("Body/Cabin Details", lining);
    wear("Body/Upholstery", seats).tint = fabric ? fabric->color : bus.model->design.cloth;
}

bool PrepareBus(const BusDesign& design) {
    Shape& shape = shapes[design.name];
    if (!shape.bus && !shape.work.valid()) {
        shape.work = engine::BeginInBackground([design] { return std::make_unique<SharedBus>(design); });
    }
    // Without a player the frame waits for it, so that each run gives the same result.
    const auto patience = std::chrono::seconds(engine::FrameBudget::HasLimit() ? 0 : 3600);
    return shape.bus || shape.work.wait_for(patience) == std::future_status::ready;
}

const BusModel& GetBusModel(const BusDesign& design) { return GetShared(design).model; }

Bus AddBus(engine::SceneObject& parent, std::string name, const BusLivery& livery, const BusDesign& design) {
    const SharedBus& shared = GetShared(design);
    Bus bus;
    bus.model = &shared.model;
    bus.materials = MakeMaterials(livery, design);
    engine::SceneObject& root = parent.AddChild(std::move(name));
    bus.root = &root;
    for (const SharedPart& part : shared.parts) {
        engine::SceneObject& holder = part.parent.empty() ? root : *root.FindChild(part.parent);
        engine::SceneObject& object = holder.AddChild(part.name);
        object.SetLocalPose(part.position, engine::Quaternion::Euler(part.turn));
        if (!part.mesh) {
            continue;
        }
        auto& renderer = object.AddComponent<engine::MeshRenderer>();
        renderer.mesh = part.mesh;
        for (std::size_t slot : part.slots) {
            renderer.materials.push_back(part.name == "Rim" ? GetWheelMaterial() : bus.materials[slot]);
        }
        renderer.tint = part.tint;
        renderer.shadowCasting = part.castsShadow ? engine::ShadowCasting::On : engine::ShadowCasting::Off;
    }
    for (const ColliderBox& box : shared.model.boxes) {
        root.AddComponent<engine::BoxCollider>().SetBox(box.center, box.size);
    }
    const engine::Vector3 left = root.FindChild("Body/Wiper Left")->GetLocalPosition();
    const engine::Vector3 right = root.FindChild("Body/Wiper Right")->GetLocalPosition();
    bus.materials[static_cast<std::size_t>(BusSlot::Windscreen)]->values.SetVector("_Wipers",
                                                                                   {left.x, right.x, left.y, 0});
    AddLights(root, shared.model.measures);
    AddContactShade(root, {BusMeasures::width, shared.model.measures.length});
    root.SetLayerOfTree(static_cast<int>(foundation::Layer::Player));
    return bus;
}

} // namespace world
