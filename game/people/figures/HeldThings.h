#pragma once
// HeldThings: what somebody has in his right hand only while he needs it: a phone, a glass of tea, a pot, a cloth. It
// also gives people what they carry along: a bag, a basket.

#include "game/people/figures/Figures.h"

#include <vector>

namespace people {

struct HeldThing {
    std::vector<std::string> clips; // while one of these is played
    engine::Ref<engine::SceneObject> object;
    RECORD(HeldThing, clips, object)
};

class HeldThings : public engine::Component {
    COMPONENT(HeldThings, Component)

public:
    using RequiredComponents = engine::ComponentList<GPUAnimator>;

    std::vector<HeldThing> things;
    std::vector<engine::Ref<engine::SceneObject>> hanging; // straight down, whatever the hand does
    FIELDS(things, hanging)

    // A phone, and what these pastimes need, which are switches of `animations`. For templates, too.
    static void Give(engine::SceneObject& person, Figure figure,
                     const std::vector<int>& pastimes = {animations::eating});

    // Also a bag, a can of milk or an umbrella in the left hand now and then, unless the figure has something there. A
    // clerk has his briefcase.
    static void AddShopping(engine::SceneObject& person, Figure figure);

    // On the back, all the time.
    static void AddBasket(engine::SceneObject& person);

    static engine::SceneObject& PlaceTea(engine::SceneObject& hand);

private:
    void WhenCreated() { _animator = GetComponent<GPUAnimator>(); }
    void EachLateFrame();

    engine::Ref<GPUAnimator> _animator;
};

} // namespace people
