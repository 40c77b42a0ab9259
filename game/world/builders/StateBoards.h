#pragma once
// StateBoards: pictures with writing in the script of the state where the player is: the boards above shops and at
// yards, and the backs of lorries.
//
// Everything that shows such a picture shares its texture. It is painted anew between towns, where nothing is near
// enough to be read, so the country may have any number of states.

#include "engine/render/Texture.h"
#include "game/world/builders/SurfacePainter.h"
#include "game/world/ids/WorldIds.h"

#include <memory>

namespace world {

struct StateLook;

struct StateBoards {
    int width; // pixels of each layer
    int height;
    int layers = 1;
    int textsPerLayer;
    engine::TextureSettings settings = {};

    // All but the letters. Runs on another thread.
    SurfacePainter (*paint)(const StateLook& look, int layer);
    // One text, as letters are written in the main thread, in what time its frames have left.
    void (*write)(SurfacePainter& painter, const StateLook& look, int layer, int text);
    float wear = 0.0f; // how uneven the paint has become
};

// Painted at once for the state that is shown, and from then on with all others.
std::shared_ptr<engine::Texture> MakeStateBoards(const StateBoards& boards);

// Writes everything in the script of `state` as soon as the frames have time for it.
void ShowStateBoards(StateID state);
const StateLook& GetShownLook();

} // namespace world
