#pragma once
// AIContext: what one agent knows. Its state lies in elements, one of each type, which its actions and considerations
// find by that type:
//
//   context.Set(std::make_shared<QueueElement>(context));
//   const Ref<QueueElement> queue = context.TryGet<QueueElement>();

#include "engine/core/Enum.h"
#include "engine/scene/SceneObject.h"

#include <memory>
#include <vector>

namespace foundation {

class AIContext;

// How near the player an agent is: the farther, the less often it thinks.
GAME_ENUM(AILodBand, int, Near, Mid, Far)

// A piece of an agent's state: its movement, its place in a queue, its trip.
class IAIElement : public engine::Object {
public:
    virtual void Update(float deltaTime) = 0;
    virtual void Reset() = 0;
};

class AbstractAIElement : public IAIElement {
public:
    explicit AbstractAIElement(AIContext& context) : _context(&context) {}

    AIContext& GetCtx() const { return *_context; }
    void Update(float /*deltaTime*/) override {}
    void Reset() override {}

private:
    engine::Ref<AIContext> _context;
};

class AIContext : public engine::Object {
public:
    explicit AIContext(engine::SceneObject& self) : _self(&self) {}

    float decisionInterval = 0.25f; // seconds
    double nextDecisionTime = 0.0;  // on the game's clock
    AILodBand LodBand = AILodBand::Near;
    // An action clears it when it starts and sets it when it is finished. Until then nothing else is done; after that
    // it starts anew when it wins again.
    bool CanSwitchAction = true;

    engine::SceneObject& GetSelf() const { return *_self; }
    engine::Vector3 GetPosition() const { return _self->GetPosition(); }

    // Seconds that the last update covered.
    float GetDeltaTime() const { return _deltaTime; }

    // Under the type that it is handed over as, in place of the one there. None is ignored.
    template <class T>
    void Set(std::shared_ptr<T> element) {
        SetElement(&typeKey<T>, element, element.get());
    }

    // None when there is no element under this very type.
    template <class T>
    engine::Ref<T> TryGet() const {
        const Element* found = Find(&typeKey<T>);
        return found ? engine::Ref<T>(static_cast<T*>(found->typed), found->element->GetId()) : nullptr;
    }

    // Updates all elements, in the order in which they came.
    void Update(float deltaTime);
    // Resets all elements and lets them go. Does nothing when they aren't to be reset.
    void ClearAIElements(bool reset);

    // An action has finished: the next decision comes an interval sooner.
    void ResetDecisionTime() { nextDecisionTime -= decisionInterval; }

private:
    struct Element {
        const void* type;
        std::shared_ptr<IAIElement> element;
        void* typed; // the same, as the type that it is kept under
    };

    template <class T>
    static inline const char typeKey = 0; // its address stands for the type

    void SetElement(const void* type, std::shared_ptr<IAIElement> element, void* typed);
    const Element* Find(const void* type) const;

    engine::Ref<engine::SceneObject> _self;
    float _deltaTime = 0.0f;
    std::vector<Element> _data;
};

} // namespace foundation
