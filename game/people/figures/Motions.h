#pragma once
// Motions: what people can be seen doing. Each is a function of time that poses any body; the clips of the crowd are
// these, baked.

#include "engine/core/Enum.h"
#include "game/people/figures/Poser.h"

namespace people {

struct Gait;

// Their names are those of the clips. Still and Walk last equally long, so that half of each is a slow walk.
GAME_ENUM(Motion, int, Stand, StandBored, Still, Walk, WalkCarrying, Run, SitDown, Sit, StandUp, Sleep, Phone,
          ReadPhone, Wave, Greet, Talk, Eat, SitTalkLeft, SitTalkRight, LookOutLeft, LookOutRight, Drive, Lie, Bathe,
          Wash, Pick, SitLow, Smoke)

struct MotionInfo {
    float length;               // seconds
    int framesPerSecond = 15;   // that it takes to look smooth
    bool isLoop = true;         // else it holds its end
    const Gait* gait = nullptr; // of those that get ahead
};

const MotionInfo& GetInfo(Motion motion);

// Seated people are drawn above the floor below their seat, 0.49 m lower. Sitting down begins `seatDepth` before it.
inline constexpr float seatDepth = 0.33f;  // metres
inline constexpr float seatHeight = 0.49f; // metres
// A figure that sits low, on a step or in a boat, is drawn above the place of its feet, this much below what it sits
// on.
inline constexpr float stepHeight = 0.33f; // metres

void MakePose(Poser& poser, Motion motion, float seconds);

// On the back, the head towards -z; the origin is the middle of the mattress.
void PoseLie(Poser& poser, float seconds);

// Between standing before a seat (0) and sitting (1); `bow` leans him forwards, in degrees.
void PoseSit(Poser& poser, float seconds, float share, float bow = 0);

} // namespace people
