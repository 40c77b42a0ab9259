#pragma once
// RandomAnimationPlayer: keeps somebody busy who only belongs to a place: one thing after the other, in no order.
//
//   GPUAnimator& guest = Figures::Add(object, Figure::Clerk);
//   object.AddComponent<RandomAnimationPlayer>().clipList = {animations::eating, animations::talk};

#include "engine/core/Random.h"
#include "game/people/crowd/GPUAnimator.h"

namespace people {

class RandomAnimationPlayer : public engine::Component {
    COMPONENT(RandomAnimationPlayer, Component)

public:
    using RequiredComponents = engine::ComponentList<GPUAnimator>;

    std::vector<int> clipList; // switches of the animator, see Figures.h
    float shortest = 6.0f;     // seconds for each
    float longest = 16.0f;
    FIELDS(clipList, shortest, longest)

private:
    void WhenStarted();
    void EachFrame();
    void PlayAnimationAtIndex(int index);

    engine::Random _random; // his own
    engine::Ref<GPUAnimator> _animator;
    int _currentIndex = -1;
    float _left = 0.0f; // seconds
};

} // namespace people
