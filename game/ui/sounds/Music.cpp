/*
 * Composes three pieces of music as lists of notes and renders each to a clip. MakeMusic picks the
 * piece; its Make function creates a Band with a tempo and a length in beats, lets the chord, drum
 * and tune functions add their parts to it, and mixes the result last. The parts share no state
 * but the Band and agree only through beat numbers counted from the start of the piece. Whoever
 * moves a chord therefore has to move the drum and tune written over it as well.
 */
#include "game/ui/sounds/Music.h"

#include "engine/audio/Band.h"

#include <algorithm>
#include <array>
#include <vector>

using namespace engine;

namespace ui {

namespace {

// One harmony and how long it lasts. Pitches are key numbers in semitones, with C at the multiples
// of 12: 38 is a D, 50 the D above it. `keys` runs from low to high, because the players leave out
// the lowest key with subspan(1).
struct Chord {
    float beats;
    float bass;
    std::vector<float> keys; // each moves as little as it can to the next chord
};

using Chords = std::vector<Chord>;

// Calls `act` with the beat on which each chord starts, the chord and the one after it. Starts are
// the sum of the lengths before, so changing one length shifts all later chords but not the tune
// or the drum.
template <class Do>
void ForEachChord(const Chords& chords, Do act) {
    float beat = 0.0f;
    for (std::size_t i = 0; i < chords.size(); ++i) {
        // The last chord is followed by the first, so that a piece that repeats is led back to its
        // beginning.
        act(beat, chords[i], chords[(i + 1) % chords.size()]);
        beat += chords[i].beats;
    }
}

// Lets a phrase be written from beat 0 and placed anywhere: a note at 1.5 moved by 16 sounds at
// 17.5. The phrase is a copy, so the caller's notes stay as they were.
std::vector<Note> MoveBy(float beats, std::vector<Note> phrase) {
    for (Note& note : phrase) {
        note.beat += beats;
    }
    return phrase;
}

// The last step of the bass on its way to the next chord, in the scale of the piece.
float GetStepTo(float next, float last, std::initializer_list<int> scale) {
    // Comes from below when the bass rises and from above when it falls or stays.
    const float way = next > last ? -1.0f : 1.0f;
    const int key = static_cast<int>(next + way) % 12;
    // A semitone away if that key is in the scale, otherwise a whole tone. In D major, from 35 up
    // to 43, 42 is F sharp and fits. In the song, from 45 down to 41, 42 does not fit, so 43 is
    // played.
    return next + (std::ranges::find(scale, key) != scale.end() ? way : 2.0f * way);
}

// --- A quiet evening at the depot: D major, with a flute that keeps to the five notes of Mohanam ---

void PlayMenuChords(Band& band) {
    // Each chord lasts one bar of four beats, and the offsets below count on that: a shorter one
    // would run into its successor.
    const Chord d{4, 38, {54, 57, 61, 64}};
    const Chord b{4, 35, {54, 57, 61, 62}};
    const Chord g{4, 43, {54, 57, 59, 62}};
    const Chord a{4, 45, {55, 59, 62, 64}};
    const Chord fSharp{4, 42, {52, 57, 61, 64}};
    const Chord e{4, 40, {55, 59, 62, 66}};
    // Has C sharp and F sharp (61, 66) where `a` has D and E (62, 64). The flute holds 78, the F
    // sharp an octave above, when this chord starts at beat 36.
    const Chord brightA{4, 45, {55, 59, 61, 66}};
    // 16 chords of 4 beats fill the 64 beats of the piece; adding or removing one means changing
    // the Band's length, the drone and the drum's bars too.
    const Chords chords = {d, b, g, a, d, fSharp, g, a, e, brightA, fSharp, b, g, a, d, a};
    ForEachChord(chords, [&](float beat, const Chord& chord, const Chord& next) {
        band.PlayPiano(beat, 2.4f, chord.keys, 0.52f);
        band.PlayPiano(beat + 2.5f, 1.4f, std::span(chord.keys).subspan(1), 0.36f);
        band.PlayBass(beat, 1.4f, chord.bass, 0.8f);
        // Seven semitones up is the fifth of the bass note.
        band.PlayBass(beat + 1.5f, 0.45f, chord.bass + 7, 0.45f);
        band.PlayBass(beat + 2, 1.4f, chord.bass, 0.65f);
        // Ends at 3.95, just before the next chord brings the note it leads to.
        band.PlayBass(beat + 3.5f, 0.45f, GetStepTo(next.bass, chord.bass, {1, 2, 4, 6, 7, 9, 11}), 0.5f);
        // Strings and broken chords wait for the fifth bar, where the flute takes over the tune.
        if (beat >= 16) {
            band.PlayStrings(beat, 3.9f, std::span(chord.keys).subspan(1), 0.55f);
            for (const int i : {0, 1, 2}) {
                // The upper three keys one after the other, an octave higher. This needs at least
                // four keys in the chord.
                const float key = chord.keys[static_cast<std::size_t>(i + 1)] + 12;
                band.PlayPluck(beat + 0.5f + static_cast<float>(i), 0.8f, key, 0.2f, 0, 0.5f);
            }
        }
    });
    band.PlayDrone(0, 64, 0.8f);
}

void PlayMenuDrum(Band& band) {
    for (int bar = 0; bar < 16; ++bar) {
        const float beat = 4.0f * static_cast<float>(bar);
        for (int i = 0; i < 8; ++i) {
            // Eight shakes a bar, the ones between the beats twice as loud.
            band.PlayDrum(beat + 0.5f * static_cast<float>(i), Stroke::Shake, i % 2 == 1 ? 0.6f : 0.3f);
        }
        // Two bars of shaker alone before the drum comes in.
        if (bar < 2) {
            continue;
        }
        band.PlayDrum(beat, Stroke::Thom, 0.8f);
        band.PlayDrum(beat + 0.5f, Stroke::Ta, 0.22f);
        band.PlayDrum(beat + 1, Stroke::Dhin, 0.45f);
        // 0.02 beats later than the even place at 1.75, so the stroke drags a little; the fill
        // below does the same.
        band.PlayDrum(beat + 1.77f, Stroke::Ki, 0.25f);
        band.PlayDrum(beat + 2, Stroke::Ta, 0.3f);
        band.PlayDrum(beat + 2.5f, Stroke::Thom, 0.55f);
        band.PlayDrum(beat + 3, Stroke::Dhin, 0.45f);
        band.PlayDrum(beat + 3.5f, Stroke::Ta, 0.28f);
        // Each fourth bar (3, 7, 11 and 15) gets two more strokes around the one at 3.5, to lead
        // into the next four.
        if (bar % 4 == 3) {
            band.PlayDrum(beat + 3.27f, Stroke::Ki, 0.25f);
            band.PlayDrum(beat + 3.77f, Stroke::Ta, 0.3f);
        }
    }
}

// Plucked strings carry the tune for the first 16 beats, then the flute plays six phrases that
// start every 8 beats from 16 to 56. All keys are D, E, F sharp, A or B, in any octave; a new note
// should keep to these. A note is written as beat, length in beats, key and, where needed, `from`.
void PlayMenuTune(Band& band) {
    const std::array<Note, 12> strings = {{{0.5f, 0.5f, 69},
                                           {1, 0.5f, 71},
                                           {1.5f, 2.5f, 74, -3},
                                           {5, 0.5f, 71},
                                           {5.5f, 2.5f, 69, 2},
                                           {8.5f, 0.5f, 66},
                                           {9, 0.5f, 69},
                                           {9.5f, 2.5f, 71, -2},
                                           {12, 1.5f, 69},
                                           {14, 0.5f, 64},
                                           {14.5f, 0.5f, 66},
                                           {15, 1.2f, 69, -3}}};
    for (const Note& note : strings) {
        band.PlayPluck(note.beat, note.beats, note.key, 0.75f, note.from);
    }
    band.PlayFlute(MoveBy(16, {{0.5f, 0.5f, 69},
                               {1, 0.5f, 71},
                               {1.5f, 1.5f, 74, -3},
                               {3, 0.5f, 71},
                               {3.5f, 0.5f, 69},
                               {4, 2.3f, 69, -3},
                               {6.5f, 0.5f, 66},
                               {7, 0.5f, 64},
                               {7.5f, 0.5f, 66}}));
    band.PlayFlute(MoveBy(
        24, {{0, 1, 69}, {1, 0.5f, 71}, {1.5f, 1.5f, 74, -3}, {3, 0.5f, 76}, {3.5f, 0.5f, 74}, {4, 2.8f, 71, 3}}));
    band.PlayFlute(MoveBy(32, {{0.5f, 0.5f, 71},
                               {1, 0.5f, 74},
                               {1.5f, 1.5f, 76, -2},
                               {3, 0.5f, 78},
                               {3.5f, 0.5f, 76},
                               {4, 2, 78, -2},
                               {6, 0.5f, 76},
                               {6.5f, 0.5f, 74},
                               {7, 0.9f, 71}}),
                   0.66f);
    band.PlayFlute(MoveBy(40, {{0, 1.5f, 69, -3},
                               {1.5f, 0.5f, 71},
                               {2, 1, 74},
                               {3, 1, 76},
                               {4, 2.4f, 74, 2},
                               {6.5f, 0.5f, 71},
                               {7, 0.5f, 69},
                               {7.5f, 0.5f, 66}}),
                   0.63f);
    band.PlayFlute(MoveBy(
        48,
        {{0, 1.5f, 71}, {1.5f, 0.5f, 69}, {2, 1, 66}, {3, 0.9f, 64}, {4, 1, 64}, {5, 0.5f, 66}, {5.5f, 2, 69, -3}}));
    band.PlayFlute(MoveBy(56, {{0, 0.5f, 66}, {0.5f, 0.5f, 64}, {1, 3.2f, 62, 2}}), 0.55f);
    // The flute's last note is over at 60.2; these three fill the rest and end exactly at beat 64.
    band.PlayPluck(61.5f, 0.5f, 66, 0.4f);
    band.PlayPluck(62, 0.5f, 69, 0.45f);
    band.PlayPluck(62.5f, 1.5f, 71, 0.5f, -2);
}

std::unique_ptr<AudioClip> MakeMenuMusic() {
    // 64 beats at 80 a minute are 48 seconds.
    Band band(80, 64);
    PlayMenuChords(band);
    PlayMenuDrum(band);
    PlayMenuTune(band);
    return band.Mix("Menu Music", 0.105f);
}

// --- Everybody is home: five bars that come to rest, in the notes of Hamsadhwani ---

void PlayRideEndChords(Band& band) {
    // The chords start at beats 0, 4, 8, 10, 12, 14 and 16: the harmony changes twice as fast
    // before the last chord, which rests for two bars.
    const Chords chords = {{4, 43, {54, 57, 59, 62}}, {4, 45, {55, 59, 62, 66}}, {2, 42, {52, 57, 61, 64}},
                           {2, 35, {54, 57, 61, 62}}, {2, 40, {55, 59, 62, 66}}, {2, 33, {55, 59, 61, 66}},
                           {8, 38, {54, 57, 59, 64}}};
    ForEachChord(chords, [&](float beat, const Chord& chord, const Chord&) {
        band.PlayPiano(beat, chord.beats, chord.keys, 0.5f);
        // The closing chord, at beat 16, is bowed more strongly than those before it.
        band.PlayStrings(beat, chord.beats - 0.1f, chord.keys, beat < 16 ? 0.7f : 0.9f);
        band.PlayBass(beat, chord.beats - 0.1f, chord.bass, 0.8f);
        // Only the first two chords have room for a second stroke at 2.5. In a chord of two beats
        // it would fall into the next one, and the last chord is left to ring.
        if (chord.beats == 4) {
            band.PlayPiano(beat + 2.5f, 1.4f, std::span(chord.keys).subspan(1), 0.34f);
            band.PlayBass(beat + 2.5f, 1.4f, chord.bass + 7, 0.5f);
        }
    });
}

void PlayRideEndTune(Band& band) {
    // Uses D, E, F sharp, A and C sharp only, and arrives on D (74) together with the last chord
    // at beat 16.
    const std::array<Note, 19> melody = {{{0.5f, 0.5f, 66},
                                          {1, 0.5f, 69},
                                          {1.5f, 1.5f, 74, -1},
                                          {3, 0.5f, 73},
                                          {3.5f, 0.5f, 69},
                                          {4, 1.5f, 69},
                                          {5.5f, 0.5f, 66},
                                          {6, 0.5f, 64},
                                          {6.5f, 0.5f, 66},
                                          {7, 1, 69, -3},
                                          {8, 1.5f, 73, -4},
                                          {9.5f, 0.5f, 74},
                                          {10, 1.5f, 78, -2},
                                          {11.5f, 0.5f, 76},
                                          {12, 1, 74},
                                          {13, 0.5f, 76},
                                          {13.5f, 0.5f, 74},
                                          {14, 1.8f, 73, 1},
                                          {16, 4, 74, -1}}};
    for (const Note& note : melody) {
        band.PlayPluck(note.beat, note.beats, note.key, 0.6f, note.from, 0.15f);
        // The piano takes a list of keys, so the single key is passed as a span of one. It doubles
        // the plucked note more softly.
        band.PlayPiano(note.beat, note.beats, std::span(&note.key, 1), 0.36f);
    }
    // A slow second voice under the melody. Its 71 at beat 12 is the B of the chord there, an
    // octave above that chord's 59.
    band.PlayFlute(std::array<Note, 4>{{{8, 1.9f, 69}, {10, 1.9f, 74, -1}, {12, 1.9f, 71}, {14, 1.8f, 69}}}, 0.32f);
    band.PlayFlute(std::array<Note, 4>{{{17.5f, 0.5f, 69}, {18, 0.5f, 76}, {18.5f, 1, 78, -2}, {19.5f, 3, 74, 2}}},
                   0.5f);
    // Rises through A, D, F sharp, A and D at 16.25, 16.5 and so on to 17.25. Each note is held
    // for 5 beats, so they pile up into one chord.
    for (int i = 0; i < 5; ++i) { // a hand that opens
        constexpr std::array<float, 5> keys = {69, 74, 78, 81, 86};
        band.PlayPiano(16.25f + 0.25f * static_cast<float>(i), 5, std::span(&keys[static_cast<std::size_t>(i)], 1),
                       0.3f);
    }
}

void PlayRideEndDrum(Band& band) {
    // The first bar has no drum, and the last chord gets a single stroke at beat 16.
    for (int bar = 1; bar < 4; ++bar) {
        const float beat = 4.0f * static_cast<float>(bar);
        band.PlayDrum(beat, Stroke::Thom, 0.6f);
        band.PlayDrum(beat + 1, Stroke::Dhin, 0.3f);
        band.PlayDrum(beat + 2.5f, Stroke::Thom, 0.4f);
        band.PlayDrum(beat + 3, Stroke::Dhin, 0.32f);
        band.PlayDrum(beat + 3.5f, Stroke::Ta, 0.2f);
    }
    band.PlayDrum(16, Stroke::Thom, 0.7f);
}

std::unique_ptr<AudioClip> MakeRideEndMusic() {
    // The chords end at beat 24; one more beat is left after them.
    Band band(76, 25, false);
    PlayRideEndChords(band);
    PlayRideEndTune(band);
    PlayRideEndDrum(band);
    return band.Mix("Ride End Music", 0.105f);
}

// --- A film song as buses play them: A minor, eight quick beats, a bowed voice and a flute that answers ---

void PlaySongChords(Band& band) {
    const Chord a{4, 45, {57, 60, 64, 69}};
    const Chord f{4, 41, {57, 60, 65, 69}};
    const Chord g{4, 43, {59, 62, 67, 71}};
    const Chord d{4, 38, {57, 62, 65, 69}};
    // Has G sharp (68) and pulls back to A minor, while `eMinor` keeps G (67). The tune depends on
    // which is used: the flute plays 79, a G, over `eMinor` at beat 57, and the violin 68 over `e`
    // at beat 74.
    const Chord e{4, 40, {59, 62, 64, 68}};
    const Chord eMinor{4, 40, {59, 64, 67, 71}};
    const Chord c{2, 36, {60, 64, 67, 72}};
    // Shares a bar with `c`, two beats each, at beats 40 to 44. That keeps the later chords on
    // whole bars.
    Chord shortE = e;
    shortE.beats = 2;
    const Chords chords = {a, f, g, a, a, f, g, a, d, g, c, shortE, a, f, g, eMinor, a, f, g, e, a, a};
    ForEachChord(chords, [&](float beat, const Chord& chord, const Chord& next) {
        // The 22 chords add up to 84 beats, and the last of them starts at beat 80.
        const bool isLast = beat >= 80;
        // Louder from beat 48, where the flute takes the lead.
        band.PlayStrings(beat, isLast ? 5.0f : chord.beats, chord.keys, beat >= 48 ? 0.62f : 0.45f);
        band.PlayBass(beat, isLast ? 4.0f : 1.3f, chord.bass, 0.85f);
        if (isLast) {
            band.PlayPiano(beat, 5, chord.keys, 0.5f);
            // Leaves out the strumming and the walking bass, so the last chord can ring out.
            return;
        }
        // Falls on 0.5, 1.5, 2.5 and 3.5, or on the first two in a chord of two beats. Halves are
        // exact in a float, so the comparison with 1.5 below is reliable.
        for (float off = 0.5f; off < chord.beats; off += 1.0f) { // a strummed answer to each beat
            band.PlayPiano(beat + off, 0.35f, std::span(chord.keys).subspan(1), off == 1.5f ? 0.42f : 0.34f);
        }
        // In a shorter chord the notes at 2 and 3.5 would sound over the next one.
        if (chord.beats == 4) {
            band.PlayBass(beat + 1.5f, 0.45f, chord.bass, 0.55f);
            band.PlayBass(beat + 2, 1.2f, chord.bass + 7, 0.7f);
            band.PlayBass(beat + 3.5f, 0.45f, GetStepTo(next.bass, chord.bass, {0, 2, 4, 5, 7, 9, 11}), 0.5f);
        }
    });
}

void PlaySongDrum(Band& band) {
    for (int bar = 0; bar < 20; ++bar) {
        const float beat = 4.0f * static_cast<float>(bar);
        for (int i = 0; i < 8; ++i) {
            // The accents, i = 2 and i = 6, fall on beats 1 and 3 of the bar, counted from 0.
            band.PlayDrum(beat + 0.5f * static_cast<float>(i), Stroke::Shake, i % 4 == 2 ? 0.8f : 0.4f);
        }
        band.PlayDrum(beat, Stroke::Thom, 0.9f);
        band.PlayDrum(beat, Stroke::Dhin, 0.45f);
        band.PlayDrum(beat + 0.5f, Stroke::Ki, 0.3f);
        band.PlayDrum(beat + 1, Stroke::Ta, 0.55f);
        band.PlayDrum(beat + 1.5f, Stroke::Ki, 0.35f);
        band.PlayDrum(beat + 2, Stroke::Ta, 0.45f);
        band.PlayDrum(beat + 2.5f, Stroke::Thom, 0.55f);
        band.PlayDrum(beat + 3, Stroke::Dhin, 0.6f);
        band.PlayDrum(beat + 3.5f, Stroke::Ta, 0.45f);
        // Every fourth bar ends with three quick strokes at 3.25, 3.5 and 3.75; the other bars run
        // this loop zero times.
        for (int i = 0; i < (bar % 4 == 3 ? 3 : 0); ++i) {
            band.PlayDrum(beat + 3.25f + 0.25f * static_cast<float>(i), i == 1 ? Stroke::Ta : Stroke::Ki, 0.4f);
        }
    }
    // The 20 bars stop at beat 80, and these two strokes land with the final chord.
    band.PlayDrum(80, Stroke::Thom, 0.9f);
    band.PlayDrum(80, Stroke::Dhin, 0.6f);
}

void PlaySongRiff(Band& band) {
    // The riff fills the 16 beats before the violin enters.
    const std::array<Note, 23> riff = {
        {{0, 0.5f, 69},     {0.5f, 0.5f, 72}, {1, 1, 76, -2},    {2, 0.5f, 74},  {2.5f, 0.5f, 72},  {3, 0.5f, 71},
         {3.5f, 0.5f, 72},  {4, 1.5f, 69},    {5.5f, 0.5f, 72},  {6, 1, 77, -1}, {7, 0.5f, 76},     {7.5f, 0.5f, 74},
         {8, 0.5f, 74},     {8.5f, 0.5f, 76}, {9, 1, 74},        {10, 0.5f, 71}, {10.5f, 0.5f, 67}, {11, 0.5f, 69},
         {11.5f, 0.5f, 71}, {12, 2, 69, 2},   {14.5f, 0.5f, 64}, {15, 0.5f, 69}, {15.5f, 0.5f, 71}}};
    for (const Note& note : riff) {
        band.PlayPluck(note.beat, note.beats, note.key, 0.7f, note.from, 0.25f);
        if (note.beat >= 4 && note.beat < 8) { // and once more between the lines of the verse
            // The second bar of the riff returns at beats 28 to 32. Its notes at 28 and 29.5 get
            // volume 0, because the violin holds its note until 30.7; those from 30 on are heard
            // and lead to the line at 32.
            band.PlayPluck(note.beat + 24, note.beats * 0.9f, note.key, note.beat < 6 ? 0.0f : 0.35f, note.from, 0.4f);
        }
    }
}

// The violin sings four lines of 8 beats from beat 16, the flute answers at 48 and 56, and the
// violin comes back at 62.5.
void PlaySongTune(Band& band) {
    band.PlayViolin(MoveBy(16, {{0, 1, 72, -1},
                                {1, 0.5f, 72},
                                {1.5f, 0.5f, 74},
                                {2, 1, 72},
                                {3, 1, 69},
                                {4, 0.5f, 69},
                                {4.5f, 0.5f, 72},
                                {5, 2.6f, 72, 2}}));
    band.PlayViolin(
        MoveBy(24, {{0, 1, 71, -2}, {1, 0.5f, 71}, {1.5f, 0.5f, 72}, {2, 1, 71}, {3, 1, 67}, {4, 2.7f, 69, -2}}));
    band.PlayViolin(MoveBy(32, {{0, 1, 74, -2},
                                {1, 0.5f, 74},
                                {1.5f, 0.5f, 76},
                                {2, 1, 77},
                                {3, 0.5f, 76},
                                {3.5f, 0.5f, 74},
                                {4, 0.5f, 74},
                                {4.5f, 0.5f, 76},
                                {5, 0.5f, 74},
                                {5.5f, 2, 71, 1}}),
                    0.64f);
    band.PlayViolin(
        MoveBy(40, {{0, 1, 72}, {1, 1, 76, -2}, {2, 0.5f, 74}, {2.5f, 0.5f, 72}, {3, 1, 71}, {4, 3, 69, 2}}));
    band.PlayFlute(MoveBy(48, {{0, 0.5f, 72},
                               {0.5f, 0.5f, 77},
                               {1, 1.5f, 81, -2},
                               {2.5f, 0.5f, 79},
                               {3, 1, 77},
                               {4, 1.5f, 79, -2},
                               {5.5f, 0.5f, 77},
                               {6, 1.5f, 74}}),
                   0.62f);
    band.PlayFlute(
        MoveBy(56,
               {{0, 0.5f, 71}, {0.5f, 0.5f, 76}, {1, 1.5f, 79, -3}, {2.5f, 0.5f, 76}, {3, 1, 74}, {4, 2.4f, 76, -2}}),
        0.62f);
    band.PlayViolin(MoveBy(62, {{0.5f, 0.5f, 69},
                                {1, 0.5f, 71},
                                {1.5f, 0.5f, 72},
                                {2, 1.5f, 72},
                                {3.5f, 0.5f, 69},
                                {4, 1, 72},
                                {5, 0.5f, 74},
                                {5.5f, 0.5f, 72},
                                {6, 1.5f, 74, -2},
                                {7.5f, 0.5f, 71},
                                {8, 1, 74},
                                {9, 1, 76}}),
                    0.66f);
    band.PlayViolin(
        MoveBy(72, {{0, 1, 76, -2}, {1, 0.5f, 74}, {1.5f, 0.5f, 71}, {2, 1, 68}, {3, 1, 71}, {4, 4.5f, 69, 2}}), 0.66f);
    // Plays over the violin's long last note and ends at beat 81, just after the final chord has
    // come in.
    band.PlayFlute(MoveBy(76, {{1, 0.5f, 76}, {1.5f, 0.5f, 79}, {2, 3, 81, -2}}), 0.4f);
}

std::unique_ptr<AudioClip> MakeRadioSong() {
    // The last chord is held for 5 beats from 80, so 86 beats leave one to spare.
    Band band(104, 86, false, 64); // the drum is tuned to the fifth
    PlaySongChords(band);
    PlaySongDrum(band);
    PlaySongRiff(band);
    PlaySongTune(band);
    return band.Mix("Radio Song", 0.105f);
}

} // namespace

std::unique_ptr<AudioClip> MakeMusic(MusicPiece piece) {
    switch (piece) {
    case MusicPiece::Menu:
        return MakeMenuMusic();
    case MusicPiece::RideEnd:
        return MakeRideEndMusic();
    case MusicPiece::RadioSong:
        // Shares the return below, which also catches a value outside the enum, so each path makes
        // a piece.
        break;
    }
    return MakeRadioSong();
}

} // namespace ui
