#pragma once
// PoliceSirenEmission: the light bar of a police car. It needs no lights of its own: each lamp has two halos that look
// at the camera, and the lenses glow.

#include "engine/render/MeshRenderer.h"

#include <vector>

namespace facilities {

GAME_ENUM(SirenPattern, int, Off, Alternate, SlowWigWag, DoubleFlash, TripleFlash, QuadFlash, Simultaneous, Strobe,
          Sweep, CenterOut, Pulse, Burst, CycleAll)
GAME_ENUM(SirenSide, int, Red, Blue)

struct SirenLight {
    SirenSide side = SirenSide::Red;
    float position = 0.0f; // along the bar, 0..1
    engine::Ref<engine::MeshRenderer> halo;
    engine::Ref<engine::MeshRenderer> outerHalo;
    RECORD(SirenLight, side, position, halo, outerHalo)
};

class PoliceSirenEmission : public engine::Component {
    COMPONENT(PoliceSirenEmission, Component)

public:
    bool sirenOn = true;
    SirenPattern pattern = SirenPattern::Alternate;
    engine::Color redColor{1.0f, 0.04f, 0.02f, 1.0f};
    engine::Color blueColor{0.05f, 0.3f, 1.0f, 1.0f};
    std::vector<engine::Ref<engine::MeshRenderer>> lenses; // red and blue corners glow by red and blue of the tint
    std::vector<SirenLight> lights;
    FIELDS(sirenOn, pattern, redColor, blueColor, lenses, lights)

    void SetPattern(SirenPattern newPattern);
    void NextPattern(); // never Off
    void TurnOn() { SetOn(true); }
    void TurnOff() { SetOn(false); }
    void Toggle() { SetOn(!sirenOn); }

    SirenPattern GetActivePattern() const { return _activePattern; } // CycleAll shows one after the other
    // How bright a lamp is in a pattern, 0..1, `cycles` after it began.
    static float GetShape(SirenPattern pattern, const std::vector<SirenLight>& lamps, std::size_t lamp, double cycles);

private:
    struct Lamp {
        float level = -1.0f; // as it was shown last
        float pop = 0.0f;    // how much larger it flares up
        float shape = 0.0f;
        double popStart = -1e9;
    };

    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void SetOn(bool on);
    void Refresh();
    void Show(double now);
    void ShowLamp(const SirenLight& light, Lamp& lamp, float level, float pop);
    void ShowLenses(float red, float blue);
    void GoDark();

    SirenPattern _activePattern = SirenPattern::Off;
    float _timeOffset = 0.0f; // seconds: no two bars flash together
    std::vector<Lamp> _lamps;
    float _lastRed = -1.0f;
    float _lastBlue = -1.0f;
};

// A bar with eight lamps, red on the left.
PoliceSirenEmission& AddSiren(engine::SceneObject& car, engine::Vector3 place);

} // namespace facilities
