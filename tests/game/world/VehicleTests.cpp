#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/world/vehicles/VehicleClasses.h"

#include <gtest/gtest.h>

#include <map>

namespace world {
namespace {

TEST(VehicleClasses, KindsAreChosenAsOftenAsTheyDrive) {
    const std::vector<VehicleKind> all = engine::EnumValues<VehicleKind>();
    for (const std::span<const VehicleKind> among :
         {std::span<const VehicleKind>(all), std::span<const VehicleKind>(parkedCars)}) {
        constexpr int count = 10000;
        std::map<VehicleKind, float> found;
        for (int i = 0; i < count; ++i) {
            found[VehicleClasses::Choose(among, static_cast<float>(i) / count)] += 1.0f / count;
        }
        float sum = 0;
        for (VehicleKind kind : among) {
            EXPECT_EQ(VehicleClasses::Get(kind).kind, kind);
            sum += VehicleClasses::Get(kind).share;
        }
        for (VehicleKind kind : among) {
            EXPECT_NEAR(found[kind], VehicleClasses::Get(kind).share / sum, 0.001f) << engine::ToText(kind);
        }
        EXPECT_EQ(found.size(), among.size());
        EXPECT_EQ(VehicleClasses::Choose(among, 1.0f), among.back());
    }
}

// All numbers of a look share a few bits: none may run over into its neighbour.
TEST(RoadVehicles, LooksKeepWithinTheirBits) {
    engine::SceneObject& vehicle = engine::Scenes::GetActive().AddObject("Vehicle");
    const auto& renderer = vehicle.AddComponent<engine::MeshRenderer>();
    constexpr std::uint32_t lamps = VehicleLamps::brake | VehicleLamps::left;
    for (float most : {-9.0f, 0.0f, 9.0f}) {
        VehicleLook look{.lamps = lamps, .steering = most, .rolled = 1e5f, .seed = 0xABCDE};
        look.springs = {most, 0, most, 0};
        ShowLook(vehicle, look);
        const std::uint32_t steering = most < 0 ? 0 : most > 0 ? 255 : 128;
        const std::uint32_t spring = most < 0 ? 0 : most > 0 ? 63 : 32;
        EXPECT_EQ(renderer.userValue, lamps | steering << 8 | 0xBCDEu << 16);
        EXPECT_EQ(renderer.tint.a, static_cast<float>(spring | 32u << 6 | spring << 12 | 32u << 18));
        EXPECT_LT(renderer.tint.b, 6.2832f);
    }
}

} // namespace
} // namespace world
