#include "game/gameflow/end/EndScreenControllerV2.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/ui/UiTweens.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/MinutesText.h"
#include "game/gameflow/end/RideReport.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/services/platform/Haptics.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <cmath>
#include <deque>

using namespace engine;
using career::LevelSystemSO;
using foundation::CashFormatUtility;
using foundation::ToMinutesText;
using ui::SoundManager;
using ui::SoundType;

namespace gameflow {

COMPONENT_CODE(EndScreenControllerV2)

static std::string ToCash(std::int64_t amount) { return CashFormatUtility::ToCashFormat(static_cast<double>(amount)); }

static bool IsAtTop(const LevelSystemSO& levels) { return levels.GetCurrentGameLevel() >= levels.GetMaxLevel(); }

// --- Opening ---

void EndScreenControllerV2::OnInit() {
    CanvasScreen::OnInit();
    _tapToSkipButton->OnClicked.Add(this, &EndScreenControllerV2::SkipEndScreen);
    continueButton->OnClicked.Add(this, &EndScreenControllerV2::OnContinueButtonCicked);
    doublexButton->AddListener(this, &EndScreenControllerV2::OnDoubleButtonClicked);
    for (const EndScreenPanelIntro& intro : _panelIntros) {
        _panelHomes.push_back(intro.target->GetAnchoredPosition());
    }
}

void EndScreenControllerV2::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    for (std::size_t i = 0; i < _panelIntros.size(); ++i) {
        RectTransform& panel = *_panelIntros[i].target;
        Tweens::KillOf(panel);
        panel.SetAnchoredPosition(_panelHomes[i] + _panelIntros[i].offset);
        panel.GetObject().GetOrAddComponent<CanvasGroup>().alpha = 0.0f;
    }
    const auto input = GetScreenController()->TryGetCustomScreenData<EndScreenInput>(screenId);
    _hasInput = input.has_value();
    if (_hasInput) {
        _endScreenInput = *input;
        ResetTexts();
    }
}

void EndScreenControllerV2::OnOpenCompleted() {
    CanvasScreen::OnOpenCompleted();
    if (_hasInput) {
        Open(_endScreenInput);
    }
}

void EndScreenControllerV2::Open(const EndScreenInput& input) {
    if (sequence) {
        sequence->Kill();
    }
    StopRoutine(_otherReviews);
    StopRoutine(_skipPromptEnd);
    _endScreenInput = input;
    _continueHandled = false;
    _hasSkipped = false;
    FitPaper();
    ResetTexts();
    sequence = &Sequence::Create(this);
    AddPanelIntros();
    sequence->AppendInterval(_animationSettings.startDelay);
    AddTripStats();
    AddMoneyLadder();
    AddExperience();
    AddOpinions();
    AddFinalButtons();
}

void EndScreenControllerV2::ResetTexts() {
    const EndScreenInput& ride = _endScreenInput;
    _titleTxt->SetText("Welcome to " + ride.destinationPoint);
    _sourceDestinationTxt->SetText(ride.startingPoint + " – " + ride.destinationPoint);
    distanceTraveled->SetText("0 km");
    totalTimeConsumed->SetText(ToMinutesText(0));
    _totalPassengersTxt->SetText(std::to_string(ride.passengerCount) +
                                 (ride.passengerCount == 1 ? " passenger" : " passengers"));
    for (const Ref<Label>& text : {_tripIncomeTxt, _extraIncomeTxt, totalExpenses, totalPenalty, totalAmount}) {
        text->SetText("0");
        text->GetObject().SetLocalScale(Vector3::One());
    }
    _extraIncomeName->SetText(ride.GetGift() > 0 ? "Gift for your start" : "Extra income");
    reputationValue->GetObject().GetParent()->SetActive(false);
    starFillBar->SetStars(0.0f);
    _rideCalloutsText->SetText("");
    for (const FeedbackCard& card : _feedbackCards) {
        card.card->alpha = 0.0f;
    }
    ShowLevel(LevelSystemSO::Get().GetCurrentExp());
    if (ride.rewardSkillPoints <= 0 && !IsAtTop(LevelSystemSO::Get())) {
        masterLevelSlider->GetObject().SetActive(false);
        _xpCount->SetText("Contracts bring XP");
    }

    const int pay = ride.GetRemainingCash();
    _totalAmountTextOnButton->SetText("Collect " + ToCash(std::max(pay, 0)));
    _doubleCashText->SetText("Double it: " + ToCash(2 * std::max(pay, 0)));
    continueButton->GetObject().SetActive(false);
    doublexButton->GetObject().SetActive(false);
    SetSkipPrompt(true);
}

void EndScreenControllerV2::ShowLevel(int experience) {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    curretMasterLevel->SetText("Master Level " + std::to_string(levels.GetCurrentGameLevel()));
    _xpCount->SetText(IsAtTop(levels) ? "Max Level Reached"
                                      : Format("{0}/{1}XP", experience, levels.GetCurrentLevelXP()));
    masterLevelSlider->GetObject().SetActive(!IsAtTop(levels)); // his words need its room
    const float share = levels.GetCurrentFillAmount();
    masterLevelSlider->SetShares(share, share);
}

// --- Skipping ---

void EndScreenControllerV2::SetSkipPrompt(bool isShown) {
    Tweens::KillOf(*_tapToSkipCanvasGroup);
    _tapToSkipCanvasGroup->GetObject().SetActive(isShown);
    _tapToSkipCanvasGroup->Show(isShown);
    _tapToSkipButton->SetInteractable(isShown);
    _tapToSkipButton->GetObject().SetActive(isShown);
    if (isShown) {
        FadeTo(*_tapToSkipCanvasGroup, 0.25f, _animationSettings.tapToSkipFadeDuration)
            .SetLoops(-1, LoopKind::PingPong);
    }
}

void EndScreenControllerV2::SkipEndScreen() {
    ReportEndScreen("SkipClicked");
    SetSkipPrompt(false);
    _hasSkipped = true;
    if (sequence) {
        sequence->SetTimeScale(_animationSettings.skipTimeScale);
    }
}

// There is nothing left to skip, but the first press of who has only looked on still does no more than continue.
Routine EndScreenControllerV2::EndSkipPrompt() {
    _tapToSkipButton->GetObject().SetActive(false);
    co_await Until([] { return !ui::FocusArea::AwaitsPress(); });
    SetSkipPrompt(false);
}

// --- The sequence ---

void EndScreenControllerV2::AddPanelIntros() {
    for (std::size_t i = 0; i < _panelIntros.size(); ++i) {
        const EndScreenPanelIntro& intro = _panelIntros[i];
        sequence->Insert(intro.delay,
                         AnchoredMoveTo(*intro.target, _panelHomes[i], intro.duration).SetEase(Ease::OutCubic));
        sequence->Insert(intro.delay, FadeTo(*intro.target->GetComponent<CanvasGroup>(), 1.0f, 0.7f * intro.duration));
    }
}

void EndScreenControllerV2::AddCount(std::int64_t goal, SoundType sound, std::function<void(std::int64_t)> show) {
    const float seconds = std::max(_animationSettings.countDuration, SoundManager::GetLength(sound));
    sequence->AppendCallback([sound] { SoundManager::Play(sound); });
    sequence->Append(Count(this, 0, goal, std::move(show), seconds).SetEase(Ease::OutCubic));
}

void EndScreenControllerV2::AddTripStats() {
    if (_endScreenInput.totalDistance >= 1000.0f) {
        AddCount(static_cast<std::int64_t>(_endScreenInput.totalDistance / 1000.0f), SoundType::XPincrease,
                 [this](std::int64_t km) { distanceTraveled->SetText(std::to_string(km) + " km"); });
        sequence->AppendInterval(_animationSettings.stepInterval);
    }
    AddCount(std::llround(_endScreenInput.totalTimeSpan.GetTotalSeconds() / 60.0), SoundType::XPincrease,
             [this](std::int64_t minutes) { totalTimeConsumed->SetText(ToMinutesText(minutes)); });
    sequence->AppendInterval(_animationSettings.stepInterval);
}

void EndScreenControllerV2::AddLanding(Sequence& steps, Label& text) {
    steps.AppendCallback([this, &text] {
        text.GetObject().SetLocalScale(Vector3::One());
        PunchScale(text.GetObject(), Vector3::One() * _animationSettings.moneyPunchScale,
                   _animationSettings.moneyPunchDuration, 6, 0.6f);
        services::Haptics::LightTap(_animationSettings.moneyHapticMilliseconds, 120);
    });
}

void EndScreenControllerV2::AddAmount(Label& text, int amount, SoundType sound) {
    if (amount <= 0) {
        return;
    }
    const std::string sign = sound == SoundType::moneydecrease ? "-" : "";
    AddCount(amount, sound,
             [&text, sign](std::int64_t shown) { text.SetText((shown > 0 ? sign : "") + ToCash(shown)); });
    AddLanding(*sequence, text);
    sequence->AppendInterval(_animationSettings.stepInterval);
}

void EndScreenControllerV2::AddMoneyLadder() {
    const EndScreenInput& ride = _endScreenInput;
    const int gift = ride.GetGift();
    AddAmount(*_tripIncomeTxt, static_cast<int>(ride.levelCashReward) - gift, SoundType::moneyincrease);
    AddAmount(*_extraIncomeTxt, static_cast<int>(ride.extraIncome) + gift, SoundType::moneyincrease);
    AddAmount(*totalExpenses, ride.GetTotalExpenses(), SoundType::moneydecrease);
    AddAmount(*totalPenalty, static_cast<int>(ride.TotalPenaltyPaid), SoundType::moneydecrease);
    AddAmount(*totalAmount, ride.GetRemainingCash(), SoundType::moneyincrease);
}

void EndScreenControllerV2::AddExperience() {
    sequence->AppendCallback([this] { OnEndScreenOpend->RaiseEvent(); });
    const LevelSystemSO& levels = LevelSystemSO::Get();
    const int gained = _endScreenInput.rewardSkillPoints;
    if (gained <= 0 || IsAtTop(levels)) {
        return;
    }
    const int before = levels.GetCurrentExp();
    const int needed = levels.GetCurrentLevelXP();
    const float start = levels.GetCurrentFillAmount();
    const float end = std::min(static_cast<float>(before + gained) / static_cast<float>(std::max(needed, 1)), 1.0f);
    masterLevelSlider->SetShares(start, end);
    sequence->Append(Count(
        this, 0, gained,
        [=, this](std::int64_t shown) {
            const float share = static_cast<float>(shown) / static_cast<float>(gained);
            masterLevelSlider->SetShares(std::lerp(start, end, share), end);
            _xpCount->SetText(Format("{0}/{1}XP", before + shown, needed));
        },
        _animationSettings.masterLevelDuration));
    sequence->AppendCallback([this] { ShowLevel(LevelSystemSO::Get().GetCurrentExp()); }); // it may be a new one
}

// While the money is counted: who has seen what he gets has read them, too, and waits for nothing more.
void EndScreenControllerV2::AddOpinions() {
    Sequence& opinions = Sequence::Create(this);
    AddStars(opinions);
    AddRideCallouts(opinions);
    AddReviews(opinions);
    sequence->Insert(_animationSettings.startDelay, opinions);
}

void EndScreenControllerV2::AddStars(Sequence& steps) {
    const float rating = std::clamp(_endScreenInput.reputation, 0.0f, 5.0f);
    steps.AppendInterval(_animationSettings.tripRatingStartDelay);
    for (float star = 0.0f; star < rating; ++star) {
        const float filled = std::min(rating, star + 1.0f);
        steps.AppendCallback([this, filled] {
            reputationValue->SetText(Format("{0:F1} rating", filled));
            reputationValue->GetObject().GetParent()->SetActive(true);
        });
        steps.Append(TweenValue(
            this, [this] { return starFillBar->GetStars(); }, [this](float stars) { starFillBar->SetStars(stars); },
            filled, _animationSettings.starPopDuration));
        steps.Join(
            PunchScale(starFillBar->GetObject(), Vector3::One() * 0.08f, _animationSettings.starPopDuration, 6, 0.6f));
        steps.AppendInterval(_animationSettings.starPopStagger);
    }
}

std::vector<std::string> EndScreenControllerV2::GetRideCallouts() const {
    const EndScreenInput& ride = _endScreenInput;
    std::vector<std::string> callouts;
    const auto add = [&](bool isEarned, const char* words) {
        if (isEarned && std::ssize(callouts) < _animationSettings.maxRideCallouts) {
            callouts.emplace_back(words);
        }
    };
    add(ride.reputation >= 4.95f, "5-star ride");
    add(ride.noOfCollisions <= 0.0f, "No collisions");
    add(ride.isOnTime, "On time");
    add(ride.TotalPenaltyPaid <= 0.0f, "No penalties");
    return callouts;
}

void EndScreenControllerV2::AddRideCallouts(Sequence& steps) {
    std::string line;
    for (const std::string& callout : GetRideCallouts()) {
        line += (line.empty() ? "" : "   •   ") + callout;
    }
    if (line.empty() || _endScreenInput.isTutorial) {
        return;
    }
    steps.AppendCallback([this, line] {
        _rideCalloutsText->SetText(line);
        SoundManager::Play(SoundType::XPincrease);
    });
    AddLanding(steps, *_rideCalloutsText);
}

static void Write(const FeedbackCard& card, const PassengerReview& review) {
    card.name->SetText(review.name);
    card.quote->SetText(review.quote);
    card.stars->SetStars(review.stars);
}

// The first to speak and the last: in a mixed report that is a praise and a complaint.
void EndScreenControllerV2::AddReviews(Sequence& steps) {
    const std::vector<PassengerReview>& reviews = _endScreenInput.reviews;
    const std::size_t shown = std::min(reviews.size(), _feedbackCards.size());
    for (std::size_t i = 0; i < shown; ++i) {
        const PassengerReview& review = i + 1 == shown ? reviews.back() : reviews[i];
        const FeedbackCard& card = _feedbackCards[i];
        Write(card, review);
        SceneObject& object = card.card->GetObject();
        object.SetLocalScale(Vector3::One() * 0.8f);
        steps.Append(FadeTo(*card.card, 1.0f, _animationSettings.feedbackCardAppearDuration));
        steps.Join(
            ScaleTo(object, Vector3::One(), _animationSettings.feedbackCardAppearDuration).SetEase(Ease::OutCubic));
        steps.AppendInterval(_animationSettings.feedbackCardStagger);
    }
}

// Those who found no card take turns with those who did.
Routine EndScreenControllerV2::ShowOtherReviews() {
    constexpr double readingTime = 4.0; // seconds
    const std::vector<PassengerReview> reviews = _endScreenInput.reviews;
    if (reviews.size() <= _feedbackCards.size()) {
        co_return;
    }
    std::deque<PassengerReview> waiting(reviews.begin() + 1, reviews.end() - 1);
    std::vector<PassengerReview> shown = {reviews.front(), reviews.back()};
    for (std::size_t turn = 0;; turn = (turn + 1) % shown.size()) {
        co_await RealSeconds(readingTime);
        const FeedbackCard& card = _feedbackCards[turn];
        FadeTo(*card.card, 0.0f, _animationSettings.feedbackCardAppearDuration);
        co_await RealSeconds(_animationSettings.feedbackCardAppearDuration);
        waiting.push_back(std::exchange(shown[turn], waiting.front()));
        waiting.pop_front();
        Write(card, shown[turn]);
        FadeTo(*card.card, 1.0f, _animationSettings.feedbackCardAppearDuration);
    }
}

void EndScreenControllerV2::AddFinalButtons() {
    sequence->AppendCallback([this] {
        _otherReviews = StartRoutine(ShowOtherReviews());
        const EndScreenInput& ride = _endScreenInput;
        const bool canDouble = ride.showDoubleRewardCashAD && !ride.isOnline && !ride.isTutorial;
        continueButton->GetObject().SetActive(true);
        const bool hasChoice = canDouble && ride.GetRemainingCash() > 0;
        doublexButton->GetObject().SetActive(hasChoice);
        if (hasChoice) { // whoever still presses or taps to hurry the counting would choose by it
            ui::FocusArea::InterruptByChoice(!_hasSkipped);
        }
        _skipPromptEnd = StartRoutine(EndSkipPrompt());
        SceneObject& button = doublexButton->GetObject();
        Tweens::KillOf(button);
        button.SetLocalScale(Vector3::One());
        ScaleTo(button, Vector3::One() * (1.0f + _animationSettings.doubleCashPulseScale),
                _animationSettings.doubleCashPulseDuration)
            .SetEase(Ease::InOutSine)
            .SetLoops(-1, LoopKind::PingPong);
    });
}

// --- What the player takes ---

std::shared_ptr<EndScreenAnimationRewardData> EndScreenControllerV2::MakeRewardData() const {
    return std::make_shared<EndScreenAnimationRewardData>(_endScreenInput.GetRewardData());
}

// Once, and either way: a later press on the other button would only show an advertisement.
bool EndScreenControllerV2::TryChoose() {
    doublexButton->GetObject().SetActive(false);
    return !std::exchange(_continueHandled, true);
}

void EndScreenControllerV2::OnContinueButtonCicked() {
    if (TryChoose()) {
        OnContinueButtonClicked->RaiseEvent(MakeRewardData());
    }
}

void EndScreenControllerV2::OnDoubleButtonClicked() {
    if (TryChoose()) {
        _totalAmountTextOnButton->SetText("Collect " + ToCash(2 * std::max(_endScreenInput.GetRemainingCash(), 0)));
        OnDoubleCashRewarded->RaiseEvent(MakeRewardData());
    }
}

} // namespace gameflow
