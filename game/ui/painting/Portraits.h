#pragma once
// Portraits: people painted from the front, on a round ground: passengers who think about a price, drivers, whoever is
// chosen from a list.
//
//   AddPainted(parent, "Lakshmi", [] { return PaintPortrait({.hair = Hairstyle::Bun, .isWoman = true}, 256); }, size);

#include "game/ui/painting/Painting.h"

#include <cstdint>

namespace ui {

GAME_ENUM(Hairstyle, int, Short, Parted, Curly, Long, Bun, Turban, Cap, Bald)
GAME_ENUM(BeardStyle, int, None, Moustache, Full)
GAME_ENUM(Mood, int, Happy, Unsure, Upset)

struct Sitter {
    Hairstyle hair = Hairstyle::Short;
    BeardStyle beard = BeardStyle::None;
    bool hasGlasses = false;
    bool isWoman = false;
    std::uint32_t skin = 0xB9794B;
    std::uint32_t hairColor = 0x2A2226;
    std::uint32_t wear = 0x2F5FA8; // turban or cap
    std::uint32_t shirt = 0xF4EFE6;
    std::uint32_t ground = 0xFFB422;
    Mood mood = Mood::Happy;
};

Painting PaintPortrait(const Sitter& sitter, int size);

} // namespace ui
