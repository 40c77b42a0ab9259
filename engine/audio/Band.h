#pragma once
// Band: music made by program. Write down who plays what when, in beats, and mix it:
//
//   Band band(80, 16);                                    // beats a minute, and how many
//   band.PlayPiano(0, 4, {54, 57, 61, 64}, 0.6f);          // for four beats; 60 is middle C, 61 the next key
//   band.PlayFlute({{0, 1.5f, 74}, {2, 2, 71, -2}});       // the second note is slid into from two keys below
//   return band.Mix("Evening");
//
// The same notes give the same samples, everywhere. A piece that loops takes the last echoes along to its beginning.

#include "engine/audio/AudioClip.h"
#include "engine/core/Random.h"

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

struct Note {
    float beat;
    float beats;
    float key;
    float from = 0.0f;     // keys above (or below) it from which it is slid into
    float strength = 1.0f; // beside that of the phrase
};

// Of a drum with two heads, as played in the south of India, tuned to the key of the piece.
enum class Stroke {
    Thom, // the low head, open
    Dhin, // both heads, ringing
    Ta,   // the rim of the high head
    Ki,   // a flat hand
    Shake // jingles
};

class Band {
public:
    Band(float beatsPerMinute, float beats, bool loops = true, float tonic = 62.0f);

    void PlayPiano(float beat, float beats, std::span<const float> keys, float strength);
    void PlayStrings(float beat, float beats, std::span<const float> keys, float strength);
    void PlayBass(float beat, float beats, float key, float strength);
    void PlayPluck(float beat, float beats, float key, float strength, float from = 0.0f, float side = 0.3f);
    // One breath, or one bow, over all notes.
    void PlayFlute(std::span<const Note> phrase, float strength = 0.6f);
    void PlayViolin(std::span<const Note> phrase, float strength = 0.6f);
    void PlayDrum(float beat, Stroke stroke, float strength);
    // Four strings that are plucked one after the other, again and again, under everything.
    void PlayDrone(float beat, float beats, float strength);

    std::unique_ptr<AudioClip> Mix(std::string name, float loudness = 0.11f);

private:
    using Samples = std::vector<float>;
    using Table = std::array<float, 2049>;

    int ToSample(float beat) const;
    float GetSeconds(float beats) const { return beats * 60.0f / _beatsPerMinute; }
    // side -1 left, 1 right; echo is the share that goes into the room.
    void Add(float beat, const Samples& sound, float volume, float side, float echo);
    void PlayLine(std::span<const Note> phrase, float volume, const Table& table, float breath, float wobble,
                  float side);
    Samples MakeDrum(Stroke stroke);
    void AddRoom();

    float _beatsPerMinute;
    float _tonic;
    bool _loops;
    std::size_t _length;
    Samples _left, _right, _roomLeft, _roomRight;
    Random _random;
    std::array<Samples, 5> _drums;
};

} // namespace engine
