#pragma once
// ConstrainedButton: a button that can be pressed only so often, and then not before some time has gone by. Both are
// kept on the device: a restart doesn't give the presses back. ConstraintButtonDetails: shows what is left of them, or
// the time.
//
// The time begins with the last press. Presses that are left stay for as long as it takes.

#include "engine/core/DateTime.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/foundation/time/TimeClass.h"
#include "game/ui/buttons/ButtonArray.h"

#include <string>

namespace ui {

class ConstrainedButton : public engine::Component {
    COMPONENT(ConstrainedButton, Component)

public:
    engine::Ref<IButtonArray> _buttonArray;
    std::string _storedSettingName; // buttons with the same name share their presses
    int _maxNoOfAttempts = 0;
    foundation::SerializableTimeSpan _refreshTimeSpan;

    FIELDS(_buttonArray, _storedSettingName, _maxNoOfAttempts, _refreshTimeSpan)

    engine::Event<> OnUpdateStatus;
    engine::Event<> OnRefreshTimerUpdate; // each second while it waits

    engine::Ref<IButtonArray> GetBtnArray() const { return _buttonArray; }
    int GetMaxNoOfAttempts() const { return _maxNoOfAttempts; }
    int GetRemainingAttempts() const;
    bool TryGetRefreshTime(engine::DateTime& refreshTime) const;
    bool HasRefreshTimeEnd() const; // also when there is none that can be read

    void UpdateStatus();
    // What a press counts as.
    void OnContrainedBtnClicked();

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    engine::Routine WaitForRefresh();

    std::string GetRemainingAttemptsPrefName() const { return "PREF_REMAINING_ATTEMPT_FOR_" + _storedSettingName; }
    std::string GetRefreshEndTimePrefName() const { return "PREF_REFRESH_TIME_FOR_" + _storedSettingName; }

    engine::RoutineRef _refreshTimerCoroutine;
};

// Beside the button. All of its parts may be missing.
class ConstraintButtonDetails : public engine::Component {
    COMPONENT(ConstraintButtonDetails, Component)

public:
    using RequiredComponents = engine::ComponentList<ConstrainedButton>;

    engine::Ref<engine::CanvasGroup> _noOfAttemptsContainer;
    engine::Ref<engine::CanvasGroup> _refreshTimerContainer;
    engine::Ref<engine::Label> _remainingAttempts;
    engine::Ref<engine::Label> _maxAttempts;
    engine::Ref<engine::Label> _refreshTimerText;
    std::string _refreshTimeFormat = "hh\\:mm\\:ss";

    FIELDS(_noOfAttemptsContainer, _refreshTimerContainer, _remainingAttempts, _maxAttempts, _refreshTimerText,
           _refreshTimeFormat)

private:
    void WhenEnabled();
    void WhenDisabled();
    void ShowStatus();
    void ShowTimer();
};

} // namespace ui
