// What it costs to draw a bus that wears all that one can buy for it.

#include "engine/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/CustomizationOptionPathInfo.h"
#include "game/garage/customization/TruckCustomizationsApplicator.h"
#include "tests/game/career/CareerTest.h"

#include <algorithm>

using namespace engine;

namespace garage {
namespace {

using DressedBus = career::CareerTest;

// One part for each place, the last of its kind.
std::vector<CustomizationOption> GetOneOfEach() {
    std::vector<CustomizationOption> parts;
    for (const CustomizationOptionPath& path : CustomizationOptionPathInfo::Get().customizationOptionPaths) {
        const CustomizationOption& option = path.customizationOption;
        // Removes an earlier option for the same place before the new one is added, so that each
        // part type occurs once and the later entry of the catalogue wins.
        std::erase_if(parts, [&](const CustomizationOption& other) {
            return other.customizablePartType == option.customizablePartType;
        });
        parts.push_back(option);
    }
    return parts;
}

// The counters are read right after a picture is taken, so they tell of that picture. It is small
// because only the number of draws matters and not the pixels.
int CountDraws() {
    Renderer::TakePicture(160, 90, 1);
    return Renderer::GetCounters().draws;
}

TEST_F(DressedBus, TakesFewDrawsNearbyAndNoMoreThanAPlainOneFromAfar) {
    constexpr int most = 50;
    BusOutfit outfit{world::BusLivery{.name = "Marigold Travels"}};
    outfit.parts = GetOneOfEach();
    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>().fieldOfView = 50.0f;
    // What the scene draws without a bus. It is subtracted later, so the limits apply to the bus
    // alone.
    const int empty = CountDraws();
    for (const Ref<VehicleSO>& model : GarageInfo::Get().truckInfo->vehicleSOs) {
        SceneObject& place = SceneObject::Create("Place");
        const world::Bus bus = world::AddBus(place, model->vehicleName, outfit.livery, model->design);
        const float front = bus.model->measures.front;
        eye.SetPosition({-7, 2.2f, front + 6});
        eye.LookAt({0, 1.5f, 0.5f * front});
        // Moves the eye away along one line while it looks at the same spot. At 1 it stands 7
        // metres to the side and 6 before the front, at 20 it is 140 and 120.
        const auto lookFrom = [&](float away) {
            eye.SetPosition({-7 * away, 2.2f, front + 6 * away});
            eye.LookAt({0, 1.5f, 0.5f * front});
            return CountDraws() - empty;
        };
        // Both have to be measured before the outfit is applied, since the same bus is dressed
        // afterwards.
        const int plain = lookFrom(1), plainAfar = lookFrom(20);
        TruckCustomizationsApplicator::Of(bus).Apply(outfit);
        const int draws = lookFrom(1);
        EXPECT_LE(draws, most) << model->vehicleName;
        EXPECT_LE(draws - plain, 10) << model->vehicleName;
        // Equal and not just close: from afar the bought parts may not add a single draw.
        EXPECT_EQ(lookFrom(20), plainAfar) << model->vehicleName;
        // A lower limit as well, or a bus out of the picture would pass with hardly any draws.
        EXPECT_GT(draws, 20) << "it isn't seen";
        // Gone at once, so that this bus isn't counted with the next model.
        place.DestroyNow();
    }
}

} // namespace
} // namespace garage
