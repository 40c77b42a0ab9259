#pragma once
// PlayerParameter: what the driver needs himself: food and sleep. Both run low while he drives. He is warned in time,
// and asked what to do once he has nothing left of one; the ride goes on meanwhile, whatever he answers.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <vector>

namespace career {
class ICurrencyResolver;
}

namespace facilities {

class PlayerParameterUI;

GAME_ENUM(PlayerParameterType, int, Hungry, Tiredness, Sleep)

struct PlayerParameterData {
    PlayerParameterType playerParameterType = PlayerParameterType::Hungry;
    float amount = 1.0f;         // 0..1, 1 is satisfied
    float decreaseAmount = 0.0f; // with 1 it lasts for 200 s
    RECORD(PlayerParameterData, playerParameterType, amount, decreaseAmount)
};

class PlayerParameter : public engine::Component {
    COMPONENT(PlayerParameter, Component)

public:
    static constexpr float low = 0.3f; // at or below it he is warned
    static constexpr int refillCost = 100;

    // From now on the needs grow.
    void Initialize(float sleepinessAmount, career::ICurrencyResolver& currencyResolver);
    // No longer: the ride is over.
    void Stop() { _isInitialized = false; }
    // As long as he could eat and sleep where he is, he doesn't complain.
    void SetOnBreak(bool isOnBreak) { _isOnBreak = isOnBreak; }

    // That of the first entry of the type; 1 without one.
    float GetAmount(PlayerParameterType type) const;
    void SetAmount(PlayerParameterType type, float amount); // held within 0..1
    bool GetCurrentSleepinessAmount(float& amount) const;
    float GetOverAllAmount() const; // the sum of all
    bool IsRestOrSleepNeeded() const;

    // Adds to a need; when it costs cash and there is too little of it, nothing happens.
    void FillPlayerParameter(PlayerParameterType type, float amount, bool shouldReduceCash);

    engine::Event<> OnLessThanThirtyPercentPlayerParameter; // once until he eats or sleeps
    engine::Event<> OnFilled;                               // he has done so, and paid

    std::vector<PlayerParameterData> playerParameterData; // the first one that is low counts
    engine::Ref<PlayerParameterUI> playerParameterUI;
    FIELDS(playerParameterData, playerParameterUI)

private:
    void WhenCreated();
    void EachFrame();
    void Fill(PlayerParameterType type, float amount);
    bool Drain();
    void Warn();

    career::ICurrencyResolver* _currencyResolver = nullptr;
    float _limit = 0.25f;   // the next one below which he complains
    bool _firstTime = true; // he hasn't complained yet below the last one
    bool _isInitialized = false;
    bool _warningRisen = false;
    bool _isOnBreak = false;
};

} // namespace facilities
