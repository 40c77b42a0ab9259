// What somebody on foot finds within his reach.

#include "engine/World.h"
#include "engine/scene/Scene.h"
#include "game/facilities/foot/BaseInteraction.h"
#include "game/facilities/foot/InteractionUI.h"
#include "game/facilities/foot/Interactor.h"

#include <gtest/gtest.h>

using namespace engine;

namespace facilities {
namespace {

class Spot : public Component, public IInteractableV2 {
    COMPONENT(Spot, Component)

public:
    static inline std::string log;
    bool needsButton = true;
    bool isActive = true;

    Ref<SceneObject> GetLookAtPoint() const override { return nullptr; }
    Vector3 GetWorldPosition() const override { return GetObject().GetPosition(); }
    bool NeedsIntearactionButton() const override { return needsButton; }
    Ref<Sprite> GetButtonSprite() const override { return nullptr; }
    void Interact() override { log += "uses " + GetObject().GetName() + " "; }
    void MovedAway() override { log += "leaves " + GetObject().GetName() + " "; }
    void HasMovedInsideRadius() override { log += "finds " + GetObject().GetName() + " "; }
    float GetRadius() const override { return 2.0f; }
    bool IsActive() const override { return isActive; }
};

COMPONENT_CODE(Spot)

TEST(Interactor, OffersTheNearestSpotAndUsesItOnce) {
    Scene& scene = Scenes::GetActive();
    SceneObject& canvas = scene.AddObject("Canvas");
    canvas.AddComponent<Canvas>();
    SceneObject& walker = scene.AddObject("Walker");
    Interactor& interactor = walker.AddComponent<Interactor>();
    walker.SetPosition({-50, 0, 0});
    interactor.SetEnabled(false);
    interactor._interactUI = &InteractionUI::Add(canvas);
    interactor.SetEnabled(true);
    const auto add = [&](const char* name, float x) -> Spot& {
        SceneObject& object = scene.AddObject(name);
        object.SetPosition({x, 0, 0});
        Spot& spot = object.AddComponent<Spot>();
        interactor.RegisterInteractable(&spot);
        interactor.RegisterInteractable(&spot);
        return spot;
    };
    add("tea", 0);
    add("rice", 2);
    add("gate", 10).needsButton = false;
    add("closed", 20).isActive = false;
    World::Step();
    interactor.SetCheckingStatus(true);

    struct Case {
        float x;
        bool presses;
        const char* expected;
    };
    for (const Case& each : {Case{1.0f, false, "finds tea "}, // as near as the other, but first
                             {1.5f, true, "leaves tea finds rice uses rice "},
                             {4.0f, true, "leaves rice "}, // at the end of its reach
                             {10.0f, false, "finds gate uses gate "},
                             {11.0f, false, ""},
                             {20.0f, true, "leaves gate "}}) {
        Spot::log.clear();
        walker.SetPosition({each.x, 0, 0});
        World::StepFor(1.1);
        if (each.presses && interactor._interactUI->canvasGroup->interactable) {
            interactor._interactUI->_interactButton->Click();
        }
        EXPECT_EQ(Spot::log, each.expected) << "at " << each.x;
    }
    Spot::log.clear();
    walker.SetPose({1.2f, 0, 0}, Quaternion::Euler(0, -90, 0)); // he looks at the tea, behind him is the rice
    World::StepFor(0.5);
    EXPECT_EQ(Spot::log, "finds tea ");
    World::Clear();
}

} // namespace
} // namespace facilities
