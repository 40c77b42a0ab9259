#pragma once
// StartUp: what runs before the first frame, in four waves. The steps are all in the source file, in their order.

#include "engine/core/Enum.h"

GAME_ENUM(StartUpWave, int, Registration, BeforeSplash, BeforeFirstScene, AfterFirstScene)

class StartUp {
public:
    // What a step throws is logged, and the next one runs.
    static void Run(StartUpWave wave);
};
