/*
 * Shows one button for whatever spot is in reach and passes a click on it to the listeners of
 * OnInteract. Add builds it hidden; from then on its owner sets the sprite, and shows or hides it.
 * Each showing starts a short bounce that changes the button's scale, and at most one bounce is
 * kept running.
 */
#include "game/facilities/foot/InteractionUI.h"

#include "engine/core/Time.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/RideKeys.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(InteractionUI)

void InteractionUI::WhenStarted() { _interactButton->OnClicked.Add(this, &InteractionUI::HandleClicked); }

void InteractionUI::SetButtonSprite(Ref<Sprite> sprite) {
    const Ref<Sprite> shown = sprite ? sprite : defaultSprite;
    const std::optional<ui::Icon> icon = FromText<ui::Icon>(shown->name);
    _interactButtonImage->SetSprite(shown);
    // Icons with colours of their own get the snow tint; the others, and sprites whose name is no
    // icon, are inked.
    _interactButtonImage->SetColor(icon && ui::HasOwnColors(*icon) ? ui::colors::snow : ui::colors::ink);
}

void InteractionUI::ShowInteractButton() {
    canvasGroup->Show(true);
    // Otherwise two bounces would set the scale by turns.
    StopBounce();
    _bounce = StartRoutine(Bounce());
}

void InteractionUI::HideInteractButton() {
    StopBounce();
    canvasGroup->Show(false);
}

void InteractionUI::StopBounce() {
    if (_bounce) {
        StopRoutine(_bounce);
        _bounce = nullptr;
    }
}

Routine InteractionUI::Bounce() {
    constexpr float seconds = 0.35f;
    SceneObject& button = _interactButton->GetObject();
    for (float time = 0.0f; time < 1.0f; time += Time::GetDelta() / seconds) {
        // Grows from half size to full: a curve value of 0.5 gives 0.75. The clamp keeps a curve
        // that overshoots from making it larger than full size.
        button.SetLocalScale(Vector3::One() * (0.5f + 0.5f * Clamp01(showButtonScaleCurve.Evaluate(time))));
        co_await NextFrame();
    }
    // The loop ends without drawing a time of 1, so the full size is set here.
    button.SetLocalScale(Vector3::One());
}

void InteractionUI::HandleClicked() {
    OnInteract.Raise();
    HideInteractButton();
}

InteractionUI& InteractionUI::Add(SceneObject& screen) {
    SceneObject& object = screen.AddChild("Interaction");
    object.AddComponent<RectTransform>().Stretch();
    InteractionUI& interaction = object.AddComponent<InteractionUI>();
    interaction.canvasGroup = &object.AddComponent<CanvasGroup>();
    interaction.defaultSprite = ui::GetIcon(ui::Icon::Info);
    constexpr float size = 150.0f;
    Button& button = ui::AddIconButton(object, ui::Icon::Info, ui::ButtonKind::Primary, size);
    button.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 120}, {size, size});
    interaction._interactButton = &button;
    // The icon is looked up as the last child, so this has to come before the key cap is added to
    // the button.
    interaction._interactButtonImage =
        button.GetObject().GetChild(button.GetObject().GetChildCount() - 1).GetComponent<Image>();
    ui::AnswerKeys(button, ui::RideKey::UseOnFoot).isAnswer = true;
    ui::AddEdgeKeyCap(button.GetObject(), ui::RideKey::UseOnFoot);
    interaction.canvasGroup->Show(false);
    return interaction;
}

} // namespace facilities
