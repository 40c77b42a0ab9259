/*
 * Turns accidents and crossed red lights into fines. Each event goes through ShowPenalty, which
 * books the amount with the ride's end and then, where fines are taken, starts the routine Show.
 * That routine reveals the reason first and the sum a second later, and hides the panel at the
 * end. There is one panel for all fines, so a new one takes the place of the one on show. Add
 * builds the panel and hands its parts to the controller.
 */
#include "game/gameflow/score/PlayerPenaltyController.h"

#include "engine/core/Format.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/vehicle/BusEvents.h"

using namespace engine;
using vehicle::BusEvents;

namespace gameflow {

COMPONENT_CODE(PlayerPenaltyController)

void PlayerPenaltyController::WhenStarted() {
    if (const Ref<GameManager> ride = GameManager::GetInstance()) {
        // The function reads the flag whenever it is called, so the screen gets the present state
        // of the panel and not that at the start.
        ride->screen->Add(RidePanel::Penalty, [this] { return _container->interactable; });
    }
}

void PlayerPenaltyController::WhenEnabled() {
    BusEvents::OnAccident.Add(this, &PlayerPenaltyController::CrashOccured);
    BusEvents::SignalRuleBraked.Add(this, &PlayerPenaltyController::SignalRuleBraked);
    Hide();
}

void PlayerPenaltyController::WhenDisabled() {
    BusEvents::OnAccident.Remove(this, &PlayerPenaltyController::CrashOccured);
    BusEvents::SignalRuleBraked.Remove(this, &PlayerPenaltyController::SignalRuleBraked);
}

void PlayerPenaltyController::ShowPenalty(Ref<CanvasGroup> card, int amount) {
    const Ref<GameManager> ride = GameManager::GetInstance();
    // A crash after the ride is completed neither adds to its fines nor shows a card.
    if (!ride || ride->GetState() == GameState::RideCompleted) {
        return;
    }
    ride->end->AddRidePenalty(amount);
    if (!RideEnd::TakesFines()) { // he is told what he hit, and no sum
        return;
    }
    // The old routine would otherwise run on and hide the new card too early. With the default
    // times, a crash at 0 s would hide everything at 3 s, although a red light at 2 s should stay
    // until 5 s.
    if (_crashCoroutine) {
        StopRoutine(_crashCoroutine);
    }
    // A stopped routine never reaches its own Hide, so its card and sum may still be showing.
    Hide();
    _crashCoroutine = StartRoutine(Show(card, amount));
}

// The panel is as high as what it says.
static void SetHeight(const CanvasGroup& panel, float height) {
    const Ref<RectTransform> rect = panel.GetComponent<RectTransform>();
    rect->SetSizeDelta({rect->GetSizeDelta().x, height});
}

Routine PlayerPenaltyController::Show(Ref<CanvasGroup> card, int amount) {
    // The heights follow from the lines that Add places: the first ends at 14 + 48 = 62 and the
    // sum at 70 + 48 = 118, each with 14 left below, which makes 76 and 132.
    SetHeight(*_container, 76.0f);
    _container->Show(true);
    card->Show(true);
    co_await Seconds(1);
    _cashDeductAmount->SetText(Format("- {0}", foundation::CashFormatUtility::ToCashFormat(amount)));
    SetHeight(*_container, 132.0f);
    _cashContainer->Show(true);
    ui::SoundManager::Play(ui::SoundType::moneydecrease);
    co_await Seconds(_notificationDuration);
    Hide();
}

void PlayerPenaltyController::Hide() {
    for (const Ref<CanvasGroup>& group : {_container, _crashContainer, _signalContainer, _cashContainer}) {
        group->Show(false);
    }
}

// --- Its look ---

static CanvasGroup& AddLine(SceneObject& panel, float y, ui::Icon icon, const char* words, Ref<Label>* text = nullptr) {
    SceneObject& line = panel.AddChild(words);
    line.AddComponent<RectTransform>().Place({0.5f, 1}, {0, y}, {320, 48});
    LinearLayout& row = ui::AddRow(line, 12.0f);
    row.alignment = ChildAlignment::MiddleCenter;
    row.GetComponent<RectTransform>()->Stretch();
    ui::AddIcon(row.GetObject(), icon, 38.0f, ui::colors::snow);
    Label& label = ui::AddLine(row.GetObject(), words, 31.0f, ui::colors::snow);
    // Asked for by the line of the sum, whose words Show sets for each fine.
    if (text) {
        *text = &label;
    }
    return line.AddComponent<CanvasGroup>();
}

PlayerPenaltyController& PlayerPenaltyController::Add(SceneObject& hud) {
    constexpr float margin = 40.0f;
    constexpr float belowBusCard = 410.0f;
    Image& panel = ui::AddPanel(hud, "Penalty", ui::PanelKind::Glass);
    panel.takesPointers = false;
    panel.SetColor(ui::colors::berry);
    panel.GetComponent<RectTransform>()->Place({1, 1}, {-margin, -belowBusCard}, {340, 0});
    SceneObject& object = panel.GetObject();
    PlayerPenaltyController& penalties = hud.AddComponent<PlayerPenaltyController>();
    penalties._container = &object.AddComponent<CanvasGroup>();
    // Both reasons lie at the same height, so no more than one of them may be shown at a time.
    penalties._crashContainer = &AddLine(object, -14, ui::Icon::Warning, "Crash");
    penalties._signalContainer = &AddLine(object, -14, ui::Icon::Warning, "Red light");
    penalties._cashContainer = &AddLine(object, -70, ui::Icon::Cash, "", &penalties._cashDeductAmount);
    return penalties;
}

} // namespace gameflow
