#include "engine/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/lamps/StreetLamps.h"
#include "game/world/lamps/StreetLightActivator.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;
using namespace world;

// A street with a lamp each 30 m; the camera looks along it.
TEST(StreetLamps, ThoseAroundTheCameraShineAtNight) {
    World::Clear();
    SceneObject& tile = SceneObject::Create("Tile");
    tile.SetPosition({1000, 0, 0});
    auto& reference = tile.AddComponent<StreetLightReference>();
    reference.streetLightParent = &tile.AddChild("Glow");
    for (int i = 0; i < 40; ++i) {
        reference.lamps.push_back({{0, 6, 30.0f * static_cast<float>(i)}, 26, 20});
    }
    SceneObject& eye = SceneObject::Create("Camera");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>();
    SceneObject::Create("Lamps").AddComponent<StreetLightActivator>();

    const auto getPlaces = [] {
        World::Step(0.02f);
        std::set<int> places;
        for (const Ref<Light>& light : Light::GetAll()) {
            if (light->intensity > 0.0f) {
                places.insert(RoundToInt(light->GetObject().GetPosition().z));
                EXPECT_EQ(light->GetObject().GetPosition().x, 1000.0f);
            }
        }
        return places;
    };
    sky::SkyWeatherSystem& sky = sky::AddSky(SceneObject::Create("Sky"), {.hour = 12});
    eye.SetPosition({1000, 3, 280});
    EXPECT_TRUE(getPlaces().empty());
    EXPECT_FALSE(reference.streetLightParent->IsActive());
    sky.time.SetTimeOfDay(21);
    EXPECT_EQ(getPlaces(), (std::set<int>{270, 300, 330}));
    EXPECT_TRUE(reference.streetLightParent->IsActive());
    eye.SetPosition({1000, 3, 580});
    EXPECT_EQ(getPlaces(), (std::set<int>{570, 600, 630}));
    tile.DestroyNow();
    EXPECT_TRUE(getPlaces().empty());
    World::Clear();
}
