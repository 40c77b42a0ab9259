#pragma once
// PedProfile: what kind of person somebody is: how soon he gets hungry, whether he seeks company, and what he says.
// Each pedestrian draws one when he comes, from the set that the scene's PedProfileFeeder gives out.

#include "engine/assets/DataAsset.h"
#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"
#include "game/people/street/PedTypes.h"

#include <string>
#include <vector>

namespace people {

struct PedLine {
    std::string text;
    engine::Ref<engine::AudioClip> clip;
    RECORD(PedLine, text, clip)
};

class PedDialogueBank : public engine::DataAsset {
    DATA_ASSET(PedDialogueBank, DataAsset)

public:
    PedGender gender = PedGender::Unspecified; // anybody may say it
    PedLineCategory category = PedLineCategory::SmallTalk;
    std::vector<PedLine> lines;
    FIELDS(gender, category, lines)

    bool HasLines() const { return !lines.empty(); }
    bool TryGetRandomLine(PedLine& line); // all others come before one comes again

private:
    std::vector<const PedLine*> _order; // in which they come again and again
    std::size_t _next = 0;
};

class PedProfile : public engine::DataAsset {
    DATA_ASSET(PedProfile, DataAsset)

public:
    bool enableAvoidance = true;
    // So much a second.
    float hungerRate = 0.002f;
    float thirstRate = 0.003f;
    float energyDrainRate = 0.001f;
    float stressRate = 0.0015f;
    float socialUrgeRate = 0.0025f;
    float sociability = 1.0f; // below 1 he likes to be alone
    std::vector<engine::Ref<PedDialogueBank>> dialogueBanks;
    FIELDS(enableAvoidance, hungerRate, thirstRate, energyDrainRate, stressRate, socialUrgeRate, sociability,
           dialogueBanks)

    float GetEffectiveSocialUrgeRate() const { return socialUrgeRate * sociability; }
    // From any of the banks that fit, however many lines they have.
    bool TryGetLine(PedGender speaker, PedLineCategory category, PedLine& line) const;
    static bool Speaks(const engine::Ref<PedDialogueBank>& bank, PedGender speaker, PedLineCategory category);
};

class PedProfileSet : public engine::DataAsset {
    DATA_ASSET(PedProfileSet, DataAsset)

public:
    struct Entry {
        engine::Ref<PedProfile> profile;
        int percent = 100; // how common, beside the others
        bool ignore = false;
        RECORD(Entry, profile, percent, ignore)
    };

    std::vector<Entry> profiles;
    FIELDS(profiles)

    static bool Usable(const Entry& entry) { return entry.profile && !entry.ignore; }
    engine::Ref<PedProfile> GetRandom() const; // may be none
};

class PedProfileFeeder : public engine::Component {
    COMPONENT(PedProfileFeeder, Component)

public:
    static constexpr int executionOrder = -50;

    engine::Ref<PedProfileSet> _profiles;
    FIELDS(_profiles)

    // None while there is no feeder.
    static engine::Ref<PedProfileSet> GetActive() { return Active; }

private:
    void WhenCreated();
    void WhenDestroyed();

    static inline engine::Ref<PedProfileSet> Active;
};

} // namespace people
