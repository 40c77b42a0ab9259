#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/ui/motions/ButtonMotions.h"
#include "game/ui/motions/EyeCatchers.h"
#include "game/ui/motions/Motions.h"
#include "game/ui/motions/Transitions.h"
#include "game/ui/widgets/ItemsFly.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ui;

namespace {

class MotionsOfTheInterface : public testing::Test {
protected:
    MotionsOfTheInterface() {
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
    }

    ~MotionsOfTheInterface() override { World::Clear(); }

    Image& AddImage(const char* name = "Image") const { return canvas->AddChild(name).AddComponent<Image>(); }

    SceneObject* canvas;
};

} // namespace

TEST_F(MotionsOfTheInterface, BreatheInTheirTime) {
    SceneObject& stretched = AddImage().GetObject();
    stretched.AddComponent<ScaleYAnimation>();
    SceneObject& breathing = AddImage().GetObject();
    breathing.AddComponent<SineScale>();
    SceneObject& glowing = AddImage().GetObject();
    glowing.AddComponent<UIScaleAnimation>();
    World::Step();
    EXPECT_NEAR(breathing.GetLocalScale().x, 1.25f, 0.1f);
    World::StepFor(0.25 - World::headlessFrame);
    EXPECT_NEAR(stretched.GetLocalScale().y, 1.1f, 0.001f);
    EXPECT_NEAR(breathing.GetLocalScale().x, 2.0f, 0.01f);
    World::StepFor(0.75);
    EXPECT_NEAR(glowing.GetLocalScale().x, 1.2f, 0.01f);
    EXPECT_NEAR(glowing.GetComponent<Image>()->GetColor().g, 0.0f, 0.05f);
    World::StepFor(1.0);
    EXPECT_NEAR(glowing.GetLocalScale().x, 1.0f, 0.01f);

    stretched.SetActive(false);
    EXPECT_EQ(stretched.GetLocalScale().y, 1.0f);
}

TEST_F(MotionsOfTheInterface, WigglesShakeAndRest) {
    SceneObject& object = AddImage().GetObject();
    object.AddComponent<WiggleAnimation>();
    const auto isTurned = [&] { return Angle(object.GetRotation(), Quaternion::Identity()) > 0.1f; };
    EXPECT_TRUE(World::StepFor(0.35, isTurned));
    World::StepFor(0.6);
    EXPECT_FALSE(World::StepFor(2.2, isTurned)); // to the end of the wiggle, and the pause after it
    EXPECT_TRUE(World::StepFor(0.5, isTurned));
}

TEST_F(MotionsOfTheInterface, PulsesGrowAndFade) {
    RadialPulseAnimation& pulse = AddImage().GetObject().AddComponent<RadialPulseAnimation>();
    const auto getAlpha = [&] { return pulse.pulseImage->GetColor().a; };
    World::StepFor(0.2);
    EXPECT_GT(getAlpha(), 0.5f);
    World::StepFor(1.3);
    EXPECT_LT(getAlpha(), 0.1f);
    EXPECT_GT(pulse.GetObject().GetLocalScale().x, 2.4f);
    World::StepFor(0.2); // the pause
    EXPECT_EQ(getAlpha(), 0.0f);
    EXPECT_FLOAT_EQ(pulse.GetObject().GetLocalScale().x, 0.6f);
}

TEST_F(MotionsOfTheInterface, ButtonsPulseAndReturn) {
    SceneObject& object = AddImage().GetObject();
    ButtonScaleAnimation& pulse = object.AddComponent<ButtonScaleAnimation>();
    object.GetComponent<Image>()->SetColor(Color::White());
    World::Step();
    bool isOver = false;
    pulse.StartPulseAnimation();
    World::StepFor(0.3);
    pulse.StartPulseAnimation([&isOver] { isOver = true; }); // an impatient finger
    World::StepFor(1.5);
    EXPECT_NEAR(object.GetLocalScale().x, 1.1f, 0.01f);
    EXPECT_FALSE(isOver);
    EXPECT_TRUE(World::StepFor(0.6, [&] { return isOver; }));
    EXPECT_FLOAT_EQ(object.GetLocalScale().x, 1.0f);
    World::Step();
    EXPECT_FLOAT_EQ(object.GetComponent<Image>()->GetColor().g, 1.0f);
}

TEST_F(MotionsOfTheInterface, GroupsLeaveInTheOppositeOrder) {
    TweenBase::Elements elements = {{}}; // with a gap
    for (const float delay : {0.0f, 0.1f, 0.2f}) {
        UIElement& element = AddImage().GetObject().AddComponent<UIElement>();
        element.delay = delay;
        element.outDistance = 100.0f;
        elements.emplace_back(&element);
    }
    const auto getPlace = [&](std::size_t i) {
        return elements[i]->GetComponent<RectTransform>()->GetAnchoredPosition().x;
    };
    TweenBase::groupTransition(elements, transitionType::moveIn);
    World::StepFor(0.1);
    EXPECT_GT(getPlace(1), -60.0f);
    EXPECT_EQ(getPlace(3), -100.0f);
    EXPECT_TRUE(TweenBase::isTweening(elements));
    World::StepFor(0.5);
    EXPECT_EQ(getPlace(3), 0.0f);
    EXPECT_FALSE(TweenBase::isTweening(elements));

    TweenBase::groupTransition(elements, transitionType::moveOut);
    World::StepFor(0.08);
    EXPECT_EQ(getPlace(1), 0.0f);
    EXPECT_LT(getPlace(3), 0.0f);
    World::StepFor(0.5);
    EXPECT_EQ(getPlace(1), -100.0f);
    EXPECT_EQ(elements[1]->GetComponent<CanvasGroup>()->alpha, 0.0f);
}

TEST_F(MotionsOfTheInterface, IconsFlyIntoTheirCounter) {
    Image& counter = AddImage("Counter");
    counter.GetComponent<RectTransform>()->Place({1, 1}, {-50, -50}, {60, 60});
    SceneObject& sample = AddImage("Sample").GetObject();
    ItemsFlyingAnimation& flying = sample.AddComponent<ItemsFlyingAnimation>();
    flying.container = sample.GetComponent<RectTransform>();
    flying.spred = sample.GetComponent<RectTransform>();
    flying.itemIcon = &sample.AddChild("Icon").AddComponent<Image>();
    sample.SetActive(false);
    ItemsFlyManager& manager = canvas->AddChild("Manager").AddComponent<ItemsFlyManager>();
    manager._itemsFlyingAnimation = &flying;
    manager._itemsFlyTargets = {{ItemFlyIconType::Cash, &counter}};
    std::vector<std::string> events;
    manager.OnFirstItemReached.Add(
        [&](ItemFlyIconType type) { events.push_back("first " + std::string(ToText(type))); });
    manager.OnComplete.Add([&](ItemFlyIconType type) { events.push_back("all " + std::string(ToText(type))); });
    manager.OnError.Add([&](const std::string& message) { events.push_back(message); });
    const int objects = canvas->GetChildCount();

    manager.PlayFlyAnimation(ItemFlyIconType::Cash, {}, Color::White(), 10);
    EXPECT_EQ(canvas->GetComponentsInChildren<Image>().size(), 14u); // eleven icons, what holds them, two counters
    World::StepFor(1.4);
    EXPECT_TRUE(events.empty());
    World::StepFor(2.0);
    EXPECT_EQ(events, (std::vector<std::string>{"first Cash", "all Cash"}));
    EXPECT_EQ(canvas->GetChildCount(), objects);

    manager.PlayFlyAnimation(ItemFlyIconType::Cash, {}, Color::White(), 10);
    World::StepFor(2.0);
    manager.GetObject().SetActive(false); // its screen closes while they fly
    World::Step();
    EXPECT_EQ(canvas->GetChildCount(), objects);

    manager.PlayFlyAnimation(ItemFlyIconType::Gems, {}, Color::White(), 10);
    EXPECT_EQ(events.back(), "Not found target in the array!");
}
