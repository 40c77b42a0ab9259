/*
 * Finds the spot that somebody on foot can use and lets him use it. While checking is switched on,
 * Search asks FindNearest ten times a second and calls Reach when the answer changes. Reach takes
 * leave of the old spot and either offers the button for the new one or uses it at once. A click
 * arrives through UseCurrent, and both ways end in OnInteract. Enabling only subscribes to the
 * button; the search needs SetCheckingStatus.
 */
#include "game/facilities/foot/Interactor.h"

#include "game/facilities/foot/InteractionUI.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/focus/FocusArea.h"

#include <algorithm>

using namespace engine;

namespace facilities {

COMPONENT_CODE(Interactor)

void Interactor::WhenEnabled() {
    if (_interactUI) {
        _interactUI->OnInteract.Add(this, &Interactor::UseCurrent);
    }
}

void Interactor::WhenDisabled() {
    SetCheckingStatus(false);
    if (_interactUI) {
        _interactUI->OnInteract.Remove(this, &Interactor::UseCurrent);
        _interactUI->HideInteractButton();
    }
}

// --- The spots ---

void Interactor::RegisterInteractable(Ref<IInteractableV2> interactable) {
    if (!interactable) {
        foundation::GameDebug::LogError("Attempted to register NULL interactable!");
    } else if (std::ranges::count(_interactables, interactable) == 0) {
        // A spot is listed once, however often it is registered, so one call to unregister is
        // enough.
        _interactables.push_back(interactable);
    }
}

void Interactor::UnregisterInteractable(Ref<IInteractableV2> interactable) {
    if (!interactable) {
        foundation::GameDebug::LogError("Attempted to unregister NULL interactable!");
    }
    std::erase(_interactables, interactable);
}

void Interactor::Clear() {
    _interactables.clear();
    Referesh();
}

// --- The search ---

void Interactor::SetCheckingStatus(bool isOn) {
    // Asking twice doesn't start a second search, and a disabled component starts none.
    if (isOn && !_search && IsActiveAndEnabled()) {
        _search = StartRoutine(Search());
    } else if (!isOn && _search) {
        StopRoutine(_search);
        _search = nullptr;
    }
}

// So often that nobody presses a button for what he has just left behind.
Routine Interactor::Search() {
    constexpr double pause = 0.1; // seconds
    for (;;) {
        // No spot in reach counts as a change too, and leads to Reach with null. While the same
        // spot stays nearest nothing is called, so a button hidden by a click isn't shown again.
        if (const Ref<IInteractableV2> nearest = FindNearest(); nearest != _currentInteractable) {
            Reach(nearest);
        }
        co_await Seconds(pause);
    }
}

// What he looks at counts as up to a metre nearer, and what lies behind him as farther away: beside his bed stands the
// door of his bus.
Ref<IInteractableV2> Interactor::FindNearest() const {
    Ref<IInteractableV2> nearest;
    float least = infinity;
    for (const Ref<IInteractableV2>& spot : _interactables) {
        if (!spot || !spot->IsActive()) {
            continue;
        }
        const Vector3 way = spot->GetWorldPosition() - GetObject().GetPosition();
        const float distance = way.Length();
        // At 2 m a spot straight ahead feels like 1 m, and one behind like 3 m. Below 1 m the
        // divisor stays at 1, so the bonus shrinks with the distance and a distance of 0 divides
        // by nothing smaller.
        const float felt = distance - Dot(way, GetObject().GetForward()) / std::max(distance, 1.0f);
        // The radius is held against the true distance; the felt one only ranks the spots. Of two
        // that feel equal, the one registered first wins.
        if (distance < spot->GetRadius() && felt < least) {
            least = felt;
            nearest = spot;
        }
    }
    return nearest;
}

void Interactor::Reach(Ref<IInteractableV2> spot) {
    if (_currentInteractable) {
        if (_interactionResolver) {
            _interactionResolver->ResetLookAt();
        }
        _currentInteractable->MovedAway();
    }
    // Set before the new spot is told or used, so that whatever this sets off already finds it as
    // the current one.
    _currentInteractable = spot;
    if (!spot) {
        _interactUI->HideInteractButton();
        return;
    }
    spot->HasMovedInsideRadius();
    if (spot->NeedsIntearactionButton()) {
        _interactUI->SetButtonSprite(spot->GetButtonSprite());
        _interactUI->ShowInteractButton();
    } else {
        // The button may still be there from the spot before.
        _interactUI->HideInteractButton();
        OnInteract(spot);
    }
}

void Interactor::UseCurrent() {
    ui::FocusArea::Expect(); // he has asked for what opens now
    OnInteract(_currentInteractable);
}

void Interactor::OnInteract(Ref<IInteractableV2> interactable) {
    if (!interactable) {
        return;
    }
    if (const Ref<SceneObject> point = interactable->GetLookAtPoint()) {
        const Vector3 up = GetObject().GetUp();
        const Vector3 way = point->GetPosition() - GetObject().GetPosition();
        // Taking out the part of the way along his up axis lets him turn without tilting: {3, 1,
        // 4} becomes {3, 0, 4} when he stands upright.
        GetObject().SetRotation(Quaternion::LookRotation(way - up * Dot(way, up), up));
        if (_interactionResolver) {
            _interactionResolver->LookAt(*point);
        }
    }
    // The spot acts first; listeners of OnInteracted hear of it afterwards.
    interactable->Interact();
    OnInteracted.Raise(*interactable);
}

} // namespace facilities
