#pragma once
// PassengerVoiceSystem: what the passengers of the player's bus say. They react at once to how it is driven, and to its
// air conditioning and other amenities; they tell what they miss, and talk to each other on the highway. A passenger
// with more important things to say cuts the others short; a conversation goes on afterwards.

#include "engine/audio/AudioSource.h"
#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "game/people/cabin/AmenityDefinition.h"
#include "game/people/voices/ReactionPack.h"
#include "game/vehicle/BusEvents.h"

#include <map>

namespace vehicle {
class BusController;
}

namespace people {

class AmenitiesSystem;
struct Amenities;

class PassengerVoiceSystem : public engine::Component {
    COMPONENT(PassengerVoiceSystem, Component)

public:
    engine::Ref<engine::AudioSource> audioSource; // none is silent
    engine::Ref<ReactionPack> reactionPack;
    engine::Ref<AmenitiesSystem> _amenitiesSystem; // none when nobody speaks of amenities
    // Seconds.
    float minTimeBetweenChats = 15.0f;
    float maxTimeBetweenChats = 45.0f;
    float _defaultWaitDuration = 1.5f; // of a line without a sound
    float _delayAfterConvoEnd = 3.5f;
    float _restStopChatDelay = 3.0f; // until those who get out begin to talk
    float _praiseCooldown = 60.0f;
    float _minTimeBetweenAmenityComplaints = 8.0f;
    float _maxTimeBetweenAmenityComplaints = 18.0f;
    float _temperatureNormalPraiseCooldown = 25.0f;
    float _temperatureComplaintCooldown = 15.0f;
    float _needCooldown = 120.0f; // of what lasts: hunger, heat that nobody can help

    float _amenityComplaintChance = 60.0f; // percent
    // 0..1, on average of all aboard, from which on they tell.
    float _urgentHunger = 0.65f;
    float _urgentStop = 0.85f;
    bool IsEnabled = true;
    FIELDS(audioSource, reactionPack, _amenitiesSystem, minTimeBetweenChats, maxTimeBetweenChats, _defaultWaitDuration,
           _delayAfterConvoEnd, _restStopChatDelay, _praiseCooldown, _minTimeBetweenAmenityComplaints,
           _maxTimeBetweenAmenityComplaints, _temperatureNormalPraiseCooldown, _temperatureComplaintCooldown,
           _needCooldown, _amenityComplaintChance, _urgentHunger, _urgentStop, IsEnabled)

    // Once a ride, when there is a bus.
    void Initialize(vehicle::BusController& bus);

    static inline engine::Event<const std::string&, float> OnDialogueTriggered; // what, and for how many seconds
    static inline engine::Event<> OnDialogueCleared;                            // it was cut short

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();

    // --- Reactions ---
    bool CanTriggerReaction() const;
    void React(const DialogueLines& lines, int priority);
    void TriggerAccident();
    void TriggerBrake() { React(reactionPack->suddenBrakingReactions, 80); }
    void TriggerOffRoad() { React(reactionPack->offRoadReactions, 70); }
    void TriggerOnOverSpeed() { React(reactionPack->overspeedReactions, 60); }
    void TriggerIndicatorWrong() { React(reactionPack->wrongIndicatorReactions, 40); }
    void TriggerIndicatorMissed() { React(reactionPack->missedIndicatorReactions, 40); }
    void PraiseSmoothRide();
    bool InterruptWithReaction(const DialogueLines& lines, int priority, bool mayInterruptConversation);
    engine::Routine PlayReactionRoutine(const DialogueLine* line);
    bool CanPlayReaction(const std::string& key, float cooldown) const;
    void MarkReactionPlayed(const std::string& key);

    // --- The cabin ---
    void HandleCabinTemperatureChanged(vehicle::CabinTemperatureStatus status);
    void HandleWeatherChanged(vehicle::Weather weather) { _currentWeather = weather; }
    void HandleAmenityStatusUpdated(vehicle::AmenityType type, bool isOn);
    void ComplainOfHeat(float /*temperature*/) { Tell("STILL_TOO_HOT", reactionPack->cabinTooHotReactions, 55); }
    void ComplainOfCold(float /*temperature*/) { Tell("STILL_TOO_COLD", reactionPack->cabinTooColdReactions, 55); }
    // What they say at most once in `cooldown` seconds.
    bool Tell(const std::string& key, const DialogueLines& lines, int priority, float cooldown);
    bool Tell(const std::string& key, const DialogueLines& lines, int priority) {
        return Tell(key, lines, priority, _needCooldown);
    }
    AmenityReactionCondition DetermineDesiredCondition(const Amenities& amenity) const;
    // Null when there is nothing to say, or it has just been said.
    const AmenityReaction* FindAmenityReaction(const Amenities& amenity, AmenityReactionCondition condition) const;
    void ReactToAmenity(const Amenities& amenity, const AmenityReaction& reaction);
    void TickComplaints();
    bool TriggerHighestPriorityAmenityReaction();
    void TellNeeds();
    void DrawComplaintTimer();

    // --- Conversations ---
    void OnBusAreaChanged(vehicle::ZELAreaType area);
    bool CanAllowChatter() const;
    void PickAndPlayConversation();
    void StartConversation(const Conversation* conversation);
    void TriggerScenarioChat(const std::string& scenario);
    engine::Routine PlayConversationRoutine();
    void ForceStopConversation();
    void DrawChatTimer() { _chatTimer = _random.Range(minTimeBetweenChats, maxTimeBetweenChats); }

    engine::Routine Play(const DialogueLine* line);
    void CutShort(engine::RoutineRef& speaking);

    engine::Ref<vehicle::BusController> _busController;
    vehicle::ZELAreaType currentBusState = vehicle::ZELAreaType::None;
    engine::Random _random; // its own: what is said changes nothing on the road
    engine::RoutineRef _reaction;
    int _currentReactionPriority = 0;
    std::map<std::string, double> _lastReactionTimes;
    vehicle::Weather _currentWeather = vehicle::Weather::None;
    vehicle::CabinTemperatureStatus _currentCabinStatus = vehicle::CabinTemperatureStatus::None;
    float _complaintTimer = 0.0f; // seconds
    engine::RoutineRef _conversation;
    const Conversation* _activeConversation = nullptr; // also while a reaction interrupts it
    std::size_t _currentLineIndex = 0;
    int _randomConvoLimit = 1;
    bool _hasPlayedHighwayRandomConversationThisTrip = false;
    float _chatTimer = 0.0f;
};

} // namespace people
