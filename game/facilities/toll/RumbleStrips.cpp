#include "game/facilities/toll/RumbleStrips.h"

#include "engine/assets/Resources.h"
#include "engine/physics/Collider.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/sounds/RumbleStripZone.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"

using namespace engine;

namespace facilities {

static constexpr int groupCount = 3, ridgeCount = 6;
static constexpr float betweenGroups = 9.0f, betweenRidges = 0.45f; // metres
static constexpr float laneWidth = 3.1f;
static constexpr float length = (groupCount - 1) * betweenGroups + (ridgeCount - 1) * betweenRidges;

// Ends at 0 and begins behind it.
static world::ModelAsset MakeRidges() {
    constexpr float depth = 0.18f, height = 0.01f, road = 0.06f; // above the lane
    MeshData mesh;
    for (int group = 0; group < groupCount; ++group) {
        for (int ridge = 0; ridge < ridgeCount; ++ridge) {
            const float along = -betweenGroups * static_cast<float>(group) - betweenRidges * static_cast<float>(ridge);
            mesh.AddBox({0, road + height / 2, along}, {laneWidth, height, depth},
                        world::Coat(world::Surface::Metal, Color::FromHex(0xDAD7CC)));
        }
    }
    auto asset = world::ModelAsset::Make("Rumble Strips", std::move(mesh), 140.0f);
    asset.castsShadow = false;
    return asset;
}

void AddRumbleStrips(SceneObject& parent, Vector3 stopLine, Vector3 forward, float before) {
    static const world::ModelAsset ridges = MakeRidges();
    constexpr float height = 1.5f;
    SceneObject& strips = parent.AddChild("Rumble Strips");
    strips.SetPose(stopLine - forward * before, Quaternion::LookRotation(forward));
    ridges.PlaceWithoutColliders(strips, {}, Quaternion::Identity());
    BoxCollider& box = strips.AddComponent<BoxCollider>();
    box.SetBox({0, height / 2, -length / 2}, {laneWidth, height, length});
    box.SetTrigger(true);
    vehicle::RumbleStripZone& zone = strips.AddComponent<vehicle::RumbleStripZone>();
    zone.vehicleLayers = foundation::MaskOf({foundation::Layer::Player, foundation::Layer::AIVehicle});
    zone.rumbleLoop = Resources::Load<AudioClip>("Sounds/Road/Rumble");
}

} // namespace facilities
