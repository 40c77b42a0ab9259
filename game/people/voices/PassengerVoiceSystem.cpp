/*
 * Lets the passengers of a bus speak: short reactions to the driving, the cabin and their needs,
 * and longer conversations on the highway and at rest stops. Bus events and timers ticked in each
 * frame ask for a line, and InterruptWithReaction decides by priority whether it may be said. Both
 * kinds go through Play and share one audio source, so a reaction cuts a conversation short, and
 * its routine afterwards takes the conversation up again. _activeConversation and
 * _currentLineIndex outlive the cut for that purpose. Initialize must hand over the bus first,
 * since CanTriggerReaction refuses without one.
 */
#include "game/people/voices/PassengerVoiceSystem.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/cabin/AmenitiesSystem.h"
#include "game/people/passengers/PassengerNeeds.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

namespace people {

using engine::Routine;
using engine::Time;
using vehicle::AmenityType;
using vehicle::BusEvents;
using vehicle::CabinTemperatureStatus;
using vehicle::ZELAreaType;

COMPONENT_CODE(PassengerVoiceSystem)

static std::string GetAmenityReactionKey(const Amenities& amenity, AmenityReactionCondition condition) {
    // One key for each pair of amenity and condition, so that being switched on and being missed
    // cool down separately.
    return engine::Format("AMENITY_{0}_{1}", engine::ToText(amenity.amenityDefinition->amenityType),
                          engine::ToText(condition));
}

void PassengerVoiceSystem::Initialize(vehicle::BusController& bus) {
    _busController = &bus;
    // Reads the shared generator's state without drawing from it, so the shared sequence isn't
    // moved on.
    _random.Seed(engine::Random::Shared().GetState().words[0]);
    _randomConvoLimit = _random.Range(1, 3);
    _hasPlayedHighwayRandomConversationThisTrip = false;
    _lastReactionTimes.clear();
    DrawChatTimer();
    DrawComplaintTimer();
}

// WhenDisabled mirrors this list. A handler added here must be removed there with the same method,
// or the event goes on calling a disabled component.
void PassengerVoiceSystem::WhenEnabled() {
    BusEvents::OnAccident.Add(this, &PassengerVoiceSystem::TriggerAccident);
    BusEvents::OnSuddenBrake.Add(this, &PassengerVoiceSystem::TriggerBrake);
    BusEvents::OnOffRoad.Add(this, &PassengerVoiceSystem::TriggerOffRoad);
    BusEvents::OnOverspeed.Add(this, &PassengerVoiceSystem::TriggerOnOverSpeed);
    BusEvents::OnIndicatorWrong.Add(this, &PassengerVoiceSystem::TriggerIndicatorWrong);
    BusEvents::OnIndicatorMissed.Add(this, &PassengerVoiceSystem::TriggerIndicatorMissed);
    BusEvents::OnSpeedMaintained.Add(this, &PassengerVoiceSystem::PraiseSmoothRide);
    BusEvents::OnAreaChanged.Add(this, &PassengerVoiceSystem::OnBusAreaChanged);
    BusEvents::OnScenarioTriggered.Add(this, &PassengerVoiceSystem::TriggerScenarioChat);
    BusEvents::OnAmenityStatusUpdated.Add(this, &PassengerVoiceSystem::HandleAmenityStatusUpdated);
    BusEvents::OnCabinTemperatureStatusChanged.Add(this, &PassengerVoiceSystem::HandleCabinTemperatureChanged);
    BusEvents::OnCabinTooHot.Add(this, &PassengerVoiceSystem::ComplainOfHeat);
    BusEvents::OnCabinTooCold.Add(this, &PassengerVoiceSystem::ComplainOfCold);
    BusEvents::OnWeatherChanged.Add(this, &PassengerVoiceSystem::HandleWeatherChanged);
}

void PassengerVoiceSystem::WhenDisabled() {
    BusEvents::OnAccident.Remove(this, &PassengerVoiceSystem::TriggerAccident);
    BusEvents::OnSuddenBrake.Remove(this, &PassengerVoiceSystem::TriggerBrake);
    BusEvents::OnOffRoad.Remove(this, &PassengerVoiceSystem::TriggerOffRoad);
    BusEvents::OnOverspeed.Remove(this, &PassengerVoiceSystem::TriggerOnOverSpeed);
    BusEvents::OnIndicatorWrong.Remove(this, &PassengerVoiceSystem::TriggerIndicatorWrong);
    BusEvents::OnIndicatorMissed.Remove(this, &PassengerVoiceSystem::TriggerIndicatorMissed);
    BusEvents::OnSpeedMaintained.Remove(this, &PassengerVoiceSystem::PraiseSmoothRide);
    BusEvents::OnAreaChanged.Remove(this, &PassengerVoiceSystem::OnBusAreaChanged);
    BusEvents::OnScenarioTriggered.Remove(this, &PassengerVoiceSystem::TriggerScenarioChat);
    BusEvents::OnAmenityStatusUpdated.Remove(this, &PassengerVoiceSystem::HandleAmenityStatusUpdated);
    BusEvents::OnCabinTemperatureStatusChanged.Remove(this, &PassengerVoiceSystem::HandleCabinTemperatureChanged);
    BusEvents::OnCabinTooHot.Remove(this, &PassengerVoiceSystem::ComplainOfHeat);
    BusEvents::OnCabinTooCold.Remove(this, &PassengerVoiceSystem::ComplainOfCold);
    BusEvents::OnWeatherChanged.Remove(this, &PassengerVoiceSystem::HandleWeatherChanged);
    // Both have to go: a reaction left running would start the conversation again at its end.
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
    foundation::GameDebug::Log("[Passengers] " + line->subtitleText);
    // Listeners get the speaking time without the pause. A clip of 3 s with a delay of 0.5 s is
    // announced as 3 s, and the routine goes on after 3.5 s. Without a clip or a source the
    // default duration stands in.
    OnDialogueTriggered.Raise(line->subtitleText, seconds);
    co_await engine::Seconds(seconds + line->delayAfterLine);
}

// Takes the caller's own reference, to empty it. One that is empty already must return early: the
// audio source is shared, and going on would silence the other routine's line.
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
    // Whoever gets true may use the pack and the bus without a further test.
    return IsEnabled && reactionPack && _busController && _busController->IsThereAnyPassenger();
}

void PassengerVoiceSystem::React(const DialogueLines& lines, int priority) {
    if (CanTriggerReaction()) {
        InterruptWithReaction(lines, priority, true);
    }
}

static const std::string smoothRide = "SMOOTH_RIDE";

// For a while nobody praises him after it.
void PassengerVoiceSystem::TriggerAccident() {
    React(reactionPack->accidentReactions, 100);
    // Marked even if the reaction was refused: the accident counts, not the words.
    MarkReactionPlayed(smoothRide);
}

void PassengerVoiceSystem::PraiseSmoothRide() {
    // The mark comes only after the praise was really begun, so a refused one doesn't use up the
    // cooldown. It doesn't break into a conversation.
    if (CanTriggerReaction() && CanPlayReaction(smoothRide, _praiseCooldown) &&
        InterruptWithReaction(reactionPack->smoothRideReactions, 10, false)) {
        MarkReactionPlayed(smoothRide);
    }
}

// Nobody draws a line before he may speak: what wasn't said would have had its turn.
bool PassengerVoiceSystem::InterruptWithReaction(const DialogueLines& lines, int priority,
                                                 bool mayInterruptConversation) {
    // An equal priority doesn't interrupt: during a reaction of 55 another 55 is refused and 100
    // gets through. The stored priority means something only while _reaction is set.
    if ((_reaction && priority <= _currentReactionPriority) || (_activeConversation && !mayInterruptConversation)) {
        return false;
    }
    const DialogueLine* line = reactionPack->GetRandomReaction(lines, _random);
    if (!line) {
        return false;
    }
    // Stops the routine but leaves _activeConversation, so that the new reaction can resume it.
    // This also holds when one reaction replaces another that should have resumed it.
    CutShort(_conversation);
    CutShort(_reaction);
    _currentReactionPriority = priority;
    _reaction = StartRoutine(PlayReactionRoutine(line));
    return true;
}

Routine PassengerVoiceSystem::PlayReactionRoutine(const DialogueLine* line) {
    co_await Play(line);
    // The index moves on only after a line is finished, so it still names the line that was cut
    // off; its speaker says the filler and then the line from its beginning. If the cut fell into
    // the pause after the last line, there is no speaker and no filler.
    if (_activeConversation && _currentLineIndex < _activeConversation->lines.size()) {
        const PassengerGender speaker = _activeConversation->lines[_currentLineIndex].gender;
        if (const DialogueLine* filler = reactionPack->GetFillerWord(speaker, _random)) {
            // Any reaction with a priority above 0 may break into a filler.
            _currentReactionPriority = 0;
            co_await Play(filler);
        }
    }
    // An area change during the reaction may have dropped it meanwhile.
    if (_activeConversation) { // still
        _conversation = StartRoutine(PlayConversationRoutine());
    }
}

bool PassengerVoiceSystem::CanPlayReaction(const std::string& key, float cooldown) const {
    const auto last = _lastReactionTimes.find(key);
    return last == _lastReactionTimes.end() || Time::GetNow() - last->second >= cooldown;
}

void PassengerVoiceSystem::MarkReactionPlayed(const std::string& key) { _lastReactionTimes[key] = Time::GetNow(); }

// --- The cabin ---

// At a rest stop people finish what they are talking about.
bool PassengerVoiceSystem::Tell(const std::string& key, const DialogueLines& lines, int priority, float cooldown) {
    const bool mayInterrupt = currentBusState != ZELAreaType::RestStop;
    // InterruptWithReaction comes last because it starts the line; the cooldown must have been
    // tested by then. The key is marked only after success, so a refused line may be tried again
    // at once.
    if (!CanTriggerReaction() || !CanPlayReaction(key, cooldown) ||
        !InterruptWithReaction(lines, priority, mayInterrupt)) {
        return false;
    }
    MarkReactionPlayed(key);
    return true;
}

void PassengerVoiceSystem::HandleCabinTemperatureChanged(CabinTemperatureStatus status) {
    // Stored even if nobody says anything, since the choice of amenity reactions reads it too.
    const CabinTemperatureStatus before = std::exchange(_currentCabinStatus, status);
    switch (status) {
    // TooCold and Cold share their lines but not their key, so a cabin that gets still colder is
    // complained of at once, and 55 breaks into the 35 of the milder complaint. Hot and TooHot
    // work alike.
    case CabinTemperatureStatus::TooCold:
        Tell("TEMP_TOO_COLD", reactionPack->cabinTooColdReactions, 55, _temperatureComplaintCooldown);
        break;
    case CabinTemperatureStatus::Cold:
        Tell("TEMP_COLD", reactionPack->cabinTooColdReactions, 35, _temperatureComplaintCooldown);
        break;
    case CabinTemperatureStatus::Hot:
        Tell("TEMP_HOT", reactionPack->cabinTooHotReactions, 35, _temperatureComplaintCooldown);
        break;
    case CabinTemperatureStatus::TooHot:
        Tell("TEMP_TOO_HOT", reactionPack->cabinTooHotReactions, 55, _temperatureComplaintCooldown);
        break;
    case CabinTemperatureStatus::Normal:
        // Praise is for relief, judged by the last step alone: Hot to Normal is praised, but Hot
        // to Warm to Normal isn't.
        if (before != CabinTemperatureStatus::Warm && before != CabinTemperatureStatus::None) {
            Tell("TEMP_NORMAL", reactionPack->perfectTemperatureReactions, 10, _temperatureNormalPraiseCooldown);
        }
        break;
    case CabinTemperatureStatus::Warm:
    case CabinTemperatureStatus::None:
        break;
    }
}

const AmenityReaction* PassengerVoiceSystem::FindAmenityReaction(const Amenities& amenity,
                                                                 AmenityReactionCondition condition) const {
    // If the best reaction is still cooling down the answer is null; a second best isn't looked
    // for.
    const AmenityReaction* reaction =
        amenity.amenityDefinition->GetBestReaction(condition, {currentBusState, _currentWeather, _currentCabinStatus});
    return reaction && CanPlayReaction(GetAmenityReactionKey(amenity, condition), reaction->cooldown) ? reaction
                                                                                                      : nullptr;
}

void PassengerVoiceSystem::ReactToAmenity(const Amenities& amenity, const AmenityReaction& reaction) {
    Tell(GetAmenityReactionKey(amenity, reaction.condition), reaction.dialogueLines, reaction.priority,
         reaction.cooldown);
}

void PassengerVoiceSystem::HandleAmenityStatusUpdated(AmenityType type, bool isOn) {
    const Amenities* amenity = _amenitiesSystem ? _amenitiesSystem->TryGetAmenity(type) : nullptr;
    if (!amenity) {
        return;
    }
    const auto condition = isOn ? AmenityReactionCondition::TurnedOn : AmenityReactionCondition::TurnedOff;
    if (const AmenityReaction* reaction = FindAmenityReaction(*amenity, condition)) {
        ReactToAmenity(*amenity, *reaction);
    }
}

// What the driver could do better with what the bus has.
AmenityReactionCondition PassengerVoiceSystem::DetermineDesiredCondition(const Amenities& amenity) const {
    const CabinTemperatureStatus status = _currentCabinStatus;
    switch (amenity.amenityDefinition->amenityType) {
    case AmenityType::AC:
        if (amenity.isOn) {
            return status == CabinTemperatureStatus::Cold || status == CabinTemperatureStatus::TooCold
                       ? AmenityReactionCondition::Overused
                       : AmenityReactionCondition::None;
        }
        return status == CabinTemperatureStatus::Hot || status == CabinTemperatureStatus::TooHot
                   ? AmenityReactionCondition::DesiredButOff
                   : AmenityReactionCondition::None;
    case AmenityType::MobileChargingPort:
    case AmenityType::WiFi:
        // These two are missed only on the highway, whereas the AC above goes by the temperature
        // in whatever area.
        return !amenity.isOn && currentBusState == ZELAreaType::Highway ? AmenityReactionCondition::DesiredButOff
                                                                        : AmenityReactionCondition::None;
    default:
        return AmenityReactionCondition::None;
    }
}

// Needs _amenitiesSystem, which TickComplaints tests. The result says whether there was a
// complaint, not whether it was spoken; in either case TellNeeds then stays silent.
bool PassengerVoiceSystem::TriggerHighestPriorityAmenityReaction() {
    const Amenities* worst = nullptr;
    const AmenityReaction* complaint = nullptr;
    for (const Amenities& amenity : _amenitiesSystem->GetAmenities()) {
        const AmenityReactionCondition condition = DetermineDesiredCondition(amenity);
        if (condition == AmenityReactionCondition::None ||
            !_amenitiesSystem->IsAmenityBought(amenity.amenityDefinition->amenityType)) {
            continue;
        }
        const AmenityReaction* reaction = FindAmenityReaction(amenity, condition);
        // Among equals the first stays: priorities 20, 40, 40 give the second amenity. Those
        // cooling down came back as null and leave room for lesser ones.
        if (reaction && (!complaint || reaction->priority > complaint->priority)) {
            worst = &amenity;
            complaint = reaction;
        }
    }
    if (complaint) {
        ReactToAmenity(*worst, *complaint);
    }
    return complaint != nullptr;
}

// Passengers with a toilet aboard need no stop for it, and nobody asks for one where there is none, as in towns.
void PassengerVoiceSystem::TellNeeds() {
    if (currentBusState != ZELAreaType::Highway) {
        return;
    }
    const PassengerNeeds needs = PassengerNeeds::Measure(*_busController->busPassengerBridge);
    const bool hasToilet = _amenitiesSystem && _amenitiesSystem->IsAmenityBought(AmenityType::Toilet);
    // Tell stands in the condition on purpose: if the wish for a stop is still cooling down,
    // hunger gets its turn; once it is spoken, nothing else is asked for.
    if (needs.restroom >= _urgentStop && !hasToilet && Tell("NEED_STOP", reactionPack->needStopReactions, 30)) {
        return;
    }
    if (needs.hunger >= _urgentHunger) {
        Tell("NEED_FOOD", reactionPack->hungryReactions, 25);
    }
}

void PassengerVoiceSystem::DrawComplaintTimer() {
    _complaintTimer = _random.Range(_minTimeBetweenAmenityComplaints, _maxTimeBetweenAmenityComplaints);
}

void PassengerVoiceSystem::TickComplaints() {
    // Drawn anew in each such frame, so that after leaving the area a whole interval passes before
    // the first complaint.
    if (currentBusState == ZELAreaType::None || currentBusState == ZELAreaType::BusStand ||
        currentBusState == ZELAreaType::RestStop || !CanTriggerReaction()) {
        DrawComplaintTimer();
        return;
    }
    _complaintTimer -= Time::GetDelta();
    // During a reaction the timer stays below zero, and the complaint is due as soon as the
    // reaction has ended.
    if (_complaintTimer > 0.0f || _reaction) {
        return;
    }
    DrawComplaintTimer();
    // The chance is in percent. The timer has been drawn already, so a lost throw waits a whole
    // interval: with 40, about two due times in five lead to a complaint. Needs are told only if
    // no amenity is complained of.
    if (_random.Range(0.0f, 100.0f) <= _amenityComplaintChance &&
        !(_amenitiesSystem && TriggerHighestPriorityAmenityReaction())) {
        TellNeeds();
    }
}

// --- Conversations ---

void PassengerVoiceSystem::OnBusAreaChanged(ZELAreaType area) {
    // Stores the new area and compares it with the old one, so a repeated report of the same area
    // doesn't break off a conversation.
    if (area != std::exchange(currentBusState, area)) {
        ForceStopConversation();
        DrawChatTimer();
        if (area == ZELAreaType::RestStop) {
            _chatTimer = _restStopChatDelay;
        }
    }
}

// At a rest stop until all are back, however long the driver still stands there.
bool PassengerVoiceSystem::CanAllowChatter() const {
    if (!CanTriggerReaction()) {
        return false;
    }
    return currentBusState == ZELAreaType::RestStop
               ? !_busController->HasState(vehicle::BusState::ReadyToLeaveReststop)
               : currentBusState == ZELAreaType::Highway && !_hasPlayedHighwayRandomConversationThisTrip;
}

void PassengerVoiceSystem::EachFrame() {
    // Complaints come before the return below, as they are also made where nobody may chat.
    TickComplaints();
    if (!CanAllowChatter()) {
        return;
    }
    _chatTimer -= Time::GetDelta();
    // The timer runs on below zero while somebody speaks, so a chat that is due begins in the
    // first frame without a voice.
    if (_chatTimer <= 0.0f && !_reaction && !_activeConversation) {
        PickAndPlayConversation();
        DrawChatTimer();
    }
}

void PassengerVoiceSystem::PickAndPlayConversation() {
    if (currentBusState == ZELAreaType::RestStop) {
        StartConversation(reactionPack->GetRandomRestStopConversation(_random));
    } else if (const Conversation* drawn = reactionPack->GetRandomHighwayConversation(_random)) {
        // Once true it ends the highway chats until Initialize resets it, since CanAllowChatter
        // then refuses.
        _hasPlayedHighwayRandomConversationThisTrip = reactionPack->GetNumberOfConvosPlayed() >= _randomConvoLimit;
        StartConversation(drawn);
    }
}

// Null is allowed and leaves no conversation active. The pointer is not owned: what it points to
// must live until the conversation has ended.
void PassengerVoiceSystem::StartConversation(const Conversation* conversation) {
    _activeConversation = conversation;
    _currentLineIndex = 0;
    if (conversation) {
        _conversation = StartRoutine(PlayConversationRoutine());
    }
}

void PassengerVoiceSystem::TriggerScenarioChat(const std::string& scenario) {
    const bool isListening = CanTriggerReaction() && !_reaction;
    if (const Conversation* about = isListening ? reactionPack->GetScenarioConversation(scenario) : nullptr) {
        // The old routine must be stopped first, as both would otherwise walk through the same
        // _activeConversation and index. During a reaction the scenario is dropped, because that
        // reaction may start a conversation itself.
        ForceStopConversation();
        StartConversation(about);
    }
}

Routine PassengerVoiceSystem::PlayConversationRoutine() {
    co_await engine::Seconds(1);
    // Doesn't set the index to zero, since after a reaction it goes on where it was;
    // StartConversation does that for a new one.
    for (; _currentLineIndex < _activeConversation->lines.size(); ++_currentLineIndex) {
        co_await Play(&_activeConversation->lines[_currentLineIndex]);
    }
    co_await engine::Seconds(_delayAfterConvoEnd);
    // Cleared only after the pause, so that EachFrame doesn't begin the next chat within it.
    _activeConversation = nullptr;
}

void PassengerVoiceSystem::ForceStopConversation() {
    CutShort(_conversation);
    // Without this a reaction still speaking would take the conversation up again.
    _activeConversation = nullptr;
}

} // namespace people
