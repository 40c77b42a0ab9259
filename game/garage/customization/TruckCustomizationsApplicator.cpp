/*
 * Dresses a bus in an outfit: paint, seat fabric and the parts at its places. The first call of Of
 * finds the places once and, on a driven bus, gives springs to those for hanging things; later
 * calls find the same component on the bus's root. Apply then changes each place on its own, and
 * afterwards merges the parts that stand still into one mesh under the body. It remembers the last
 * fabric and parts, so that the costly steps run only when these change.
 */
#include "game/garage/customization/TruckCustomizationsApplicator.h"

#include "engine/vehicle/VehicleController.h"
#include "game/vehicle/springs/SpringClass.h"
#include "game/world/builders/LodDistance.h"

#include <algorithm>
#include <map>

using engine::Material;
using engine::Matrix4x4;
using engine::MeshData;
using engine::MeshRenderer;
using engine::Ref;
using engine::SceneObject;

namespace garage {

COMPONENT_CODE(TruckCustomizationsApplicator)

TruckCustomizationsApplicator& TruckCustomizationsApplicator::Of(const world::Bus& bus) {
    if (const Ref<TruckCustomizationsApplicator> applicator = bus.root->GetComponent<TruckCustomizationsApplicator>()) {
        return *applicator;
    }
    // The order matters: FindPlaces and IsDriven read _bus, and LetPartsSwing walks the places
    // that FindPlaces has collected.
    TruckCustomizationsApplicator& applicator = bus.root->AddComponent<TruckCustomizationsApplicator>();
    applicator._bus = bus;
    applicator.FindPlaces();
    if (applicator.IsDriven()) {
        applicator.LetPartsSwing();
    }
    return applicator;
}

// Strings across the windscreen swing to and fro, and what hangs on one thread also out of the turns.
static bool Hangs(CustomizablePartType part) {
    using enum CustomizablePartType;
    return part == FlowerGarland || part == HangingFlower || part == Lemon_And_Chilli || part == Evil_Eye;
}

// The spring turns the place and not the part worn there, so it can be made once, before anything
// hangs on it, and needn't be made again when the part is changed.
static vehicle::SpringClass& AddSpring(SceneObject& place, CustomizablePartType part) {
    using vehicle::SpringAxis;
    place.SetActive(false); // until it has its axes
    vehicle::SpringClass& spring = place.AddComponent<vehicle::SpringClass>();
    spring.axes = {{.part = &place, .output = SpringAxis::X, .byRotation = SpringAxis::X}};
    if (part == CustomizablePartType::Lemon_And_Chilli || part == CustomizablePartType::Evil_Eye) {
        spring.axes.push_back({.part = &place, .output = SpringAxis::Z, .byRotation = SpringAxis::Y});
    }
    spring.dampings = 2.0f;
    spring.deltaFactorsRot = -40.0f; // it stays behind
    spring.maxAngle = 12.0f;
    place.SetActive(true);
    return spring;
}

// One component on the root is given the springs of all hanging places as its parts.
void TruckCustomizationsApplicator::LetPartsSwing() {
    auto& springs = _bus.root->AddComponent<vehicle::BodySpring3AxisPositionRotationDelta>();
    for (const Ref<CustomizationGameObject>& place : _places) {
        if (Hangs(place->partType)) {
            springs.parts.emplace_back(&AddSpring(place->GetObject(), place->partType));
        }
    }
}

CustomizationGameObject& TruckCustomizationsApplicator::AddPlace(SceneObject& object, CustomizablePartType part,
                                                                 int variant) {
    auto& place = object.AddComponent<CustomizationGameObject>();
    place.partType = part;
    place.variantID = static_cast<CustomizationVariantID>(variant);
    _places.push_back(&place);
    return place;
}

// Needs the bus's hierarchy as it is named here: mounts under Body/Mounts, each called by the text
// of a part type, and a Rim under each of the four hubs.
void TruckCustomizationsApplicator::FindPlaces() {
    std::map<CustomizablePartType, int> variants;
    for (SceneObject* mount : _bus.root->FindChild("Body/Mounts")->GetChildren()) {
        const auto part = engine::FromText<CustomizablePartType>(mount->GetName()).value();
        // Mounts of the same part are numbered from 0 in the order of the children: three of one
        // kind become variants 0, 1 and 2. Reordering them in the model would change which
        // variant's path each one gets.
        AddPlace(*mount, part, variants[part]++).defaultRenderers =
            mount->GetComponentsInChildren<engine::MeshRenderer>(true);
    }
    int wheel = 0;
    for (const char* hub : {"Wheel Front Left", "Wheel Front Right", "Wheel Rear Left", "Wheel Rear Right"}) {
        SceneObject& rim = *_bus.root->FindChild(std::string(hub) + "/Rim");
        // The list of hubs alternates left and right, so the even numbers 0 and 2 are the left
        // wheels and are turned by 180 degrees, while 1 and 3 stay at 0. The same number is the
        // wheel's variant, so the order of the names counts twice.
        const float outwards = wheel % 2 == 0 ? 180.0f : 0.0f;
        AddPlace(rim, CustomizablePartType::Tyres, wheel++)._defaultRot = engine::Quaternion::Euler(0, outwards, 0);
    }
}

// A part that the outfit doesn't mention is treated like one of type Default: the place goes back
// to what the model came with. That is how a part from an earlier outfit disappears.
void TruckCustomizationsApplicator::ApplyPart(CustomizationGameObject& place,
                                              const std::vector<CustomizationOption>& parts) {
    const auto own = std::ranges::find(parts, place.partType, &CustomizationOption::customizablePartType);
    if (own == parts.end() || own->customizationType == CustomizationType::Default) {
        return place.ResetCustomizationsGameObject();
    }
    const CustomizationOptionPath* option = CustomizationOptionPathInfo::Get().TryGetOptionPaths(*own);
    // Unlike Default, a type without any paths has nothing to load, so the place's part is taken
    // off instead of being reset.
    if (!option) {
        return place.TakeOff();
    }
    for (const CustomizaitonVariantPathData& variant : option->customizaitonVariantPathDatas) {
        if (variant.variantID == place.variantID) {
            return place.LoadAndApply(variant.path);
        }
    }
}

void TruckCustomizationsApplicator::Apply(const BusOutfit& outfit, world::PatternDetail detail) {
    world::WearLivery(*_bus.materials[static_cast<std::size_t>(world::BusSlot::Paint)], outfit.livery,
                      _bus.model->measures, detail);
    // The member is set first and its address handed on, so the pointer doesn't lead into the
    // caller's outfit. An outfit without fabric passes null.
    if (outfit.fabric != _fabric) {
        _fabric = outfit.fabric;
        world::WearFabric(_bus, _fabric ? &*_fabric : nullptr);
    }
    for (const Ref<CustomizationGameObject>& place : _places) {
        ApplyPart(*place, outfit.parts);
    }
    // Has to come after the loop above, since JoinParts reads the parts that now sit at the
    // places. With the same list as before, the joined mesh is kept.
    if (outfit.parts != _parts) {
        _parts = outfit.parts;
        JoinParts();
    }
}

// Adds one part to the common mesh and keeps submesh and material numbers in step. With materials
// {A, B} so far and a part using {B, C}, its submesh 0 goes to 1, and its submesh 1 to 2, after C
// has been added to the list; submesh 0 of the sorted copy stays empty. Materials are compared by
// pointer, so two equal ones made separately each keep their own submesh.
static void Join(MeshData& mesh, std::vector<std::shared_ptr<Material>>& materials, const MeshRenderer& part,
                 const Matrix4x4& place) {
    const MeshData& shape = *part.mesh->GetData();
    MeshData sorted;
    sorted.vertices = shape.vertices;
    for (std::size_t slot = 0; slot < part.materials.size(); ++slot) {
        const auto known = std::ranges::find(materials, part.materials[slot]);
        // Taken before push_back, which may invalidate the iterator. For a new material this is
        // the old size of the list, which is just the index it is about to get.
        const auto target = static_cast<std::size_t>(known - materials.begin());
        if (known == materials.end()) {
            materials.push_back(part.materials[slot]);
        }
        sorted.submeshes.resize(std::max(sorted.submeshes.size(), target + 1));
        sorted.submeshes[target] = shape.submeshes[slot];
    }
    mesh.Append(sorted, place);
}

// Springs are added only when Of first meets the bus, so the controller must be on the root by
// then.
bool TruckCustomizationsApplicator::IsDriven() const { return !!_bus.root->GetComponent<engine::VehicleController>(); }

// Wheels roll, and garlands swing: these parts stay where they are.
void TruckCustomizationsApplicator::JoinParts() {
    // The old mesh goes even when nothing will replace it; otherwise parts that were taken off
    // would still be seen.
    if (_joinedParts) {
        _joinedParts->DestroyNow();
    }
    MeshData mesh;
    std::vector<std::shared_ptr<Material>> materials;
    SceneObject& body = *_bus.root->FindChild("Body");
    // The joined object becomes a child of the body, so each part's vertices are brought from its
    // own space through the world into the body's.
    const Matrix4x4 toBody = body.GetWorldToLocal();
    for (const Ref<CustomizationGameObject>& place : _places) {
        const Ref<SceneObject> part = place->GetPart();
        // On a bus that isn't driven nothing swings, so there the hanging parts are joined as
        // well. Tyres never are.
        const bool moves = place->partType == CustomizablePartType::Tyres || (IsDriven() && Hangs(place->partType));
        if (part && !moves) {
            Join(mesh, materials, *part->GetComponent<MeshRenderer>(), toBody * part->GetLocalToWorld());
            // Its shape is in the joined mesh now; left active, it would be drawn twice.
            part->SetActive(false);
        }
    }
    if (materials.empty()) {
        return;
    }
    _joinedParts = &body.AddChild("Worn Parts");
    _joinedParts->SetLayer(body.GetLayer());
    auto& renderer = _joinedParts->AddComponent<MeshRenderer>();
    renderer.mesh = engine::Mesh::Create(std::move(mesh), "Worn Parts");
    renderer.mesh->Release();
    renderer.materials = std::move(materials);
    constexpr float shownTo = 130.0f; // metres
    auto& group = _joinedParts->AddComponent<engine::LodGroup>();
    group.localCenter = renderer.mesh->GetBounds().center;
    // The diagonal of the bounds: 3 by 4 by 12 metres would give 13. It is set before SetLevels,
    // which works out the only level's height from it.
    group.size = renderer.mesh->GetBounds().GetSize().Length();
    group.SetLevels({{world::GetLodHeight(group.size, shownTo), {&renderer}}});
}

} // namespace garage
