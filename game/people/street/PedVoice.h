#pragma once
// PedVoice: what people of the street say. PedVoiceBudget keeps them from all talking at once, and PedDialogueFeed
// picks the one line that the player can read.

#include "engine/audio/AudioSource.h"
#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "game/people/street/PedProfile.h"

#include <unordered_map>

namespace people {

struct PedSpokenLine {
    int PedId = 0;
    PedLine Line;
    PedLineCategory Category = PedLineCategory::SmallTalk;
    engine::Vector3 Position;
    double ExpiresAt = 0.0; // on the game's clock

    bool IsExpired(double now) const { return now >= ExpiresAt; }
};

class PedVoice : public engine::Component {
    COMPONENT(PedVoice, Component)

public:
    engine::Ref<engine::AudioSource> _source; // that of its own object, unless it has another one
    float _silentLineDuration = 2.0f;         // seconds that a line without a sound takes
    FIELDS(_source, _silentLineDuration)

    static inline engine::Event<const PedSpokenLine&> OnLineSpoken;

    void Bind(int pedId, engine::Ref<PedProfile> profile, PedGender gender);
    // False when he has nothing to say, or others talk.
    bool Say(PedLineCategory category);

private:
    void WhenDisabled();
    engine::Routine EndLine(float seconds);

    int _pedId = 0;
    engine::Ref<PedProfile> _profile;
    PedGender _gender = PedGender::Unspecified;
    bool _speaking = false;
    engine::RoutineRef _ending;
};

struct PedVoiceBudget {
    static inline int MaxConcurrent = 3;
    static inline float PerPedCooldown = 8.0f; // seconds from the beginning of a line

    static bool TryClaim(int pedId, double now);
    static void Release();
    static void Forget(int pedId) { _lastStart.erase(pedId); }
    static void ResetStatics();

private:
    static inline int _speaking = 0;
    static inline std::unordered_map<int, double> _lastStart;
};

class PedDialogueFeed : public engine::Component {
    COMPONENT(PedDialogueFeed, Component)

public:
    engine::Ref<engine::SceneObject> _listener; // none is the main camera
    float _hearingRadius = 15.0f;               // metres
    FIELDS(_listener, _hearingRadius)

    static inline engine::Event<const PedSpokenLine&> OnDisplayLine;
    static inline engine::Event<> OnClearLine;

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void Hear(const PedSpokenLine& line);
    bool Beats(const PedSpokenLine& line, engine::Vector3 ear) const;
    void Clear();

    bool _isShowing = false;
    PedSpokenLine _current;
};

} // namespace people
