#include "engine/World.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/helpers/CollectionExtension.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/foundation/helpers/ExtendedComponent.h"
#include "game/foundation/helpers/ExtensionMethods.h"
#include "game/foundation/helpers/ListenerFades.h"
#include "game/foundation/helpers/Numbers.h"
#include "game/foundation/helpers/Placing.h"
#include "game/foundation/helpers/RuntimePlayerData.h"

#include <gmock/gmock.h>

#include <algorithm>

using namespace engine;
using namespace foundation;
using testing::ElementsAre;
using testing::FloatNear;

namespace helper_tests {

TEST(NumberHelpersTest, KeepToTheirRules) {
    EXPECT_EQ(foundation::Remap(20, 0, 10, 100, 200), 300.0f);
    EXPECT_EQ(foundation::RemapClamped(5, 0, 10, 100, 200), 150.0f);
    EXPECT_EQ(foundation::RemapClamped(20, 0, 10, 100, 200), 200.0f);
    EXPECT_EQ(foundation::RemapClamped(-1, 0, 10, 100, 200), 100.0f);
    EXPECT_EQ(CommonExtension::Remap(20, 0, 10, 100, 200), 200.0f);
    EXPECT_EQ(CommonExtension::Remap(3, 2, 2, 0, 1), 0.0f);

    EXPECT_FLOAT_EQ(foundation::Round(0.125f, 2), 0.12f);
    EXPECT_FLOAT_EQ(foundation::Round(0.375f, 2), 0.38f);
    EXPECT_EQ(foundation::Round(1.5f, 0), 2.0f);
    EXPECT_EQ(foundation::RoundToString(3.0), "3");
    EXPECT_EQ(foundation::RoundToString(2.5), "2.50");
    EXPECT_EQ(foundation::RoundToString(1.125), "1.12");
    EXPECT_EQ(foundation::RoundToString(3.456), "3.46");

    EXPECT_EQ(foundation::GetDifferenceInRotatingArray(1, 3, 4), 2);
    EXPECT_EQ(foundation::GetDifferenceInRotatingArray(3, 3, 4), 0);
    EXPECT_EQ(foundation::GetDifferenceInRotatingArray(0, 0, 0), 0);
    EXPECT_EQ(foundation::GetDifferenceInRotatingArray(1, 0, 0), -1);
    EXPECT_EQ(ExtensionMethods::NextIndex(4, 5), 0);
    EXPECT_EQ(ExtensionMethods::NextIndex(-2, 5), 4);
    EXPECT_EQ(ExtensionMethods::NextIndex(3, 0), 0);

    const auto turn = [](Vector3 target) {
        return foundation::DirLeftRight(Vector3::Forward(), target, Vector3::Up(), 0.1f, -0.1f);
    };
    EXPECT_EQ(turn(Vector3::Right()), 1);
    EXPECT_EQ(turn(Vector3::Left()), -1);
    EXPECT_EQ(turn(Vector3::Forward()), 0);
}

TEST(TextHelpersTest, WriteSnakeCase) {
    EXPECT_EQ(CommonExtension::ToSnakeCase("Quick Job"), "quick_job");
    EXPECT_EQ(CommonExtension::ToSnakeCase("MainMenu2Screen"), "main_menu2_screen");
    EXPECT_EQ(CommonExtension::ToSnakeCase("HUDScreen"), "hudscreen");
    EXPECT_EQ(CommonExtension::ToSnakeCase("ride  start"), "ride_start");
}

TEST(ListHelpersTest, DrawAndShuffle) {
    const std::vector<float> weights{0.0f, 1.0f, 3.0f, 0.0f};
    std::array<int, 4> draws{};
    for (int i = 0; i < 4000; ++i) {
        ++draws[ExtensionMethods::GetRandomElementWithProbability(weights)];
    }
    EXPECT_EQ(draws[0] + draws[3], 0);
    EXPECT_NEAR(draws[1], 1000, 150);
    EXPECT_THROW(ExtensionMethods::GetRandomElementWithProbability({}), std::invalid_argument);

    const std::vector<int> numbers{1, 2, 3, 4, 5, 6, 7, 8, 9};
    std::vector<int> shuffled = ExtensionMethods::Shuffled(numbers);
    EXPECT_NE(shuffled, numbers);
    EXPECT_THAT(shuffled, testing::UnorderedElementsAreArray(numbers));
    std::vector<int> none;
    EXPECT_THROW(ExtensionMethods::GetRandomElement(none), std::out_of_range);
}

class SceneHelpersTest : public testing::Test {
protected:
    SceneHelpersTest() { World::Clear(); }
};

TEST_F(SceneHelpersTest, FadesTakeInputOnlyWhileVisible) {
    SceneObject& object = SceneObject::Create("Panel");
    CanvasGroup& group = object.AddComponent<CanvasGroup>();
    std::vector<float> alphas;
    const auto follow = [&](Routine routine) {
        alphas.clear();
        const RoutineRef running = group.StartRoutine(std::move(routine));
        while (running) {
            alphas.push_back(group.alpha);
            World::Step(0.1);
        }
        alphas.push_back(group.alpha);
    };
    World::Step(0.1);
    follow(foundation::CanvasGroupFadeIn(&group, 2.5f, true));
    EXPECT_THAT(alphas, ElementsAre(0.25f, 0.5f, 0.75f, 1.0f, 1.0f));
    EXPECT_TRUE(group.interactable && group.blocksPointers);
    follow(foundation::CanvasGroupFadeOut(&group, 2.5f, false));
    EXPECT_THAT(alphas, ElementsAre(0.75f, 0.5f, 0.25f, 0.0f, 0.0f));
    EXPECT_FALSE(group.interactable || group.blocksPointers || object.IsActiveSelf());
    foundation::SetCanvasGroupStatus(nullptr, true);

    const RoutineRef running = group.StartRoutine(foundation::CanvasGroupFadeIn(&group, 2.5f, true));
    World::Step(0.1);
    group.interactable = false; // a pop-up takes the input while the panel still fades in
    World::StepFor(1);
    EXPECT_FALSE(running);
    EXPECT_FALSE(group.interactable);
}

TEST_F(SceneHelpersTest, FadeWhatIsHeard) {
    SceneObject& object = SceneObject::Create("Radio");
    const auto follow = [&](Routine routine) {
        std::vector<float> volumes;
        const RoutineRef running = object.AddComponent<ExtendedComponent>().StartRoutine(std::move(routine));
        while (running) {
            volumes.push_back(std::round(AudioListener::GetVolume() * 100.0f));
            World::Step(0.1);
        }
        volumes.push_back(std::round(AudioListener::GetVolume() * 100.0f));
        return volumes;
    };
    AudioListener::SetVolume(0.8f);
    World::Step(0.1);
    EXPECT_THAT(follow(foundation::FadeOutAudioListner(0.4f, 0.3f)), ElementsAre(60, 40, 20, 30));
    EXPECT_THAT(follow(foundation::FadeInAudioListner(0.1f, 0.7f)), ElementsAre(0, 20, 40, 60, 70));
    AudioListener::SetVolume(1.0f);
}

TEST_F(SceneHelpersTest, MoveObjectsToTheirPlaces) {
    SceneObject& stop = SceneObject::Create("Stop");
    stop.SetPose({10, 0, 5}, Quaternion::Euler(0, 90, 0));
    stop.SetLocalScale({2, 2, 2});
    SceneObject& bus = SceneObject::Create("Bus");
    foundation::SetParent_ResetTransform_UnsetParent(bus, stop);
    EXPECT_EQ(bus.GetParent(), nullptr);
    EXPECT_EQ(bus.GetPosition(), Vector3(10, 0, 5));
    EXPECT_EQ(bus.GetEulerAngles(), Vector3(0, 90, 0));
    EXPECT_EQ(bus.GetLocalScale(), Vector3::One());
    foundation::SetParent_ResetTransform(bus, stop);
    EXPECT_EQ(bus.GetWorldScale(), Vector3(2, 2, 2));

    SceneObject& sign = bus.AddChild("Body").AddChild("Sign");
    sign.SetTag("Board");
    bus.AddChild("Other").SetTag("Board");
    EXPECT_EQ(CommonExtension::GetChildWithTag(bus, "Board"), &sign);

    std::vector<Ref<SceneObject>> objects{&bus, &sign, nullptr};
    foundation::DestroyAllChild(stop);
    World::Step();
    CollectionExtension::RemoveNull(objects);
    EXPECT_TRUE(objects.empty());
}

TEST_F(SceneHelpersTest, CopyAComponentWithItsFields) {
    RuntimePlayerData& data = CreateAsset<RuntimePlayerData>("player");
    SceneObject& bus = SceneObject::Create("Bus");
    SceneObject& inactive = SceneObject::Create("Template");
    inactive.SetActive(false);
    auto& original = inactive.AddComponent<RuntimePlayerDataInjector>();
    original.playerObj = &bus;
    original.runtimePlayerData = &data;
    SceneObject& other = SceneObject::Create("Other");
    other.SetActive(false);
    const auto& copy = foundation::CopyComponent(original, other);
    EXPECT_EQ(copy.playerObj, Ref<SceneObject>(&bus));

    std::vector<bool> updates;
    data.OnPlayerUpdated.Add([&](Ref<SceneObject> player) { updates.push_back(static_cast<bool>(player)); });
    other.SetActive(true);
    EXPECT_TRUE(data.HasPlayer());
    bus.DestroyNow();
    EXPECT_FALSE(data.HasPlayer());
    data.ResetData();
    EXPECT_THAT(updates, ElementsAre(true, false));
}

TEST_F(SceneHelpersTest, ExtendedComponentsKnowWhereAPointLies) {
    ExtendedComponent& component = SceneObject::Create("Bus").AddComponent<ExtendedComponent>();
    component.SetPosition({5, 1, 0});
    const Vector3 here = component.GetPosition();
    EXPECT_TRUE(component.IsFront(here) && component.IsRight(here));
    EXPECT_FALSE(component.IsBack(here) || component.IsLeft(here) || component.IsAbove(here) ||
                 component.IsBelow(here));
    EXPECT_EQ(component.AngleZ(here), 0.0f);
    EXPECT_TRUE(component.IsRight(here + Vector3::Right()));
    EXPECT_TRUE(component.IsLeft(here + Vector3::Left()));
    EXPECT_THAT(component.SignedAngleZ(here + Vector3{1, 0, 1}), FloatNear(45.0f, 0.01f));
    EXPECT_THAT(component.SignedAngleZ(here + Vector3{-1, 0, 1}), FloatNear(-45.0f, 0.01f));

    component.SetRotation(Quaternion::AngleAxis(90, Vector3::Up()));
    EXPECT_EQ(component.GetEulerAngles(), Vector3(0, 90, 0));
    EXPECT_TRUE(component.IsFront(here + Vector3::Right()));
    component.Rotate(Vector3::Up(), 45.0f);
    component.ClampRotation({0, 0, 0}, {0, 100, 0});
    EXPECT_THAT(component.GetEulerAngles().y, FloatNear(100.0f, 0.01f));
}

} // namespace helper_tests
