#pragma once
// BusPhoto: what a photograph of a bus shows.

#include "game/garage/BusOutfit.h"

namespace menus {

// From where: all but the last two look at its right side, which the light falls on. Side is for small cards, on which
// many liveries are compared, and taken more quickly.
GAME_ENUM(BusShot, int, Whole, Side, Front, Wheel, Roof, Inside, Cabin)

struct BusPhoto {
    world::BusDesign design;
    garage::BusOutfit outfit;
    BusShot shot = BusShot::Whole;
    engine::Color backdrop = engine::Color::FromHex(0xD9CDBB); // a clear one lets the bus be cut out
    std::string mount = {};                                    // for Cabin: what is looked at from nearby
    bool isKept = false;                                       // for the next start of the game
    RECORD(BusPhoto, design, outfit, shot, backdrop, mount, isKept)
    bool operator==(const BusPhoto&) const = default;
};

} // namespace menus
