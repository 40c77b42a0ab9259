#pragma once
// Ways to let it rain on panes other than that of a ride's bus (WindshieldRainRig): by a slider, by the weather of the
// scene's RainController, or by the rain that shaders see.

#include "engine/maths/Curve.h"
#include "engine/render/Particles.h"
#include "game/weatherfx/glass/MobileWindshieldRain.h"
#include "game/weatherfx/lab/GraphicsTierController.h"
#include "game/weatherfx/lab/NightUI.h"
#include "game/weatherfx/lab/RainController.h"

namespace weatherfx {

class MobileRainController : public engine::Component {
    COMPONENT(MobileRainController, Component)

public:
    float m_CurrentRainAmount = 0.0f; // 0..1
    bool m_StormEnabled = false;
    float m_StormRainAmount = 1.0f; // how often drops land in a storm
    bool m_DisableRainScriptsWhenNotRaining = true;
    float maxParticlesAmount = 1000.0f; // a second
    engine::Curve particleAmountCurve = engine::Curve::Linear(0, 0, 1, 1);
    engine::Curve dropletsSpawnAmountCurve = engine::Curve::Linear(0, 0, 1, 0.6f);
    engine::Curve dropletsSpawnRateCurve = engine::Curve::Linear(0, 0, 1, 1000);
    std::vector<engine::Ref<MobileWindshieldRain>> windshieldRains;
    engine::Ref<engine::Particles> rainParticles;
    float materialRainChangeSpeed = 0.1f; // a second
    float rainStrengthChangeSpeed = 0.1f;
    FIELDS(m_CurrentRainAmount, m_StormEnabled, m_StormRainAmount, m_DisableRainScriptsWhenNotRaining,
           maxParticlesAmount, particleAmountCurve, dropletsSpawnAmountCurve, dropletsSpawnRateCurve, windshieldRains,
           rainParticles, materialRainChangeSpeed, rainStrengthChangeSpeed)

    void SetRainAmount(float amount);
    void ChangeStorm();
    void SetMaterialsRainAmount(float amount, float strength) const;
    void UpdateMaterialsRainAmount(float deltaTime);
    void EnableDisableRainScripts(bool enable) const;

private:
    void WhenStarted();
    void EachFrame();

    float _materialsAmount = 0.0f;
    float _materialsStrength = 0.0f;
    bool _isRainEnabled = false;
    float _amountBeforeStorm = 0.0f;
    float _lastAmount = 0.0f;
    bool _wasStorm = false;
};

// Its window.
class MobileRainUI : public engine::Component {
    COMPONENT(MobileRainUI, Component)

public:
    engine::Ref<MobileRainController> m_RainController;
    FIELDS(m_RainController)

private:
    void WhenStarted();
    void WhenDisabled() { NightUI::Close(_window); }

    engine::Ref<NightUI> _window;
};

class MobileRainWeatherLink : public engine::Component {
    COMPONENT(MobileRainWeatherLink, Component)

public:
    engine::Ref<RainController> rainController; // none: the scene's
    std::vector<engine::Ref<MobileWindshieldRain>> windshields;
    float manualRain = 0.0f; // without a controller
    float riseRate = 3.0f;   // a second
    float dryRate = 0.05f;
    FIELDS(rainController, windshields, manualRain, riseRate, dryRate)

private:
    void WhenStarted();
    void EachFrame();

    std::vector<float> _baseSpawn;
    float _lastWorld = -1.0f;
    float _wsRain = 0.0f;
    bool _flushed = false;
};

// Beside a MobileWindshieldRain: its pane gets wet while "_RainAmount" says so.
class WindshieldRainDriver : public engine::Component {
    COMPONENT(WindshieldRainDriver, Component)

public:
    using RequiredComponents = engine::ComponentList<MobileWindshieldRain>;
    static constexpr int executionOrder = 10; // after whoever says how much it rains

    float spawnRateAtFullRain = 1000.0f;
    float fallbackRain = 0.0f; // while that is 0
    FIELDS(spawnRateAtFullRain, fallbackRain)

private:
    void EachFrame();
    void WhenDisabled();
    void ApplyWetness(float wetness, float rain);

    bool _flushed = true;
};

// What each quality shows on the panes of the scene.
class MobileRainGraphicsTier : public engine::Component {
    COMPONENT(MobileRainGraphicsTier, Component)

public:
    using Tier = LabTier;

    struct Profile {
        float resScale;
        int maxDropsCap;
        float updateFloor; // seconds
        bool simpleGlass;
        int blurIters;
        float trailDecay;
        float particleScale;
    };

    std::vector<engine::Ref<MobileWindshieldRain>> rainTargets;
    engine::Ref<GraphicsTierController> followController; // none: the scene's, or else a window of its own
    Tier tier = Tier::VeryHigh;
    bool showGui = true;
    FIELDS(rainTargets, followController, tier, showGui)

    static const Profile& ProfileFor(Tier tier);
    // To whole sixteens, one at least.
    static MobileRainWiperMask::Resolution ScaleSnap(MobileRainWiperMask::Resolution size, float scale);
    void Apply(Tier chosen);

private:
    struct Baseline {
        MobileRainWiperMask::Resolution resolution, grid;
        int maxDrops = 0;
        float interval = 0.0f;
        float trailDecay = 1.0f;
    };

    void WhenStarted();
    void EachFrame();
    void WhenDisabled() { NightUI::Close(_window); }

    std::vector<Baseline> _baselines;
    engine::Ref<NightUI> _window;
};

} // namespace weatherfx
