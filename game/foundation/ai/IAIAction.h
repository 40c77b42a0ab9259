#pragma once
// IAIAction: something that an agent can do, as to sit down or to overtake. Its definition says how much it is worth
// at the moment.

#include "game/foundation/ai/UtilityActionDefinition.h"

namespace foundation {

class IAIAction {
public:
    virtual bool IsEnabled() const = 0;
    virtual engine::Ref<UtilityActionDefinition> GetActionDefinition() const = 0;

    virtual void Initialize(AIContext& context) = 0;
    // False when it can't be done now.
    virtual bool StartAction(AIContext& context) = 0;
    virtual void UpdateAction(AIContext& context) = 0;
    virtual void StopAction(AIContext& context) = 0;

protected:
    ~IAIAction() = default;
};

} // namespace foundation
