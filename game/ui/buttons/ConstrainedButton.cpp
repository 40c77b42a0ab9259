#include "game/ui/buttons/ConstrainedButton.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/time/SteadyClock.h"

#include <algorithm>

using namespace engine;
using foundation::SteadyClock;

namespace ui {

COMPONENT_CODE(ConstrainedButton)
COMPONENT_CODE(ConstraintButtonDetails)

int ConstrainedButton::GetRemainingAttempts() const { return StoredSettings::GetInt(GetRemainingAttemptsPrefName()); }

// Limits the wait if the clock was set back.
bool ConstrainedButton::TryGetRefreshTime(DateTime& refreshTime) const {
    if (!DateTime::TryParse(StoredSettings::GetText(GetRefreshEndTimePrefName()), refreshTime)) {
        return false;
    }
    refreshTime = refreshTime.ToUtc(); // older versions stored local time
    const DateTime latest = SteadyClock::GetUtcNow() + _refreshTimeSpan;
    if (refreshTime > latest) {
        refreshTime = latest;
        StoredSettings::SetText(GetRefreshEndTimePrefName(), latest.ToIsoText());
    }
    return true;
}

bool ConstrainedButton::HasRefreshTimeEnd() const {
    DateTime refreshTime;
    return !TryGetRefreshTime(refreshTime) || refreshTime <= SteadyClock::GetUtcNow();
}

void ConstrainedButton::WhenCreated() {
    if (!StoredSettings::HasKey(GetRefreshEndTimePrefName())) {
        StoredSettings::SetText(GetRefreshEndTimePrefName(), SteadyClock::GetUtcNow().AddMinutes(-1).ToIsoText());
    }
    if (!StoredSettings::HasKey(GetRemainingAttemptsPrefName())) {
        StoredSettings::SetInt(GetRemainingAttemptsPrefName(), _maxNoOfAttempts);
    }
}

void ConstrainedButton::WhenEnabled() {
    _buttonArray->AddListener(this, &ConstrainedButton::OnContrainedBtnClicked);
    UpdateStatus();
}

void ConstrainedButton::WhenDisabled() {
    _buttonArray->RemoveListener(this, &ConstrainedButton::OnContrainedBtnClicked);
}

void ConstrainedButton::UpdateStatus() {
    const bool isAvailable = HasRefreshTimeEnd();
    if (isAvailable && GetRemainingAttempts() == 0) {
        StoredSettings::SetInt(GetRemainingAttemptsPrefName(), _maxNoOfAttempts);
    }
    _buttonArray->SetInteractable(isAvailable);
    if (!isAvailable) {
        StopRoutine(_refreshTimerCoroutine);
        _refreshTimerCoroutine = StartRoutine(WaitForRefresh());
    }
    OnUpdateStatus.Raise();
}

void ConstrainedButton::OnContrainedBtnClicked() {
    const int remaining = std::max(GetRemainingAttempts() - 1, 0);
    if (remaining == 0) {
        StoredSettings::SetText(GetRefreshEndTimePrefName(), (SteadyClock::GetUtcNow() + _refreshTimeSpan).ToIsoText());
    }
    StoredSettings::SetInt(GetRemainingAttemptsPrefName(), remaining);
    StoredSettings::Save(); // so that nobody gets around it by ending the game
    UpdateStatus();
}

Routine ConstrainedButton::WaitForRefresh() {
    DateTime refreshTime;
    const bool hasRefreshTime = TryGetRefreshTime(refreshTime);
    while (hasRefreshTime && refreshTime > SteadyClock::GetUtcNow()) {
        OnRefreshTimerUpdate.Raise();
        co_await RealSeconds(1.0);
    }
    _refreshTimerCoroutine = {};
    UpdateStatus();
}

// --- ConstraintButtonDetails ---

void ConstraintButtonDetails::WhenEnabled() {
    ConstrainedButton& button = *GetComponent<ConstrainedButton>();
    button.OnUpdateStatus.Add(this, &ConstraintButtonDetails::ShowStatus);
    button.OnRefreshTimerUpdate.Add(this, &ConstraintButtonDetails::ShowTimer);
    ShowStatus(); // the button may have been there first
}

void ConstraintButtonDetails::WhenDisabled() {
    ConstrainedButton& button = *GetComponent<ConstrainedButton>();
    button.OnUpdateStatus.Remove(this, &ConstraintButtonDetails::ShowStatus);
    button.OnRefreshTimerUpdate.Remove(this, &ConstraintButtonDetails::ShowTimer);
}

void ConstraintButtonDetails::ShowStatus() {
    const ConstrainedButton& button = *GetComponent<ConstrainedButton>();
    const int remaining = button.GetRemainingAttempts();
    foundation::SetCanvasGroupStatus(_noOfAttemptsContainer, remaining != 0);
    if (_remainingAttempts) {
        _remainingAttempts->SetText(std::to_string(remaining));
    }
    if (_maxAttempts) {
        _maxAttempts->SetText(std::to_string(button.GetMaxNoOfAttempts()));
    }
    ShowTimer();
}

void ConstraintButtonDetails::ShowTimer() {
    DateTime refreshTime;
    if (!_refreshTimerText || !GetComponent<ConstrainedButton>()->TryGetRefreshTime(refreshTime)) {
        return;
    }
    const TimeSpan left = refreshTime - SteadyClock::GetUtcNow();
    foundation::SetCanvasGroupStatus(_refreshTimerContainer, left > TimeSpan());
    _refreshTimerText->SetText(FormatValue(left).Print(_refreshTimeFormat));
}

} // namespace ui
