/*
 * Synthesizes background sounds for city and country at four times of day. RegisterBeds gives
 * AudioClip a maker for each recipe; MakeBed finds the recipe by name, seeds a Bed from its place
 * in the table, lets the recipe add its layers and has Finish turn the sum into a clip. The layers
 * share one random generator, one counter of noise seeds and one Sound, so the order of calls in a
 * recipe matters: a further call that draws numbers changes the layers after it.
 */
#include "game/vehicle/sounds/Ambience.h"

#include "engine/audio/Synthesis.h"
#include "engine/core/Random.h"

#include <array>
#include <cmath>

using namespace engine;

namespace vehicle {

namespace {

constexpr float length = 9.5f; // seconds

// One loop in the making. The Add methods lay their sounds over each other in `_sound`, and Finish
// comes last.
class Bed {
public:
    explicit Bed(std::uint64_t seed) : _random(seed), _sound(length) {}

    // The sum is levelled as a whole, so the volumes in a recipe are proportions between its
    // layers: doubling all of them changes nothing.
    std::unique_ptr<AudioClip> Finish(const std::string& name) {
        return _sound.Normalize(0.8f).ToHalfRateClip(name); // far off there are no high tones
    }

    // Swells and dies away, never twice alike.
    void AddWind(float highest, float volume) {
        // A gust lasts 3.3 seconds and a new one starts every 1.1, so about three overlap and the
        // wind has no gaps. Nine fit, the last starting at 8.8.
        for (float time = 0.0f; time < length; time += 1.1f) {
            Sound gust = Sound(3.3f).AddNoise(1.0f, NextSeed()).LowPass(highest).LowPass(highest).HighPass(70.0f);
            _sound.AddRound(gust.Fade(1.6f, 1.6f).Normalize(1.0f), time, volume * _random.Range(0.5f, 1.0f));
        }
    }

    // Vehicles of which one hears only that there are many.
    void AddHum(float volume) {
        // The base is wind cut off at 190, with five single engines above it that drop in pitch as
        // they pass, from 80 to 70.4 for example.
        AddWind(190.0f, volume);
        for (int i = 0; i < 5; ++i) {
            const float pitch = _random.Range(58.0f, 96.0f);
            Sound engine = Sound(2.6f).AddSweep(pitch, pitch * 0.88f, 1.0f, Wave::Saw).LowPass(260.0f).LowPass(420.0f);
            _sound.AddRound(engine.Fade(1.2f, 1.3f).Normalize(1.0f), At(), volume * _random.Range(0.15f, 0.4f));
        }
    }

    void AddHorns(int count, float volume) {
        for (int i = 0; i < count; ++i) {
            const float pitch = _random.Range(300.0f, 470.0f);
            Sound horn(_random.Range(0.18f, 0.5f));
            // Two tones in the ratio 1.2 make one horn: 400 goes with 480.
            horn.AddTone(pitch, 0.5f, Wave::Saw)
                .AddTone(pitch * 1.2f, 0.4f, Wave::Saw)
                .LowPass(900.0f)
                .LowPass(1400.0f);
            const float at = At();
            horn.Fade(0.03f, 0.06f).Normalize(1.0f);
            _sound.AddRound(horn, at, volume).AddRound(horn, at + 0.21f, 0.25f * volume); // and back from the houses
        }
    }

    void AddBirds(int count, float volume) {
        for (int i = 0; i < count; ++i) {
            const float pitch = _random.Range(2400.0f, 4600.0f);
            const float bend = _random.Range(0.75f, 1.45f);
            // One note serves the whole call. It lasts 0.09 seconds and is repeated every 0.13,
            // which leaves 0.04 of silence between.
            const Sound note = Sound(0.09f).AddSweep(pitch, pitch * bend, 1.0f).Fade(0.02f, 0.05f);
            const float at = At();
            const int notes = _random.Range(2, 7);
            const float strength = volume * _random.Range(0.3f, 1.0f);
            for (int n = 0; n < notes; ++n) {
                _sound.AddRound(note, at + 0.13f * static_cast<float>(n), strength);
            }
        }
    }

    // The cuckoo of the south: each call a little higher than the last.
    void AddKoel(float at, float volume) {
        // The start of the calls climbs by 9 percent each time, from 760 to about 1073, while
        // their strength grows from 0.5 to 0.9 of the volume. The last one starts 2.88 seconds
        // after `at`.
        for (int i = 0; i < 5; ++i) {
            const float pitch = 760.0f * std::pow(1.09f, static_cast<float>(i));
            const Sound call = Sound(0.42f)
                                   .AddSweep(pitch, pitch * 1.55f, 1.0f)
                                   .AddSweep(pitch * 2.0f, pitch * 3.1f, 0.12f)
                                   .Fade(0.09f, 0.14f);
            _sound.AddRound(call, at + 0.72f * static_cast<float>(i), volume * (0.5f + 0.1f * static_cast<float>(i)));
        }
    }

    void AddBroom(float volume) {
        // The uneven steps keep it from sounding like a machine. Seven or eight strokes fit before
        // 6.5 seconds; the rest of the loop is without them.
        for (float time = 1.0f; time < 6.5f; time += _random.Range(0.72f, 0.86f)) {
            Sound stroke = Sound(0.4f).AddNoise(1.0f, NextSeed()).LowPass(4200.0f).HighPass(1500.0f).HighPass(1100.0f);
            _sound.AddRound(stroke.Fade(0.14f, 0.22f).Normalize(1.0f), time, volume);
        }
    }

    // Talk on a footpath, too far to make out a word.
    void AddVoices(float volume) {
        for (int speaker = 0; speaker < 4; ++speaker) {
            const float voice = _random.Range(105.0f, 230.0f);
            // A speaker who starts near the end talks on beyond `length`, so AddRound is given
            // start times past the end of the loop, too.
            for (float time = At(), end = time + _random.Range(1.2f, 2.6f); time < end;) {
                const float syllable = _random.Range(0.11f, 0.24f);
                // Each syllable strays a little from the speaker's own pitch and gets its own
                // filter below, so that no two sound the same.
                const float pitch = voice * _random.Range(0.92f, 1.14f);
                Sound sound = Sound(syllable).AddSweep(pitch * 1.04f, pitch * 0.97f, 1.0f, Wave::Saw);
                sound.LowPass(_random.Range(380.0f, 900.0f)).LowPass(900.0f).HighPass(220.0f);
                _sound.AddRound(sound.Fade(0.03f, 0.05f).Normalize(1.0f), time, volume * _random.Range(0.5f, 1.0f));
                time += syllable + _random.Range(0.0f, 0.05f);
            }
        }
    }

    void AddTempleBell(float at, float volume) {
        Sound bell(3.2f);
        // Partials of the bell as multiples of 392, with their strengths. They don't sit on whole
        // multiples, which gives the sound its metal, and the higher ones get a shorter decay: 3
        // for the first, about 1.7 for the last.
        for (const auto [pitch, share] : {std::pair(1.0f, 1.0f), {2.01f, 0.6f}, {2.41f, 0.45f}, {3.02f, 0.3f}}) {
            bell.Add(Sound(3.2f).AddTone(392.0f * pitch, share).Decay(3.0f / std::sqrt(pitch)));
        }
        bell.Fade(0.003f, 0.3f).Normalize(1.0f);
        _sound.AddRound(bell, at, volume).AddRound(bell, at + 1.35f, 0.8f * volume);
    }

    void AddDogs(float volume) {
        for (const float at : {1.4f, 5.9f}) {
            // Drawn once for each bout: the three barks in it are the same sound at different
            // strengths.
            const float pitch = _random.Range(380.0f, 560.0f);
            Sound bark =
                Sound(0.16f).AddSweep(pitch * 1.25f, pitch * 0.75f, 1.0f, Wave::Saw).AddNoise(0.35f, NextSeed());
            bark.LowPass(1300.0f).LowPass(1500.0f).HighPass(260.0f).Fade(0.015f, 0.09f).Normalize(1.0f);
            for (int i = 0; i < 3; ++i) {
                _sound.AddRound(bark, at + 0.36f * static_cast<float>(i), volume * _random.Range(0.6f, 1.0f));
            }
        }
    }

    // Each one keeps its own time, which fits the loop.
    void AddCrickets(int count, float volume) {
        for (int i = 0; i < count; ++i) {
            const float pitch = _random.Range(3600.0f, 5100.0f);
            const Sound pulse = Sound(0.017f).AddTone(pitch, 1.0f).Fade(0.006f, 0.008f);
            Sound chirp(0.11f);
            for (const float time : {0.0f, 0.03f, 0.06f}) {
                chirp.Add(pulse, time);
            }
            // Rounded so that a whole number of chirps fills the loop and the rhythm runs on over
            // the seam: 0.6 seconds would fit 15.8 times, so it becomes 16 times 0.594.
            const float between = length / std::round(length / _random.Range(0.38f, 0.75f));
            const float strength = volume * _random.Range(0.25f, 1.0f);
            // Starts somewhere within the first gap, so the crickets don't chirp together.
            for (float time = _random.Range(0.0f, between); time < length; time += between) {
                _sound.AddRound(chirp, time, strength);
            }
        }
    }

    void AddFrogs(float volume) {
        for (int i = 0; i < 9; ++i) {
            const float pitch = _random.Range(130.0f, 260.0f);
            Sound croak =
                Sound(0.19f).AddSweep(pitch, pitch * 1.25f, 1.0f, Wave::Saw).LowPass(1100.0f).HighPass(200.0f);
            croak.Fade(0.02f, 0.06f).Normalize(1.0f);
            const float at = At();
            const float strength = volume * _random.Range(0.4f, 1.0f);
            // Each croak comes twice, 0.27 seconds apart; being 0.19 long, the two don't run into
            // each other.
            _sound.AddRound(croak, at, strength).AddRound(croak, at + 0.27f, strength);
        }
    }

private:
    // May lie just before the end, so a sound placed here can reach over the seam.
    float At() { return _random.Range(0.0f, length - 0.01f); }
    // Consecutive seeds give each noise of a bed its own pattern; every new Bed begins at 900
    // again.
    std::uint32_t NextSeed() { return _seed++; }

    Random _random;
    std::uint32_t _seed = 900;
    Sound _sound;
};

// Plain pointers are enough, as the functions capture nothing, and they let the table be constant.
struct Recipe {
    const char* name;
    void (*draw)(Bed& bed);
};

// The place in this table goes into the seed, so moving a recipe changes how it sounds; new ones
// belong at the end. The names are also the last part of the clips' paths.
constexpr std::array<Recipe, 8> recipes = {{
    {"City Dawn",
     [](Bed& bed) {
         bed.AddHum(0.3f);
         bed.AddBirds(16, 0.3f);
         bed.AddKoel(5.2f, 0.35f);
         bed.AddBroom(0.22f);
         bed.AddHorns(1, 0.25f);
     }},
    {"City Day",
     [](Bed& bed) {
         bed.AddHum(0.7f);
         bed.AddHorns(3, 0.3f);
         bed.AddVoices(0.06f);
     }},
    {"City Evening",
     [](Bed& bed) {
         bed.AddHum(0.55f);
         bed.AddVoices(0.18f);
         bed.AddHorns(2, 0.22f);
         bed.AddTempleBell(3.4f, 0.3f);
     }},
    {"City Night",
     [](Bed& bed) {
         bed.AddHum(0.45f);
         bed.AddDogs(0.28f);
         bed.AddCrickets(2, 0.07f);
     }},
    {"Country Dawn",
     [](Bed& bed) {
         bed.AddWind(480.0f, 0.35f);
         bed.AddBirds(22, 0.35f);
         bed.AddKoel(1.0f, 0.45f);
     }},
    {"Country Day",
     [](Bed& bed) {
         bed.AddWind(560.0f, 0.6f);
         bed.AddHum(0.2f);
         bed.AddBirds(3, 0.12f);
     }},
    {"Country Evening",
     [](Bed& bed) {
         bed.AddWind(420.0f, 0.35f);
         bed.AddCrickets(6, 0.16f);
         bed.AddBirds(3, 0.12f);
     }},
    {"Country Night",
     [](Bed& bed) {
         bed.AddWind(300.0f, 0.2f);
         bed.AddCrickets(11, 0.22f);
         bed.AddFrogs(0.3f);
     }},
}};

const Recipe* Find(const std::string& name) {
    // Compares the text and not the pointers, since one side is a std::string.
    const auto found = std::ranges::find(recipes, name, &Recipe::name);
    return found == recipes.end() ? nullptr : &*found;
}

} // namespace

bool IsBed(const std::string& name) { return Find(name) != nullptr; }

// The name has to be one of the recipes, because the result of Find is used without a test; IsBed
// tells beforehand.
std::unique_ptr<AudioClip> MakeBed(const std::string& name) {
    const Recipe& recipe = *Find(name);
    // The index plus 11: City Dawn gets 11, Country Night 18.
    Bed bed(static_cast<std::uint64_t>(&recipe - recipes.data()) + 11u);
    recipe.draw(bed);
    return bed.Finish(name);
}

void RegisterBeds() {
    for (const Recipe& recipe : recipes) {
        // The maker keeps just the pointer to the name, which stays valid because it points to a
        // string literal.
        AudioClip::Register("Sounds/Ambience/" + std::string(recipe.name),
                            [name = recipe.name] { return MakeBed(name); });
    }
}

} // namespace vehicle
