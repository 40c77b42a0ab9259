#pragma once
// EndScreenControllerV2: the results of a ride, one after the other: the way, the money, the experience, the stars. At
// the end the player takes his pay, once or doubled for an advertisement.
//
//   GetScreenController(rideScreens)->UpdateScreen(screens::rideEnd, ScreenParameter::OpenExclusive().SetData(input));
//
// It only shows. RideRewards hears through channels what the player takes, and gives it to him.

#include "engine/animation/Tween.h"
#include "engine/ui/Controls.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/gameflow/end/EndScreenInput.h"
#include "game/ui/ride/Amounts.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"
#include "game/ui/sounds/SoundManager.h"

#include <functional>
#include <vector>

namespace services {
class WatchAdButtonArray;
}

namespace ui {

namespace screens {
inline constexpr ScreenName rideEnd{"End Screen"};
}

} // namespace ui

namespace gameflow {

// The ride's table of screens.
void RegisterEndScreens();

// Seconds, where nothing else is said. Counts take at least as long as their sound.
struct EndScreenAnimationSettings {
    float startDelay = 1.0f; // until the first count
    float stepInterval = 0.15f;
    float countDuration = 0.5f;
    float moneyPunchScale = 0.15f;
    float moneyPunchDuration = 0.25f;
    std::int64_t moneyHapticMilliseconds = 25;
    float doubleCashPulseScale = 0.06f;
    float doubleCashPulseDuration = 0.6f;
    float rideCalloutFadeDuration = 0.25f;
    int maxRideCallouts = 2;
    float masterLevelDuration = 0.35f;
    float tapToSkipFadeDuration = 0.5f;
    float skipTimeScale = 100.0f; // times faster
    float starPopStagger = 0.14f;
    float starPopDuration = 0.22f;
    float tripRatingStartDelay = 0.35f;
    float feedbackCardAppearDuration = 0.3f;
    float feedbackCardStagger = 0.45f;
    RECORD(EndScreenAnimationSettings, startDelay, stepInterval, countDuration, moneyPunchScale, moneyPunchDuration,
           moneyHapticMilliseconds, doubleCashPulseScale, doubleCashPulseDuration, rideCalloutFadeDuration,
           maxRideCallouts, masterLevelDuration, tapToSkipFadeDuration, skipTimeScale, starPopStagger, starPopDuration,
           tripRatingStartDelay, feedbackCardAppearDuration, feedbackCardStagger)
};

// What a passenger says, on glass.
struct FeedbackCard {
    engine::Ref<engine::CanvasGroup> card;
    engine::Ref<engine::Label> name;
    engine::Ref<engine::Label> quote;
    engine::Ref<ui::StarRow> stars;
    RECORD(FeedbackCard, card, name, quote, stars)
};

// One panel that slides in.
struct EndScreenPanelIntro {
    engine::Ref<engine::RectTransform> target;
    engine::Vector2 offset; // from where
    float delay = 0.0f;
    float duration = 0.45f;
    RECORD(EndScreenPanelIntro, target, offset, delay, duration)
};

class EndScreenControllerV2 : public ui::CanvasScreen {
    COMPONENT(EndScreenControllerV2, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    // Begins anew each time.
    void Open(const EndScreenInput& input);
    // The rest goes by in a moment.
    void SkipEndScreen();

    Ref<foundation::GameEventSO> OnEndScreenOpend; // the experience is due
    Ref<foundation::GameEvent_EndScreenAnimationRewardData> OnContinueButtonClicked;
    Ref<foundation::GameEvent_EndScreenAnimationRewardData> OnDoubleCashRewarded;

    EndScreenAnimationSettings _animationSettings;
    std::vector<EndScreenPanelIntro> _panelIntros;

    Ref<engine::Label> _titleTxt;
    Ref<engine::Label> _sourceDestinationTxt;
    Ref<engine::Label> distanceTraveled;
    Ref<engine::Label> totalTimeConsumed;
    Ref<engine::Label> _totalPassengersTxt;
    Ref<engine::Label> _rideCalloutsText;
    Ref<ui::StarRow> starFillBar;
    Ref<engine::RectTransform> paper; // with the money
    Ref<engine::Label> reputationValue;

    std::vector<FeedbackCard> _feedbackCards;

    Ref<engine::Label> _tripIncomeTxt;
    Ref<engine::Label> _extraIncomeName;
    Ref<engine::Label> _extraIncomeTxt;
    Ref<engine::Label> totalExpenses;
    Ref<engine::Label> totalPenalty;
    Ref<engine::Label> totalAmount;

    Ref<engine::Label> curretMasterLevel;
    Ref<engine::Label> _xpCount;
    Ref<ui::PreviewBar> masterLevelSlider;

    Ref<engine::Button> continueButton;
    Ref<engine::Label> _totalAmountTextOnButton;
    Ref<services::WatchAdButtonArray> doublexButton;
    Ref<engine::Label> _doubleCashText;
    Ref<engine::Button> _tapToSkipButton;
    Ref<engine::CanvasGroup> _tapToSkipCanvasGroup;

    FIELDS(OnEndScreenOpend, OnContinueButtonClicked, OnDoubleCashRewarded, _animationSettings, _panelIntros, _titleTxt,
           _sourceDestinationTxt, distanceTraveled, totalTimeConsumed, _totalPassengersTxt, _rideCalloutsText,
           starFillBar, paper, reputationValue, _feedbackCards, _tripIncomeTxt, _extraIncomeName, _extraIncomeTxt,
           totalExpenses, totalPenalty, totalAmount, curretMasterLevel, _xpCount, masterLevelSlider, continueButton,
           _totalAmountTextOnButton, doublexButton, _doubleCashText, _tapToSkipButton, _tapToSkipCanvasGroup)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnOpenCompleted() override;

private:
    void FitPaper(); // on wide screens it is lower, as nothing may lie under the counters
    void ResetTexts();
    void ShowLevel(int experience);
    void SetSkipPrompt(bool isShown);
    engine::Routine EndSkipPrompt();

    // Each adds its steps to the sequence.
    void AddPanelIntros();
    void AddTripStats();
    void AddExperience();
    void AddMoneyLadder();
    void AddAmount(engine::Label& text, int amount, ui::SoundType sound);
    void AddCount(std::int64_t goal, ui::SoundType sound, std::function<void(std::int64_t)> show);
    void AddOpinions();
    void AddFinalButtons();
    void AddLanding(engine::Sequence& steps, engine::Label& text);
    void AddStars(engine::Sequence& steps);
    void AddRideCallouts(engine::Sequence& steps);
    void AddReviews(engine::Sequence& steps);
    engine::Routine ShowOtherReviews();
    std::vector<std::string> GetRideCallouts() const;

    bool TryChoose();
    void OnContinueButtonCicked();
    void OnDoubleButtonClicked();
    std::shared_ptr<EndScreenAnimationRewardData> MakeRewardData() const;

    EndScreenInput _endScreenInput;
    bool _hasInput = false;
    bool _continueHandled = false;
    bool _hasSkipped = false;
    std::vector<engine::Vector2> _panelHomes;
    Ref<engine::Sequence> sequence;
    engine::RoutineRef _otherReviews;
    engine::RoutineRef _skipPromptEnd;
};

} // namespace gameflow
