#pragma once
// Stills: pictures that players and developers take of the running game.

namespace engine {

class Stills {
public:
    // "picture FILE.png [WIDTHxHEIGHT] [SMOOTH]" and "render.counters".
    static void AddConsoleCommands();

    // What the command has asked for since the last frame: now everything stands where it is drawn, cameras too.
    static void TakeAsked();

    // F12 saves what is on the screen, drawn finer, in the data folder's "pictures".
    static void SaveWhenAsked();
};

} // namespace engine
