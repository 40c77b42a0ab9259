#include "game/services/ads/AdBreakUI.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/foundation/PersistentService.h"
#include "game/ui/popups/Dialog.h"

#include <algorithm>

using namespace engine;

namespace services {

COMPONENT_CODE(AdBreakUI)

Ref<AdBreakUI> AdBreakUI::Get() {
    static Ref<AdBreakUI> instance;
    if (!instance) {
        instance = &foundation::MakePersistentService<AdBreakUI>("[AdBreakUI]");
    }
    return instance;
}

void AdBreakUI::WhenCreated() {
    GetObject().GetOrAddComponent<Canvas>().order = 1990; // below the advertisement
    SceneObject& card = GetObject().AddChild("Card");
    card.AddComponent<RectTransform>().Stretch();
    _canvasGroup = &card.AddComponent<CanvasGroup>();
    const ui::Dialog dialog = ui::AddDialog(card, 640.0f);
    dialog.title.SetText("Ad Break");
    _countdownText = &ui::AddDialogMessage(dialog.window);
    _canvasGroup->Show(false);
}

void AdBreakUI::UpdateCountdownText(float seconds) const {
    _countdownText->SetText(Format(_countdownFormat, std::max(CeilToInt(seconds), 0)));
}

Routine AdBreakUI::ShowAndWait() {
    _canvasGroup->Show(true);
    for (float left = _displaySeconds; left > 0.0f; left -= Time::GetUnscaledDelta()) {
        UpdateCountdownText(left);
        co_await NextFrame();
    }
    UpdateCountdownText(0.0f);
}

void AdBreakUI::Hide() { _canvasGroup->Show(false); }

} // namespace services
