/*
 * Dresses bus stands by means of marks, small components that say what belongs at their place.
 * AddMarks leaves two of them at a stand's start; later Initialize looks for stands whose id fits
 * the given one and has the marks below them dressed from one set of data. A mark can put down a
 * template that holds marks of its own, which are dressed with the same data. Register has to run
 * first, since the banner is such a template.
 */
#include "game/older/roads/FactoryModifer.h"

#include "engine/assets/Resources.h"
#include "engine/ui/Sprite.h"
#include "game/career/places/BusPlaces.h"
#include "game/world/roads/BuildingIdentifier.h"
#include "game/world/tiles/markers/TileMarkers.h"

#include <algorithm>

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

namespace older {

using Type = FactoryModifierType;
using Id = FactoryModifierID;

COMPONENT_CODE(FactoryModifierHolder)
COMPONENT_CODE(FactoryModifer)

static constexpr const char* bannerPath = "Older Roads/Banner";

const FactoryModifierItem* FactoryModifierData::TryGetFactoryModifier(Type type, Id id) const {
    const auto item = std::ranges::find_if(factoryModifierItems, [&](const FactoryModifierItem& each) {
        return each.factoryModifierType == type && each.factoryModifierID == id;
    });
    return item == factoryModifierItems.end() ? nullptr : &*item;
}

// --- Marks ---

static void DressAll(const SceneObject& place, const FactoryModifierData& data) {
    for (const Ref<FactoryModifierHolder>& holder : place.GetComponentsInChildren<FactoryModifierHolder>(true)) {
        holder->Dress(data);
    }
}

void FactoryModifierHolder::Dress(const FactoryModifierData& data) {
    const Ref<engine::MeshRenderer> renderer = GetComponent<engine::MeshRenderer>();
    // The colour goes by type alone and needs no item, so a Color mark's id plays no part in it.
    // The material is made the renderer's own first, which keeps one stand's colour off the other
    // banners.
    if (factoryModifierType == Type::Color && renderer) {
        renderer->MakeOwnMaterial(index).values.SetColor("_Color", data.color);
    }
    if (const FactoryModifierItem* item = data.TryGetFactoryModifier(factoryModifierType, factoryModifierID)) {
        LoadGameObjectOrSetTexture(item->resourePath, data);
    }
}

void FactoryModifierHolder::LoadGameObjectOrSetTexture(const std::string& path, const FactoryModifierData& data) {
    if (factoryModifierType == Type::GameObject) {
        if (const Ref<SceneObject> original = engine::Resources::LoadTemplate(path)) {
            SceneObject& placed = engine::Instantiate(*original, {}, {}, &GetObject());
            placed.SetLocalPose({}, engine::Quaternion::Identity());
            // The copy brought marks of its own, so they get a pass, too. This ends because a
            // banner holds a Color and a Texture mark, but none that puts down another template.
            DressAll(placed, data);
        }
    } else if (factoryModifierType == Type::Texture) {
        const Ref<engine::Sprite> picture = engine::Resources::Load<engine::Sprite>(path);
        const Ref<engine::MeshRenderer> renderer = GetComponent<engine::MeshRenderer>();
        if (picture && picture->texture && renderer) {
            renderer->MakeOwnMaterial().values.SetTexture("_MainTex", picture->texture);
        }
    }
}

// --- Stands ---

void FactoryModifer::Initialize(const career::FactoryItemSO& factory) {
    // The banner's plate asks for Texture and Logo, and so gets the second item. Each call puts
    // down new banners, so a stand should be dressed once for its id.
    const FactoryModifierData data{
        {{bannerPath, Type::GameObject, Id::Banner}, {"UI/Buses/Capela", Type::Texture, Id::Logo}},
        factory.GetFactoryColor()};
    for (const Ref<world::BuildingIdentifier>& stand :
         GetObject().GetComponentsInChildren<world::BuildingIdentifier>()) {
        if (stand->typeOfBuilding == factory.GetResourceID()) {
            DressAll(stand->GetObject(), data);
        }
    }
}

void FactoryModifer::AddMarks(SceneObject& tile, const world::TilePlan& plan) {
    constexpr float end = 17.0f; // metres from the platform's middle, beside the roof
    for (const world::PlannedForecourt& court : plan.forecourts) {
        if (court.kind != world::ForecourtKind::BusStand) {
            continue;
        }
        for (const float along : {-end, end}) {
            SceneObject& mark = world::GetStart(tile, plan, court).GetObject().AddChild("Banner");
            // The place is worked out in the tile's frame and set as a world pose, so it doesn't
            // matter how the start itself stands. An unturned platform at z 60 gets banners at z
            // 43 and 77.
            mark.SetPose(
                tile.TransformPoint(court.position + court.rotation * Vector3{0, world::footpathHeight, along}),
                tile.GetRotation() * court.rotation);
            mark.AddComponent<FactoryModifierHolder>().factoryModifierID = Id::Banner;
        }
    }
}

// --- The banner ---

static SceneObject& AddPart(SceneObject& banner, const char* name, Vector3 center, Vector3 size, engine::Color color) {
    SceneObject& part = banner.AddChild(name);
    engine::MeshData mesh;
    mesh.AddBox(center, size, engine::Color::White());
    auto material = engine::Material::Create("lit", name);
    material->values.SetColor("_Color", color);
    part.AddComponent<engine::MeshRenderer>().SetMesh(engine::Mesh::Create(std::move(mesh), name), std::move(material));
    return part;
}

void FactoryModifer::Register() {
    engine::Resources::RegisterTemplate(bannerPath, [](SceneObject& banner) {
        AddPart(banner, "Pole", {0, 2.4f, 0}, {0.08f, 4.8f, 0.08f}, engine::Color::FromHex(0xC9CDD2));
        // The cloth spans x from 0.04 to 0.88, so it begins at the pole's edge. The plate ends at
        // a height of 2.06, below the cloth's edge at 2.15, and its back at z 0.045 clears the
        // pole's front at 0.04.
        SceneObject& cloth = AddPart(banner, "Cloth", {0.46f, 3.4f, 0}, {0.84f, 2.5f, 0.02f}, engine::Color::White());
        auto& color = cloth.AddComponent<FactoryModifierHolder>();
        color.factoryModifierType = Type::Color;
        color.factoryModifierID = Id::Banner;
        SceneObject& plate = AddPart(banner, "Plate", {0, 1.7f, 0.06f}, {1.2f, 0.72f, 0.03f}, engine::Color::White());
        plate.AddComponent<FactoryModifierHolder>().factoryModifierType = Type::Texture;
    });
}

} // namespace older
