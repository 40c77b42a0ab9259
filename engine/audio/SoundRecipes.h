#pragma once
// Sounds that are ready to use, drawn by program. To share one, register it under a path:
//
//   AudioClip::Register("Sounds/Click", [] { return MakeClick(); });

#include "engine/audio/AudioClip.h"

#include <initializer_list>
#include <memory>

namespace engine {

// A key or a button. 2 is an octave higher.
std::unique_ptr<AudioClip> MakeClick(float pitch = 1.0f);

// Small bells, one after the other, by their frequencies.
std::unique_ptr<AudioClip> MakeChime(std::initializer_list<float> notes, float secondsBetween = 0.12f);

// Coins that fall on each other.
std::unique_ptr<AudioClip> MakeCoins(int count);

// Two air trumpets, as a loop.
std::unique_ptr<AudioClip> MakeHorn(int lowFrequency = 311, int highFrequency = 370);
// One that plays a tune, again and again.
std::unique_ptr<AudioClip> MakeMelodyHorn(std::initializer_list<float> notes, float secondsEach);

// Air that leaves a brake or a door.
std::unique_ptr<AudioClip> MakeAirRelease(float seconds = 0.9f);

// A door with leaves that are moved by air: it hisses, and the leaves knock when they arrive.
std::unique_ptr<AudioClip> MakeDoor(bool opens, float seconds = 1.5f);

// A diesel that runs steadily, as a loop. At twice the pitch it runs twice as fast.
std::unique_ptr<AudioClip> MakeEngineLoop(float turnsPerMinute = 750.0f, int cylinders = 6);

// What a turbocharger sings at full speed, as a loop.
std::unique_ptr<AudioClip> MakeWhistle(float frequency);

// A starter that turns the engine until it catches.
std::unique_ptr<AudioClip> MakeStarter(float seconds = 1.0f);

// A lever that falls into its place, with a puff of air.
std::unique_ptr<AudioClip> MakeGearChange();

// Half a second of tone and as much silence, as a loop.
std::unique_ptr<AudioClip> MakeReverseBeep(int frequency = 1100);
// Notes of a musical box and a rest, as a loop.
std::unique_ptr<AudioClip> MakeReverseMelody(std::initializer_list<float> notes, float secondsEach);

std::unique_ptr<AudioClip> MakeTyres();
std::unique_ptr<AudioClip> MakeBrakeRub(bool isFast);

// Countless drops far off, and single ones nearby, as a loop.
std::unique_ptr<AudioClip> MakeRain();

// Wind: all tones between two frequencies, as a loop.
std::unique_ptr<AudioClip> MakeRush(float lowest, float highest);

// The relay that switches the indicators on, and with a lower pitch off again.
std::unique_ptr<AudioClip> MakeRelay(float pitch = 1.0f);

// Worn brake linings on steel.
std::unique_ptr<AudioClip> MakeBrakeSqueak();

// Loose sheet metal on something that shakes, as a loop.
std::unique_ptr<AudioClip> MakeRattle();

// A rubber blade that is drawn over glass, and knocks softly where it turns round.
std::unique_ptr<AudioClip> MakeWiperStroke(float pitch = 1.0f);

// A shell that bursts far away: a dull thump, and its echo.
std::unique_ptr<AudioClip> MakeFarBang(float frequency, float seconds);

// Metal and glass that hit something.
std::unique_ptr<AudioClip> MakeCrash();
// Sheet metal that takes a knock: 0 dull, 1 with a panel that rings, 2 with something loose.
std::unique_ptr<AudioClip> MakeKnock(int kind);

// Sheet metal that is dragged along metal, or along concrete, as a loop.
std::unique_ptr<AudioClip> MakeScrape(bool isMetal);

// Tyres on ridges across the road, as a loop: at the pitch 1 about forty a second.
std::unique_ptr<AudioClip> MakeRumble();

// A crack, and what rolls after it through the clouds; another one for each kind from 0 on.
std::unique_ptr<AudioClip> MakeThunder(int kind);

} // namespace engine
