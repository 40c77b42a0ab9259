#pragma once
// QualityController: which of the four qualities the sky has, and who has to know. It goes down by one when pictures
// take too long, and never up by itself.

#include "engine/core/Event.h"
#include "game/sky/QualityTier.h"
#include "game/sky/SkyWeatherModule.h"

#include <array>
#include <string_view>

namespace sky {

GAME_ENUM(TierSource, int, AutoDetect, EngineQualityLevel, Override)

class QualityController : public ISkyWeatherModule {
public:
    static constexpr int TierCount = 4;

    std::array<engine::Ref<QualityTier>, TierCount> tiers; // low, mid, high, ultra
    TierSource tierSource = TierSource::AutoDetect;
    int overrideTier = 2;
    bool allowUltraOnMobile = false;
    bool budgetDegrade = true;
    float gpuFrameBudgetMs = 16.6f;
    int framesOverBudget = 120; // more of them than frames within it
    float warmupSeconds = 5.0f;
    float cooldownSeconds = 15.0f;
    int minimumTier = 0;
    bool cpuTimingFallback = false; // takes the whole frame's time where the graphics card doesn't tell its own

    engine::Event<engine::Ref<QualityTier>, int> OnTierChanged;
    engine::Event<int, int, float> OnBudgetDegraded; // from, to, and the milliseconds that a picture took

    void Initialize(SkyWeatherSystem& system) override;
    void Tick(float deltaTime) override;
    void Shutdown() override { _system = nullptr; }

    int GetCurrentTierIndex();
    engine::Ref<QualityTier> GetCurrent() { return GetTierAt(GetCurrentTierIndex()); }
    // The nearest lower one when there is none, else the nearest higher one.
    engine::Ref<QualityTier> GetTierAt(int index) const;
    void SetTier(int index); // stays until the next call

    static int DetectTierIndex(bool allowUltra);
    static int ScoreMobileGpu(std::string_view name); // -1 for one that nobody knows
    static int ScoreBySystemMemory();
    static int ParseModelNumber(std::string_view lowerName, std::string_view token); // -1 for none
    static int MapEngineQualityLevel(int level, int levelCount);

private:
    float GetPictureMilliseconds() const; // 0 when nobody knows
    void ApplyCurrent();
    void StepDown(float milliseconds);

    SkyWeatherSystem* _system = nullptr;
    int _index = -1; // not chosen yet
    int _over = 0;
    double _startTime = 0.0;
    double _nextDegradeTime = 0.0;
};

} // namespace sky
