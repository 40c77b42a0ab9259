#pragma once
// TextureLimits: what pictures may take on the graphics card. Small machines do without their finest sizes.

namespace engine {

struct TextureLimits {
    int mipLimit = 0;           // so many times each picture with mips is halved
    float memoryMB = 2048.0f;   // once textures take more, new ones are halved
    int mostReduction = 2;      // up to so many times
    int mostFileRequests = 256; // at a time; all that is drawn is made by program, so that there are none

    // How many times finer along than across a road may be read that one sees at a flat angle; 1 blurs it. Only
    // graphics cards do that without effort. For textures that are made from then on.
    float anisotropy = 1.0f;

    // Whether far pictures change smoothly from one size to the next; without a graphics card, reading both takes twice
    // as long. For textures that are made from then on.
    bool blendsMips = true;

    static TextureLimits& Get();
};

} // namespace engine
