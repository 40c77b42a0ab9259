#include "game/menus/garage/GarageSounds.h"

#include "engine/audio/Synthesis.h"

using engine::AudioClip;
using engine::Sound;
using engine::Wave;

namespace menus {

void RegisterGarageSounds() {
    AudioClip::Register("Sounds/Garage/Shutter", [] { // opens and shuts
        const Sound click = Sound(0.05f).AddNoise(0.7f, 5).AddTone(1900, 0.3f).HighPass(700).Decay(0.03f);
        return Sound(0.15f).Add(click).Add(click, 0.08f, 0.7f).Normalize(0.6f).ToClip("Shutter");
    });
    AudioClip::Register("Sounds/Garage/Spray", [] {
        Sound spray(0.6f);
        spray.AddNoise(0.6f, 11).HighPass(2200).LowPass(9000).Fade(0.04f, 0.2f);
        return spray.Normalize(0.35f).ToClip("Spray");
    });
    AudioClip::Register("Sounds/Garage/Wrench", [] { // a ratchet
        Sound wrench(0.4f);
        for (int tooth = 0; tooth < 7; ++tooth) {
            wrench.Add(Sound(0.04f).AddTone(1500, 0.5f, Wave::Square).AddNoise(0.4f, 3).HighPass(900).Decay(0.015f),
                       0.045f * static_cast<float>(tooth), 0.6f);
        }
        return wrench.Normalize(0.45f).ToClip("Wrench");
    });
}

} // namespace menus
