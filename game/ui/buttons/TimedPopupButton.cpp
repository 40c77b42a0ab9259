#include "game/ui/buttons/TimedPopupButton.h"

#include "engine/core/Log.h"
#include "game/foundation/helpers/CanvasGroups.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(TimedPopupButton)

namespace {

constexpr float fadeSpeed = 4.0f; // of the alpha, a second
constexpr const char* noDescription = "_descriptionText is not assigned in inspector!";

} // namespace

Ref<CanvasGroup> TimedPopupButton::GetContainer() {
    if (!_container) {
        _container = GetComponent<CanvasGroup>();
    }
    return _container;
}

void TimedPopupButton::Open() {
    StopAllRoutines();
    GetContainer()->GetObject().SetActive(true); // it may be its own object, which runs the routines
    StartRoutine(foundation::CanvasGroupFadeIn(_container, fadeSpeed, true));
    StartRoutine(CloseLater());
}

Routine TimedPopupButton::CloseLater() {
    co_await RealSeconds(_duration); // also while the world is held
    co_await foundation::CanvasGroupFadeOut(_container, fadeSpeed, true);
}

// Its page was left: nothing would close it when that comes back.
void TimedPopupButton::WhenDisabled() {
    if (_container) {
        _container->Show(false);
    }
}

std::string TimedPopupButton::GetDescription() const {
    if (!_descriptionText) {
        Log::Error(noDescription);
        return {};
    }
    return _descriptionText->GetText();
}

void TimedPopupButton::SetDescription(std::string description) {
    if (!_descriptionText) {
        Log::Error(noDescription);
        return;
    }
    _descriptionText->SetText(std::move(description));
}

} // namespace ui
