#pragma once
// StartUp: what runs before the first frame, in four waves. Each folder of the game lists its steps in its file
// Registration.cpp; the folders stand in their order in the source file.

#include "engine/core/Enum.h"

GAME_ENUM(StartUpWave, int, Registration, BeforeSplash, BeforeFirstScene, AfterFirstScene)

class StartUp {
public:
    // What a step throws is logged, and the next one runs.
    static void Run(StartUpWave wave);
};
