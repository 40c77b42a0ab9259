#pragma once
// Stills: pictures that players and developers take of the running game.

namespace engine {

class Stills {
public:
    // "picture FILE.png [WIDTHxHEIGHT] [SMOOTH]" and "render.counters".
    static void AddConsoleCommands();

    // F12 saves what is on the screen, drawn finer, in the data folder's "pictures".
    static void SaveWhenAsked();
};

} // namespace engine
