#pragma once
// NPCBase: a passenger or bystander: his mind, his body, and how he is taken from his pool and put back.

#include "engine/navigation/NavAgent.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/structures/ObjectPool.h"
#include "game/people/mind/NPCBrainController.h"
#include "game/people/passengers/NPCElements.h"

namespace people {

class GPUAnimator;
class NPCBase;

using CharacterPool = foundation::ObjectPool<NPCBase>;

// A clip that a character has in place of the usual one.
struct AnimationOverrideData {
    std::string sourceClip;
    std::string overrideClip;
    float speed = 0.0f; // metres a second at which its feet stand still

    RECORD(AnimationOverrideData, sourceClip, overrideClip, speed)
};

class NPCBase : public NPCBrainController, public foundation::IPoolItem {
    COMPONENT(NPCBase, NPCBrainController)

public:
    Gender gender = Gender::None;
    float _walkSpeedMul = 0.9f;
    float _runSpeedMul = 0.9f;
    // One of each is drawn for each character.
    std::vector<AnimationOverrideData> _idleAnimations;
    std::vector<AnimationOverrideData> _walkAnimations;
    std::vector<AnimationOverrideData> _runAnimations;
    engine::Ref<engine::SceneObject> _leftHandHolder;
    engine::Ref<engine::SceneObject> _rightHandHolder;
    FIELDS(gender, _walkSpeedMul, _runSpeedMul, _idleAnimations, _walkAnimations, _runAnimations, _leftHandHolder,
           _rightHandHolder)

    std::weak_ptr<CharacterPool> ObjectPool; // that it goes back to; made at run time

    void InitializePoolItem() override;
    void Restore() override;
    void ReturnToPool();

    foundation::AIContext& CreateContext() override;
    engine::Ref<NPCBaseElement> GetBaseElement() const { return _baseElement.get(); }
    engine::Ref<GPUAnimator> GetAnimator() const { return _animator; }

    // Unseen, as inside a house, and in nobody's way.
    void Hide();
    void Show();

protected:
    NPCBase() = default;
    virtual void InitializeAIElements(foundation::AIContext& context);
    // What is played in place of the usual clips.
    virtual std::vector<AnimationOverrideData> DrawAnimations();

private:
    void SetShown(bool shown);
    void OnMove(float speed);

    engine::Ref<engine::NavAgent> _agent;
    engine::Ref<GPUAnimator> _animator;
    std::vector<engine::Ref<engine::MeshRenderer>> _renderers;
    std::shared_ptr<NPCBaseElement> _baseElement; // kept when it goes back to its pool

    static inline int _priorityCounter = 0;
};

} // namespace people
