/*
 * Builds effects and loops from tones, sweeps and noise. A recipe shapes each layer as a Sound of
 * its own, adds the layers at their times, usually normalizes the sum, and turns it into a clip.
 * Filters, decay and drive act on what a Sound holds at that moment, so the order of the chained
 * calls matters. Seeds are constants or come from the arguments, and no state is kept between
 * calls. Loops are closed in three ways: noise is joined by MakeSeamless, tones get frequencies
 * that fit the length, and short hits go in with AddRound.
 */
#include "engine/audio/SoundRecipes.h"

#include "engine/audio/DieselSynthesis.h"
#include "engine/audio/Synthesis.h"
#include "engine/core/Random.h"
#include "engine/maths/Maths.h"

#include <cmath>

namespace engine {

// pitch moves the sweep alone: 1.5 makes it fall from 3150 to 1350 Hz, while the noise at the tip
// stays above 3000 Hz.
std::unique_ptr<AudioClip> MakeClick(float pitch) {
    Sound body = Sound(0.06f).AddSweep(2100.0f * pitch, 900.0f * pitch, 0.8f).Decay(0.03f);
    const Sound tip = Sound(0.004f).AddNoise(0.5f).HighPass(3000.0f).Fade(0.0f, 0.003f);
    return body.Add(tip).Fade(0.0005f, 0.02f).Normalize(0.6f).ToClip("Click");
}

// --- Metal ---

// The tones of a struck bar aren't multiples of the lowest one, and the higher ones die away sooner.
static Sound MakeBell(float frequency, float seconds) {
    struct Partial {
        float frequency;
        float volume;
        float seconds;
    };
    // frequency and seconds are shares of the arguments: a bell of 500 Hz and 0.9 s has its third
    // partial at 1380 Hz, decaying over 0.315 s.
    constexpr Partial partials[] = {
        {1.0f, 1.0f, 1.0f}, {2.0f, 0.35f, 0.6f}, {2.76f, 0.3f, 0.35f}, {5.4f, 0.18f, 0.15f}};
    Sound bell(seconds);
    for (const Partial& partial : partials) {
        bell.Add(
            Sound(seconds).AddTone(frequency * partial.frequency, partial.volume).Decay(seconds * partial.seconds));
    }
    return bell.Fade(0.001f, seconds * 0.1f);
}

std::unique_ptr<AudioClip> MakeChime(std::initializer_list<float> notes, float secondsBetween) {
    constexpr float ring = 0.9f;
    // The last note starts one step before the end of the notes and so has room to ring out. Three
    // notes 0.15 s apart make 1.35 s; the third runs from 0.3 to 1.2 s.
    Sound chime(static_cast<float>(notes.size()) * secondsBetween + ring);
    float start = 0.0f;
    for (const float note : notes) {
        chime.Add(MakeBell(note, ring), start);
        start += secondsBetween;
    }
    return chime.Normalize(0.7f).ToClip("Chime");
}

std::unique_ptr<AudioClip> MakeCoins(int count) {
    Random random(5);
    // The gaps below average 0.0625 s, a little less than the 0.07 s set aside for each coin; the
    // rest of the length lets the last one ring.
    Sound coins(0.35f + 0.07f * static_cast<float>(count));
    float start = 0.0f;
    for (int i = 0; i < count; ++i) {
        coins.Add(MakeBell(random.Range(3300.0f, 4700.0f), 0.3f), start, random.Range(0.5f, 1.0f));
        start += random.Range(0.035f, 0.09f);
    }
    return coins.HighPass(1500.0f).Normalize(0.6f).ToClip("Coins");
}

// --- The bus ---

std::unique_ptr<AudioClip> MakeHorn(int lowFrequency, int highFrequency) {
    constexpr float overlap = 0.1f;
    Sound horn(2.0f + overlap);
    horn.AddReed(static_cast<float>(lowFrequency), 0.8f);
    // Whole hertz and half hertz both fit the two seconds of the loop: 400.5 Hz makes 801 swings.
    // That is why the frequencies come in as integers; other fractions would break the tone at the
    // seam.
    horn.AddReed(static_cast<float>(highFrequency) + 0.5f, 0.7f, 1.3f);
    horn.AddNoise(0.05f); // breath
    // Drive adds overtones, so the filters have to follow it to take off the harsh ones.
    return horn.Drive(1.8f)
        .LowPass(4200.0f)
        .LowPass(6000.0f)
        .HighPass(180.0f)
        .MakeSeamless(overlap)
        .Normalize(0.8f)
        .ToClip("Horn");
}

std::unique_ptr<AudioClip> MakeMelodyHorn(std::initializer_list<float> notes, float secondsEach) {
    Sound melody(static_cast<float>(notes.size()) * secondsEach);
    float start = 0.0f;
    for (const float note : notes) {
        // Each note is driven and filtered by itself, so that the distortion can't mix it with its
        // neighbour. The fades close it before the next begins, as the notes lie end to end.
        Sound trumpet(secondsEach);
        trumpet.AddReed(note, 0.8f, start);
        melody.Add(trumpet.Drive(1.3f).LowPass(3600.0f).HighPass(200.0f).Fade(0.01f, 0.03f), start);
        start += secondsEach;
    }
    return melody.Normalize(0.8f).ToClip("Melody Horn");
}

std::unique_ptr<AudioClip> MakeAirRelease(float seconds) {
    // The layers take different seeds, or they would be the same noise filtered twice. The hiss
    // decays over more than the whole length and the rush over half of it, so for 0.8 s the rush
    // has 0.4 s and the hiss goes on until the final fade.
    const Sound hiss =
        Sound(seconds).AddNoise(1.0f, 1).HighPass(2200.0f).LowPass(4800.0f).LowPass(6500.0f).Decay(seconds * 1.1f);
    const Sound rush = Sound(seconds).AddNoise(1.0f, 2).LowPass(2500.0f).HighPass(500.0f).Decay(seconds * 0.5f);
    const Sound valve = Sound(0.05f).AddSweep(220.0f, 90.0f, 1.0f).Decay(0.04f);
    return Sound(seconds)
        .Add(hiss, 0.0f, 0.7f)
        .Add(rush, 0.0f, 0.9f)
        .Add(valve, 0.0f, 0.5f)
        .Fade(0.008f, seconds * 0.25f)
        .Normalize(0.7f)
        .ToClip("Air Release");
}

std::unique_ptr<AudioClip> MakeDoor(bool opens, float seconds) {
    const Sound puff = Sound(0.35f)
                           .AddNoise(1.0f, 3)
                           .HighPass(opens ? 1500.0f : 2000.0f)
                           .LowPass(4500.0f)
                           .LowPass(6500.0f)
                           .Decay(0.3f);
    const Sound flow = Sound(seconds).AddNoise(1.0f, 4).LowPass(5200.0f).HighPass(1800.0f).Decay(seconds);
    const float pitch = opens ? 1.0f : 0.8f; // it closes on rubber
    const Sound knock = Sound(0.16f).AddSweep(150.0f * pitch, 70.0f * pitch, 1.0f).Decay(0.08f);
    const Sound rattle = Sound(0.05f).AddNoise(1.0f, 5).LowPass(1600.0f).HighPass(300.0f).Decay(0.03f);
    // The knock lasts 0.16 s and so ends just where the last fade of 0.04 s begins. seconds must
    // be more than 0.2, or the knock would start before the sound does; the puff needs 0.35.
    const float arrival = seconds - 0.2f;
    return Sound(seconds)
        .Add(puff, 0.0f, 0.8f)
        .Add(flow, 0.05f, 0.35f)
        .Add(knock, arrival, 0.8f)
        .Add(rattle, arrival, opens ? 0.5f : 0.25f)
        .Fade(0.005f, 0.04f)
        .Normalize(0.7f)
        .ToClip(opens ? "Door Open" : "Door Close");
}

std::unique_ptr<AudioClip> MakeEngineLoop(float turnsPerMinute, int cylinders) {
    // A small engine gets a shorter pipe, a muffler that lets more through and a higher block.
    // With two cylinders size is 0.3: 1.05 m, 1433 Hz and a block of 1.83. Load stays at 0.35, and
    // what isn't named keeps the defaults of Diesel.
    const float size = cylinders > 4 ? 1.0f : cylinders > 2 ? 0.6f : 0.3f;
    return MakeDieselLoop(
        {.cylinders = cylinders, .pipe = 3.5f * size, .muffler = 430.0f / size, .block = 1.0f / std::sqrt(size)},
        turnsPerMinute, 0.35f);
}

std::unique_ptr<AudioClip> MakeWhistle(float frequency) {
    constexpr float overlap = 0.3f;
    Sound breath = Sound(2.0f + overlap).AddNoise(1.0f, 41);
    // One pass leaves gentle slopes; three narrow the noise to a band around the note, 850 to 1150
    // Hz for a frequency of 1000.
    for (int i = 0; i < 3; ++i) {
        breath.LowPass(frequency * 1.15f).HighPass(frequency * 0.85f);
    }
    breath.MakeSeamless(overlap).Normalize(0.5f);
    Sound tone(2.0f);
    // The tones are rounded to whole hertz and set 1.5 Hz apart, so they beat three times in two
    // seconds and close with the loop. They need no MakeSeamless and are added after it.
    tone.AddTone(std::round(frequency), 0.22f).AddTone(std::round(frequency) + 1.5f, 0.12f); // it wavers
    return breath.Add(tone).Normalize(0.8f).ToClip("Whistle");
}

std::unique_ptr<AudioClip> MakeStarter(float seconds) {
    constexpr float compression = 0.105f; // seconds from one to the next
    Random random(3);
    Sound starter(seconds + 0.9f);
    starter.Add(
        Sound(0.05f).AddSweep(900.0f, 300.0f, 1.0f).AddNoise(0.5f, 6).LowPass(3000.0f).Decay(0.03f)); // it engages
    // For one second of cranking this gives ten compressions, from 0.03 to 0.975 s. The last ones
    // overlap the first firings, which begin 0.16 s before the end of cranking.
    for (float time = 0.03f; time < seconds - 0.02f; time += compression) {
        // The motor sings lower against each compression, and the block thumps as it gives way.
        const float eager = 1.0f + 0.12f * time / seconds;
        // The extra 0.02 s matches the fades below, so each piece fades out while the next fades
        // in and the motor doesn't stop between them.
        Sound song(compression + 0.02f);
        song.AddSweep(410.0f * eager, 330.0f * eager, 0.24f, Wave::Saw)
            .AddSweep(1230.0f * eager, 990.0f * eager, 0.10f);
        // The seed follows the time, 51 at 0.03 s and 58 at 0.135 s, so that the same noise isn't
        // heard at each compression.
        song.AddNoise(0.3f, static_cast<std::uint32_t>(60.0f * time) + 50u)
            .LowPass(1300.0f)
            .LowPass(2600.0f)
            .HighPass(150.0f);
        starter.Add(song.Fade(0.02f, 0.02f), time, 0.8f);
        starter.Add(Sound(0.1f).AddSweep(85.0f, 55.0f, 1.0f).Decay(0.08f).Fade(0.006f, 0.02f), time, 0.75f);
    }
    // It catches, runs up and leaves the rest to the engine's own sound.
    float between = 0.075f;
    int cylinder = 0;
    // between is shortened in the body before the loop adds it, so the first gap is 0.06 s and not
    // 0.075. The next are 0.048, 0.038, 0.031 and 0.025, and from then on it stays at 0.024.
    for (float time = seconds - 0.16f; time < seconds + 0.6f; time += between, ++cylinder) {
        const Sound thump = Sound(0.09f).AddSweep(120.0f, 62.0f, 1.0f).Decay(0.07f).Fade(0.002f, 0.02f);
        const Sound knock = Sound(0.03f)
                                .AddNoise(1.0f, static_cast<std::uint32_t>(cylinder))
                                .LowPass(2200.0f)
                                .HighPass(450.0f)
                                .Decay(0.016f);
        // Full until 0.05 s after seconds, then falling in a straight line to about 0.08 at the
        // last firing. The thumps are over before the closing fade of 0.2 s starts.
        const float left = Clamp01((seconds + 0.65f - time) / 0.6f);
        starter.Add(thump, time, 0.8f * left * random.Range(0.8f, 1.0f)).Add(knock, time, 0.7f * left);
        between = std::max(between * 0.8f, 0.024f);
    }
    return starter.Fade(0.002f, 0.2f).Drive(1.2f).Normalize(0.7f).ToClip("Starter");
}

std::unique_ptr<AudioClip> MakeGearChange() {
    const Sound knock = Sound(0.08f).AddSweep(190.0f, 80.0f, 1.0f).Decay(0.06f);
    const Sound click = Sound(0.02f).AddNoise(0.6f).LowPass(4000.0f).HighPass(900.0f).Decay(0.012f);
    const Sound puff = Sound(0.22f).AddNoise(0.35f, 3).HighPass(2500.0f).Decay(0.2f);
    // One click serves twice, the second softer and 0.05 s later. The puff ends at 0.28 s, inside
    // the sound.
    return Sound(0.3f)
        .Add(knock)
        .Add(click)
        .Add(click, 0.05f, 0.7f)
        .Add(puff, 0.06f)
        .Fade(0.001f, 0.05f)
        .Normalize(0.6f)
        .ToClip("Gear Change");
}

std::unique_ptr<AudioClip> MakeReverseBeep(int frequency) {
    const Sound tone = Sound(0.5f).AddTone(static_cast<float>(frequency), 0.6f).Fade(0.01f, 0.02f);
    // The second half stays silent, so that played round and round it beeps once a second. The
    // tone has its volume already and isn't normalized.
    return Sound(1.0f).Add(tone).ToClip("Reverse Beep");
}

std::unique_ptr<AudioClip> MakeReverseMelody(std::initializer_list<float> notes, float secondsEach) {
    // Each note sounds for two steps and overlaps the next. The last ends one step after the row
    // of notes, and two silent steps remain before a repeat: eight notes of 0.2 s make 2.2 s, with
    // silence from 1.8.
    Sound melody((static_cast<float>(notes.size()) + 3.0f) * secondsEach);
    float start = 0.0f;
    for (const float note : notes) {
        Sound tongue(2.0f * secondsEach);
        tongue.AddTone(note, 0.6f).AddTone(note * 2.0f, 0.2f).AddTone(note * 3.0f, 0.1f);
        melody.Add(tongue.Decay(secondsEach).Fade(0.004f, 0.05f), start);
        start += secondsEach;
    }
    return melody.Normalize(0.7f).ToClip("Reverse Melody");
}

std::unique_ptr<AudioClip> MakeRush(float lowest, float highest) {
    constexpr float overlap = 0.5f;
    return Sound(4.0f + overlap)
        .AddNoise(1.0f, 17)
        .LowPass(highest)
        .LowPass(highest)
        .HighPass(lowest)
        .MakeSeamless(overlap)
        .Normalize(0.8f)
        .ToClip("Rush");
}

std::unique_ptr<AudioClip> MakeRain() {
    constexpr float seconds = 6.0f, overlap = 0.6f;
    Sound rain = Sound(seconds + overlap).AddNoise(1.0f, 81).LowPass(5200.0f).LowPass(7500.0f).HighPass(900.0f);
    // The bed gets a fixed level before the drops go in, so that their volumes below mean the same
    // whatever the filters left of the noise.
    rain.MakeSeamless(overlap).Normalize(0.34f);
    Random random(82);
    std::vector<Sound> drops; // on stone, leaves and puddles, which ring a little
    for (int i = 0; i < 24; ++i) {
        // The exponent spreads the drops evenly over octaves and not over hertz, from 700 to about
        // 4240 Hz. Otherwise most of them would be high.
        const float pitch = 700.0f * std::exp2(random.Range(0.0f, 2.6f));
        Sound drop =
            Sound(0.03f).AddSweep(pitch, pitch * random.Range(1.0f, 1.35f), 0.5f).Decay(random.Range(0.006f, 0.022f));
        drops.push_back(drop.Add(Sound(0.004f).AddNoise(0.5f, 83 + static_cast<std::uint32_t>(i)).Decay(0.003f))
                            .Fade(0.0004f, 0.01f));
    }
    // 24 drops are reused for 1800 hits, 300 a second, which saves drawing each one. The fourth
    // power makes most of them far away: a near of 0.5 gives a volume of 0.06, and 1 gives 0.53.
    // One that starts close to the end reaches past it, hence AddRound.
    for (int i = 0; i < 1800; ++i) {
        const float near = random.Value();
        rain.AddRound(drops[static_cast<std::size_t>(random.Range(0, 24))], random.Range(0.0f, seconds - 0.001f),
                      0.03f + 0.5f * near * near * near * near);
    }
    return rain.Normalize(0.8f).ToClip("Rain");
}

std::unique_ptr<AudioClip> MakeRelay(float pitch) {
    const Sound tip = Sound(0.006f).AddNoise(0.8f, 8).HighPass(1800.0f).Decay(0.005f);
    const Sound box = Sound(0.09f).AddTone(480.0f * pitch, 0.55f).AddTone(790.0f * pitch, 0.35f).Decay(0.05f);
    // Decay stands before the layers are added and so shortens the sweep alone; tip and box bring
    // their own.
    return Sound(0.1f)
        .AddSweep(2300.0f * pitch, 1900.0f * pitch, 0.6f)
        .Decay(0.02f)
        .Add(tip)
        .Add(tip, 0.004f, 0.5f) // its contact bounces
        .Add(box, 0.0005f)
        .Fade(0.0005f, 0.02f)
        .Normalize(0.7f)
        .ToClip("Relay");
}

// Tread blocks that slap the road, loudest near a kilohertz, and the rumble of the axle. No metre is like the last.
std::unique_ptr<AudioClip> MakeTyres() {
    constexpr float overlap = 0.6f;
    constexpr float seconds = 5.0f + overlap;
    Sound tread = Sound(seconds).AddNoise(1.0f, 61);
    // Both layers are normalized before they meet, which fixes the balance at 0.6 to 0.8 however
    // much the filters took away. They are joined into a loop only once they are mixed.
    tread.LowPass(1150.0f).LowPass(1150.0f).LowPass(2600.0f).HighPass(420.0f).HighPass(300.0f).Normalize(0.6f);
    Sound rumble = Sound(seconds).AddNoise(1.0f, 62);
    rumble.LowPass(130.0f).LowPass(160.0f).HighPass(45.0f).Normalize(0.8f);
    return tread.Add(rumble).MakeSeamless(overlap).Normalize(0.8f).ToClip("Tyres");
}

// Linings on drums: they groan at a walking pace, and rush when the wheels turn fast. As a loop.
std::unique_ptr<AudioClip> MakeBrakeRub(bool isFast) {
    constexpr float overlap = 0.3f;
    Sound rub = Sound(2.0f + overlap).AddNoise(1.0f, isFast ? 71u : 72u);
    rub.LowPass(isFast ? 1900.0f : 900.0f).HighPass(isFast ? 500.0f : 240.0f).MakeSeamless(overlap).Normalize(0.5f);
    Sound groan(2.0f); // whole swings
    const float volume = isFast ? 0.25f : 1.0f;
    // Pairs close together beat against each other: 287 and 289 Hz twice a second, 655 and 662
    // seven times. The tones in the next line are two and three times 287.
    groan.AddTone(isFast ? 655.0f : 287.0f, 0.07f * volume).AddTone(isFast ? 662.0f : 289.0f, 0.06f * volume);
    groan.AddTone(574.0f, 0.03f * volume).AddTone(861.0f, 0.03f * volume);
    return rub.Add(groan).Normalize(0.7f).ToClip("Brake Rub");
}

std::unique_ptr<AudioClip> MakeBrakeSqueak() {
    constexpr float seconds = 0.9f;
    return Sound(seconds)
        .AddSweep(2150.0f, 1850.0f, 0.6f)
        .AddSweep(3240.0f, 2760.0f, 0.3f)
        .Add(Sound(seconds).AddNoise(0.25f, 21).HighPass(2500.0f))
        .Fade(0.15f, 0.35f)
        .Normalize(0.6f)
        .ToClip("Brake Squeak");
}

std::unique_ptr<AudioClip> MakeRattle() {
    constexpr float seconds = 2.0f;
    constexpr int knocks = 30;
    Random random(23);
    Sound rattle(seconds);
    for (int i = 0; i < knocks; ++i) {
        // Each knock falls in the first half of its own slot of 0.067 s, so two are never less
        // than 0.033 s apart. The last can start at 1.967 s and ring past the end, which AddRound
        // takes care of.
        const float start = (static_cast<float>(i) + random.Range(0.0f, 0.5f)) * seconds / knocks;
        rattle.AddRound(MakeBell(random.Range(380.0f, 1400.0f), 0.06f), start, random.Range(0.15f, 0.6f));
        rattle.AddRound(Sound(0.03f).AddNoise(0.6f, 24 + i).HighPass(900.0f).Decay(0.015f), start, 0.5f);
    }
    return rattle.Normalize(0.6f).ToClip("Rattle");
}

std::unique_ptr<AudioClip> MakeWiperStroke(float pitch) {
    constexpr float seconds = 0.62f, knock = 0.5f;
    Sound stroke(seconds);
    // The rub lasts 0.05 s beyond the knock, and its fade of 0.1 s is halfway through when the
    // blade arrives.
    Sound rub = Sound(knock + 0.05f).AddNoise(0.7f, 31).HighPass(700.0f * pitch);
    for (int i = 0; i < 3; ++i) { // what is higher belongs to the rain, which would seem to pump
        rub.LowPass(3200.0f * pitch);
    }
    stroke.Add(rub.Fade(0.12f, 0.1f));
    stroke.Add(Sound(knock).AddSweep(330.0f * pitch, 390.0f * pitch, 0.05f, Wave::Triangle).Fade(0.2f, 0.2f));
    stroke.Add(Sound(0.1f).AddTone(92.0f * pitch, 0.6f).AddNoise(0.15f, 32).LowPass(500.0f).Decay(0.05f), knock);
    return stroke.Normalize(0.45f).ToClip("Wiper Stroke");
}

std::unique_ptr<AudioClip> MakeFarBang(float frequency, float seconds) {
    // All the pitches hang on frequency: 60 gives a fall from 120 to 30 Hz, with noise below 540
    // and then 240 Hz. seconds should be 0.4 or more for the first layer to fit.
    Sound bang(seconds);
    bang.Add(Sound(0.4f).AddSweep(2.0f * frequency, 0.5f * frequency, 1.0f).Decay(0.3f));
    bang.Add(Sound(0.25f).AddNoise(0.8f, 3).LowPass(9.0f * frequency).Decay(0.15f));
    bang.Add(Sound(seconds - 0.15f).AddNoise(0.7f, 7).LowPass(4.0f * frequency).Decay(seconds), 0.15f,
             0.5f); // rolls away
    return bang.Fade(0.001f, 0.3f * seconds).Normalize(0.8f).ToClip("Far Bang");
}

std::unique_ptr<AudioClip> MakeThunder(int kind) {
    Random random(static_cast<std::uint64_t>(kind) + 31);
    const float seconds = random.Range(4.5f, 7.0f);
    // A thunder uses nine seeds, up to seed + 8. Steps of 16 keep two kinds from sharing any.
    const auto seed = static_cast<std::uint32_t>(kind * 16 + 1);
    Sound thunder(seconds);
    thunder.Add(Sound(0.12f).AddNoise(0.9f, seed).LowPass(3200.0f).HighPass(300.0f).Decay(0.1f));
    thunder.Add(Sound(0.6f).AddNoise(0.8f, seed + 1).LowPass(600.0f).Decay(0.5f), 0.03f);
    for (std::uint32_t i = 0; i < 7; ++i) { // from cloud to cloud
        const float length = random.Range(0.8f, 2.0f);
        // The upper limit lets each roll end within the sound. Later ones are weaker: one that
        // begins halfway through gets 0.625 of its volume.
        const float begin = random.Range(0.1f, seconds - length);
        const float volume = random.Range(0.5f, 1.0f) * (1.0f - 0.75f * begin / seconds);
        thunder.Add(
            Sound(length).AddNoise(0.9f, seed + 2 + i).LowPass(random.Range(90.0f, 380.0f)).Fade(0.2f, 0.6f * length),
            begin, 2.2f * volume);
    }
    return thunder.Fade(0.002f, 0.4f * seconds).Drive(1.3f).Normalize(0.9f).ToClip("Thunder");
}

std::unique_ptr<AudioClip> MakeCrash() {
    Random random(11);
    Sound crash(1.1f);
    crash.Add(Sound(0.35f).AddSweep(120.0f, 45.0f, 1.0f).Decay(0.25f));
    crash.Add(Sound(0.5f).AddNoise(0.9f, 4).LowPass(2200.0f).HighPass(150.0f).Decay(0.3f));
    for (int i = 0; i < 6; ++i) { // sheet metal
        crash.Add(MakeBell(random.Range(240.0f, 900.0f), 0.35f), random.Range(0.0f, 0.12f), 0.22f);
    }
    // These come after the sheet metal, which has all begun by 0.12 s. The last ends by 0.92 s,
    // before the closing fade starts at 0.95.
    for (int i = 0; i < 14; ++i) { // splinters
        crash.Add(MakeBell(random.Range(2800.0f, 6500.0f), 0.12f), random.Range(0.05f, 0.8f),
                  random.Range(0.02f, 0.1f));
    }
    return crash.Fade(0.001f, 0.15f).Drive(1.5f).Normalize(0.85f).ToClip("Crash");
}

std::unique_ptr<AudioClip> MakeKnock(int kind) {
    const auto seed = static_cast<std::uint32_t>(120 + kind);
    Sound knock(0.9f);
    knock.Add(Sound(0.2f).AddSweep(125.0f, 58.0f, 1.0f).Decay(0.13f));
    knock.Add(Sound(0.09f).AddNoise(1.0f, seed).LowPass(1900.0f).HighPass(180.0f).Decay(0.05f), 0.001f, 0.8f);
    if (kind > 0) { // a panel, whose tones don't fit each other
        for (const float frequency : {212.0f, 347.0f, 519.0f, 883.0f}) {
            knock.Add(Sound(0.6f).AddTone(frequency * (kind > 1 ? 1.23f : 1.0f), 0.28f).Decay(0.34f), 0.002f);
        }
    }
    // Only kinds above 1 rattle. The five hits come 0.09 s apart from 0.14 s on, with volumes of
    // 0.3, 0.15, 0.1, 0.075 and 0.06, like something loose that settles.
    for (int i = 0; kind > 1 && i < 5; ++i) {
        const Sound rattle = Sound(0.04f).AddNoise(1.0f, seed + 10u).HighPass(1400.0f).LowPass(5200.0f).Decay(0.025f);
        knock.Add(rattle, 0.14f + 0.09f * static_cast<float>(i), 0.3f / static_cast<float>(i + 1));
    }
    return knock.Fade(0.001f, 0.15f).Normalize(0.85f).ToClip("Knock");
}

// It sticks and slips, many times a second and never evenly.
std::unique_ptr<AudioClip> MakeScrape(bool isMetal) {
    constexpr float overlap = 0.4f, seconds = 3.0f;
    Sound scrape = Sound(seconds + overlap).AddNoise(1.0f, isMetal ? 131u : 132u);
    scrape.LowPass(isMetal ? 3600.0f : 1700.0f).HighPass(isMetal ? 700.0f : 260.0f).MakeSeamless(overlap);
    scrape.Normalize(0.35f);
    Random random(isMetal ? 133 : 134);
    // 150 slips in three seconds are 50 a second. Each lasts 0.07 s, so three or four sound at
    // once and no gaps are left.
    for (int i = 0; i < 150; ++i) {
        const float pitch = isMetal ? random.Range(900.0f, 2600.0f) : random.Range(170.0f, 520.0f);
        Sound slip = Sound(0.07f).AddSweep(pitch, pitch * random.Range(0.8f, 1.1f), 0.6f, Wave::Triangle);
        // The limit follows the pitch, so that the noise stays close to the tone of its slip.
        slip.AddNoise(0.5f, static_cast<std::uint32_t>(140 + i)).LowPass(pitch * 2.2f);
        scrape.AddRound(slip.Fade(0.006f, 0.04f), random.Range(0.0f, seconds - 0.01f), random.Range(0.1f, 0.6f));
    }
    return scrape.Normalize(0.8f).ToClip("Scrape");
}

std::unique_ptr<AudioClip> MakeRumble() {
    constexpr float ridges = 40.0f; // a second
    constexpr float seconds = 2.0f;
    Sound rumble(seconds);
    Random random(151);
    // 80 slaps come 25 ms apart. As that is a whole number, the gap across the seam is the same as
    // the others. Each lasts 50 ms and overlaps the next, and the last one runs on into the
    // beginning.
    for (int i = 0; i < static_cast<int>(ridges * seconds); ++i) {
        Sound slap = Sound(0.05f).AddSweep(150.0f, 75.0f, 1.0f).Decay(0.04f);
        slap.Add(Sound(0.02f).AddNoise(0.8f, 152).LowPass(1200.0f).HighPass(200.0f).Decay(0.015f));
        rumble.AddRound(slap.Fade(0.001f, 0.01f), static_cast<float>(i) / ridges, random.Range(0.75f, 1.0f));
    }
    return rumble.Normalize(0.8f).ToClip("Rumble");
}

} // namespace engine
