#pragma once
// BusLivery: the paint of a bus as one picture, laid out as GetLiveryPlace says.

#include "engine/core/Fields.h"
#include "engine/render/Texture.h"

namespace world {

struct BusLivery {
    engine::Color body = engine::Color::FromHex(0xF2EBDC);
    engine::Color wave = engine::Color::FromHex(0xB3261E); // rises from the front wheel to the rear
    engine::Color line = engine::Color::FromHex(0xE8A326); // along the wave
    engine::Color skirt = engine::Color::FromHex(0x1F3A5F);

    RECORD(BusLivery, body, wave, line, skirt)
    bool operator==(const BusLivery&) const = default;
};

engine::Picture PaintLivery(const BusLivery& livery);

} // namespace world
