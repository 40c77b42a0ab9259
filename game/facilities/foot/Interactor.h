#pragma once
// Interactor: sits on somebody on foot. Ten times a second it looks which spot is in his reach, offers the nearest one
// on a button, and uses it when the player presses that.
//
//   interactor.RegisterInteractable(tea);
//   interactor.SetCheckingStatus(true);

#include "game/facilities/foot/IInteractableV2.h"

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <vector>

namespace facilities {

class InteractionUI;

// Aims somebody's head or a camera at what he uses.
class IInteractionResolver {
public:
    virtual void LookAt(engine::SceneObject& point) = 0;
    virtual void ResetLookAt() = 0;

protected:
    ~IInteractionResolver() = default;
};

class Interactor : public engine::Component {
    COMPONENT(Interactor, Component)

public:
    engine::Ref<InteractionUI> _interactUI;
    FIELDS(_interactUI)

    void RegisterInteractable(engine::Ref<IInteractableV2> interactable); // twice is as once
    void UnregisterInteractable(engine::Ref<IInteractableV2> interactable);
    void Clear();

    void SetCheckingStatus(bool isOn);
    void Referesh() { _currentInteractable = nullptr; } // what is near counts as newly reached
    void SetResolver(engine::Ref<IInteractionResolver> resolver) { _interactionResolver = resolver; }

    void OnInteract() { UseCurrent(); }
    void OnInteract(engine::Ref<IInteractableV2> interactable);
    engine::Event<IInteractableV2&> OnInteracted;

private:
    void UseCurrent();
    void WhenEnabled();
    void WhenDisabled();
    engine::Routine Search();
    engine::Ref<IInteractableV2> FindNearest() const;
    void Reach(engine::Ref<IInteractableV2> spot);

    std::vector<engine::Ref<IInteractableV2>> _interactables; // in the order in which they came
    engine::Ref<IInteractableV2> _currentInteractable;
    engine::Ref<IInteractionResolver> _interactionResolver;
    engine::RoutineRef _search;
};

} // namespace facilities
