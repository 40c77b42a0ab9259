#pragma once
// VehicleMesh: what the parts of road vehicles are made of, and how their faces become round.

#include "engine/render/Mesh.h"

#include <utility>
#include <vector>

namespace world::vehicles {

// The low four bits of a vertex's alpha. The shader "vehicle" knows the same numbers.
enum class Stuff {
    Paint,
    SecondPaint,
    Trim,
    Chrome,
    Cloth,
    Shirt,
    HeadLamp,
    TailLamp,
    LeftSignal,
    RightSignal,
    DarkGlass,
    Tyre,
    Rim,
    Art,
    Lacquer,
    Canvas
};
inline constexpr int leaf = 16;    // of a door: turns at the hinge at its end
inline constexpr int sprung = 32;  // follows the spring of the nearest wheel
inline constexpr int steered = 64; // turns with the front wheels
inline constexpr int person = 128; // not there in a parked vehicle

// The alpha of what the shader "vehicleglass" draws, in a submesh of its own.
enum class Glow {
    Pane,
    Head,
    Tail,
    Left,
    Right,
    Pool,
    DoorPane
};
inline constexpr int glass = 1; // that submesh

constexpr engine::Color Of(Stuff stuff, std::uint32_t hex = 0xFFFFFF, int flags = 0) {
    return engine::Color::FromHex(hex).WithAlpha(static_cast<float>(static_cast<int>(stuff) + flags) / 255.0f);
}
constexpr engine::Color Of(Glow glow) { return engine::Color::White().WithAlpha(static_cast<float>(glow) / 255.0f); }

inline constexpr engine::Color black = Of(Stuff::Trim, 0x17181A);
inline constexpr engine::Color chrome = Of(Stuff::Chrome, 0xC4C8CC);

// Corners clockwise from outside; a corner may stand twice.
void AddFacet(engine::MeshData& mesh, const engine::Vector3 (&corner)[4], engine::Color color, int submesh = 0);

// Rounds what meets at less than `crease` degrees, among the vertices from `first` on.
// `beside` are faces, as place and normal, that touch a place without having a corner there.
using Touching = std::vector<std::pair<engine::Vector3, engine::Vector3>>;
void Smooth(engine::MeshData& mesh, std::size_t first, float crease, const Touching& beside = {});

// Vertices that are the same become one.
void Weld(engine::MeshData& mesh);

} // namespace world::vehicles
