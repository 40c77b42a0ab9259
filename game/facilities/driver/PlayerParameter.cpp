#include "game/facilities/driver/PlayerParameter.h"

#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"

#include <algorithm>

using namespace engine;
using career::PlayerData;

namespace facilities {

COMPONENT_CODE(PlayerParameter)

void PlayerParameter::WhenCreated() {
    playerParameterUI->OnFillPlayerParameter.Add(this, &PlayerParameter::FillPlayerParameter);
}

void PlayerParameter::Initialize(float sleepinessAmount, career::ICurrencyResolver& currencyResolver) {
    SetAmount(PlayerParameterType::Sleep, sleepinessAmount);
    _currencyResolver = &currencyResolver;
    _isInitialized = true;
}

// --- How he is ---

float PlayerParameter::GetAmount(PlayerParameterType type) const {
    const auto need = std::ranges::find(playerParameterData, type, &PlayerParameterData::playerParameterType);
    return need == playerParameterData.end() ? 1.0f : need->amount;
}

void PlayerParameter::SetAmount(PlayerParameterType type, float amount) {
    for (PlayerParameterData& need : playerParameterData) {
        if (need.playerParameterType == type) {
            need.amount = Clamp01(amount);
            playerParameterUI->UpdateFillBar(type, need.amount);
        }
    }
}

bool PlayerParameter::GetCurrentSleepinessAmount(float& amount) const {
    const bool isKnown = std::ranges::count(playerParameterData, PlayerParameterType::Sleep,
                                            &PlayerParameterData::playerParameterType) > 0;
    amount = isKnown ? GetAmount(PlayerParameterType::Sleep) : 0.0f;
    return isKnown;
}

float PlayerParameter::GetOverAllAmount() const {
    float sum = 0.0f;
    for (const PlayerParameterData& need : playerParameterData) {
        sum += need.amount;
    }
    return sum;
}

static bool IsLow(const PlayerParameterData& need) { return need.amount <= PlayerParameter::low; }

bool PlayerParameter::IsRestOrSleepNeeded() const { return std::ranges::any_of(playerParameterData, IsLow); }

// --- While he drives ---

void PlayerParameter::EachFrame() {
    if (!_isInitialized || Time::GetDelta() <= 0.0f) {
        return;
    }
    playerParameterUI->ToggleNotification(IsRestOrSleepNeeded());
    if (Drain()) {
        Warn();
    }
}

// Nothing else grows while he has nothing left of one.
bool PlayerParameter::Drain() {
    constexpr float perSecond = 0.005f;
    for (PlayerParameterData& need : playerParameterData) {
        const PlayerParameterType type = need.playerParameterType;
        if (need.amount <= 0.0f) {
            playerParameterUI->OpenPlayerPopUp(type);
            return false;
        }
        SetAmount(type, need.amount - Time::GetDelta() * need.decreaseAmount * perSecond);
    }
    return true;
}

// The first need that is low is the one he speaks of.
void PlayerParameter::Warn() {
    for (const PlayerParameterData& need : playerParameterData) {
        const float amount = need.amount;
        const bool isQuiteLow = amount > 0.16f && amount < 0.25f;
        const bool isVeryLow = amount > 0.01f && amount < 0.15f;
        _firstTime |= amount < _limit;
        _limit = isQuiteLow ? 0.15f : isVeryLow ? 0.01f : _limit;
        if (!IsLow(need)) {
            continue;
        }
        if (!std::exchange(_warningRisen, true)) {
            OnLessThanThirtyPercentPlayerParameter.Raise();
        }
        if ((isQuiteLow || isVeryLow) && std::exchange(_firstTime, false) && !_isOnBreak &&
            need.playerParameterType != PlayerParameterType::Sleep) {
            const bool isHungry = need.playerParameterType == PlayerParameterType::Hungry;
            ui::GamePlayNotification::OnGamePlayNotification.Raise(
                Resources::Load<ui::GamePlayerNotificationDataSO>(isHungry ? "Ride/Notifications/HungryDriver"
                                                                           : "Ride/Notifications/TiredDriver"),
                false);
        }
        return;
    }
}

// --- What helps ---

void PlayerParameter::FillPlayerParameter(PlayerParameterType type, float amount, bool shouldReduceCash) {
    if (!shouldReduceCash) {
        return Fill(type, amount);
    }
    _currencyResolver->TrySell(career::ItemBuyValueData::Cash(refillCost),
                               career::ResourceArg::ItemTypeAndID("InGame", std::string(ToText(type))),
                               [=, this] { Fill(type, amount); },
                               {.purpose = type == PlayerParameterType::Sleep ? "sleep" : "eat"});
}

void PlayerParameter::Fill(PlayerParameterType type, float amount) {
    _warningRisen = false;
    playerParameterUI->ClosePlayerPopUp();
    SetAmount(type, GetAmount(type) + amount);
    if (type == PlayerParameterType::Sleep) {
        PlayerData::UpdateSleepinessAmount(PlayerData::Instance()->sleepinessAmount + amount);
    }
    OnFilled.Raise();
}

} // namespace facilities
