#include "game/people/voices/PassengerVoiceSystem.h"

#include "engine/core/Time.h"
#include "game/vehicle/BusController.h"

namespace people {

using engine::Routine;
using engine::Time;
using vehicle::BusEvents;
using vehicle::ZELAreaType;

COMPONENT_CODE(PassengerVoiceSystem)

void PassengerVoiceSystem::Initialize(vehicle::BusController& bus) {
    _busController = &bus;
    _random.Seed(engine::Random::Shared().GetState().words[0]);
    _randomConvoLimit = _random.Range(1, 3);
    _hasPlayedHighwayRandomConversationThisTrip = false;
    _lastReactionTimes.clear();
    DrawChatTimer();
}

void PassengerVoiceSystem::WhenEnabled() {
    BusEvents::OnAccident.Add(this, &PassengerVoiceSystem::TriggerAccident);
    BusEvents::OnSuddenBrake.Add(this, &PassengerVoiceSystem::TriggerBrake);
    BusEvents::OnOverspeed.Add(this, &PassengerVoiceSystem::TriggerOnOverSpeed);
    BusEvents::OnIndicatorWrong.Add(this, &PassengerVoiceSystem::TriggerIndicatorWrong);
    BusEvents::OnIndicatorMissed.Add(this, &PassengerVoiceSystem::TriggerIndicatorMissed);
    BusEvents::OnSpeedMaintained.Add(this, &PassengerVoiceSystem::PraiseSmoothRide);
    BusEvents::OnAreaChanged.Add(this, &PassengerVoiceSystem::OnBusAreaChanged);
}

void PassengerVoiceSystem::WhenDisabled() {
    BusEvents::OnAccident.Remove(this, &PassengerVoiceSystem::TriggerAccident);
    BusEvents::OnSuddenBrake.Remove(this, &PassengerVoiceSystem::TriggerBrake);
    BusEvents::OnOverspeed.Remove(this, &PassengerVoiceSystem::TriggerOnOverSpeed);
    BusEvents::OnIndicatorWrong.Remove(this, &PassengerVoiceSystem::TriggerIndicatorWrong);
    BusEvents::OnIndicatorMissed.Remove(this, &PassengerVoiceSystem::TriggerIndicatorMissed);
    BusEvents::OnSpeedMaintained.Remove(this, &PassengerVoiceSystem::PraiseSmoothRide);
    BusEvents::OnAreaChanged.Remove(this, &PassengerVoiceSystem::OnBusAreaChanged);
    CutShort(_reaction);
    ForceStopConversation();
}

// --- One line ---

Routine PassengerVoiceSystem::Play(const DialogueLine* line) {
    float seconds = _defaultWaitDuration;
    if (line->audioClip && audioSource) {
        audioSource->Stop();
        audioSource->clip = line->audioClip;
        audioSource->volume = line->audioVolume;
        audioSource->Play();
        seconds = line->audioClip->GetLength();
    }
    OnDialogueTriggered.Raise(line->subtitleText, seconds);
    co_await engine::Seconds(seconds + line->delayAfterLine);
}

void PassengerVoiceSystem::CutShort(engine::RoutineRef& speaking) {
    if (!speaking) {
        return;
    }
    StopRoutine(speaking);
    speaking = nullptr;
    if (audioSource) {
        audioSource->Stop();
    }
    OnDialogueCleared.Raise();
}

// --- Reactions ---

bool PassengerVoiceSystem::CanTriggerReaction() const {
    return IsEnabled && reactionPack && _busController && _busController->IsThereAnyPassenger();
}

void PassengerVoiceSystem::React(const DialogueLines& lines, int priority) {
    if (CanTriggerReaction()) {
        InterruptWithReaction(ReactionPack::GetRandomReaction(lines, _random), priority, true);
    }
}

void PassengerVoiceSystem::PraiseSmoothRide() {
    const std::string key = "SMOOTH_RIDE";
    if (CanTriggerReaction() && CanPlayReaction(key, _praiseCooldown) &&
        InterruptWithReaction(ReactionPack::GetRandomReaction(reactionPack->smoothRideReactions, _random), 10, false)) {
        MarkReactionPlayed(key);
    }
}

bool PassengerVoiceSystem::InterruptWithReaction(const DialogueLine* line, int priority,
                                                 bool mayInterruptConversation) {
    if (!line || (_reaction && priority <= _currentReactionPriority) ||
        (_activeConversation && !mayInterruptConversation)) {
        return false;
    }
    CutShort(_conversation);
    CutShort(_reaction);
    _currentReactionPriority = priority;
    _reaction = StartRoutine(PlayReactionRoutine(line));
    return true;
}

Routine PassengerVoiceSystem::PlayReactionRoutine(const DialogueLine* line) {
    co_await Play(line);
    if (_activeConversation) {
        const PassengerGender speaker = _activeConversation->lines[_currentLineIndex].gender;
        if (const DialogueLine* filler = reactionPack->GetFillerWord(speaker, _random)) {
            _currentReactionPriority = 0;
            co_await Play(filler);
        }
    }
    if (_activeConversation) { // still
        _conversation = StartRoutine(PlayConversationRoutine());
    }
}

bool PassengerVoiceSystem::CanPlayReaction(const std::string& key, float cooldown) const {
    const auto last = _lastReactionTimes.find(key);
    return last == _lastReactionTimes.end() || Time::GetNow() - last->second >= cooldown;
}

void PassengerVoiceSystem::MarkReactionPlayed(const std::string& key) { _lastReactionTimes[key] = Time::GetNow(); }

// --- Conversations ---

void PassengerVoiceSystem::OnBusAreaChanged(ZELAreaType area) {
    if (area != std::exchange(currentBusState, area)) {
        ForceStopConversation();
        DrawChatTimer();
    }
}

bool PassengerVoiceSystem::CanAllowChatter() const {
    return currentBusState == ZELAreaType::Highway && !_hasPlayedHighwayRandomConversationThisTrip &&
           CanTriggerReaction();
}

void PassengerVoiceSystem::EachFrame() {
    if (!CanAllowChatter()) {
        return;
    }
    _chatTimer -= Time::GetDelta();
    if (_chatTimer <= 0.0f && !_reaction && !_activeConversation) {
        PickAndPlayConversation();
        DrawChatTimer();
    }
}

void PassengerVoiceSystem::PickAndPlayConversation() {
    _activeConversation = reactionPack->GetRandomHighwayConversation(_random);
    if (!_activeConversation) {
        return;
    }
    _currentLineIndex = 0;
    _hasPlayedHighwayRandomConversationThisTrip = reactionPack->GetNumberOfConvosPlayed() >= _randomConvoLimit;
    _conversation = StartRoutine(PlayConversationRoutine());
}

Routine PassengerVoiceSystem::PlayConversationRoutine() {
    co_await engine::Seconds(1);
    for (; _currentLineIndex < _activeConversation->lines.size(); ++_currentLineIndex) {
        co_await Play(&_activeConversation->lines[_currentLineIndex]);
    }
    _activeConversation = nullptr;
    co_await engine::Seconds(_delayAfterConvoEnd);
}

void PassengerVoiceSystem::ForceStopConversation() {
    CutShort(_conversation);
    _activeConversation = nullptr;
}

} // namespace people
