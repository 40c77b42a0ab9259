#pragma once
// The pieces of the bus, for BusBuilder.

#include "game/world/builders/BusBuilder.h"
#include "game/world/builders/Surfaces.h"

#include <array>

namespace world {

constexpr int Slot(BusSlot slot) { return static_cast<int>(slot); }

// Coats of the trim.
engine::Color Rubber();
engine::Color Plastic();  // dark grey
engine::Color Laminate(); // the light lining of the cabin
engine::Color Steel();
engine::Color Chrome();
engine::Color RailYellow();

// What is drawn as on a city bus of 12 m, at its front or its back, is moved by this.
inline engine::Matrix4x4 MoveBy(engine::Vector3 way) {
    return engine::Matrix4x4::Trs(way, engine::Quaternion::Identity(), engine::Vector3::One());
}
inline constexpr float drawnFront = 6.0f;

struct BusPanes {
    engine::MeshData windscreen;
    engine::MeshData rearWindow;
    engine::MeshData driverWindow;
    engine::MeshData window; // one on the right, with its middle at z = 0; all others between two pillars are like it
};

// The skin, seen from outside, and its lining, seen from inside; the panes come apart. `isFar` has fewer pieces,
// painted panes and no lining.
BusPanes AddBusShell(engine::MeshData& mesh, const BusMeasures& bus, bool isFar);

// The housing of an outer mirror, turned to the driver; `side` is -1 on the left.
engine::Matrix4x4 GetMirrorPlace(float side);
inline constexpr engine::Vector2 mirrorSize{0.25f, 0.45f};
inline constexpr float mirrorTurn = 22.0f; // degrees

// Lamps, bumpers, mirrors, grilles, what stands on the roof, and what is written on all of them.
void AddBusFittings(engine::MeshData& mesh, const BusDesign& design, const BusMeasures& bus);

// What is written on the bus: a part of Surface::BusBoards, in shares of the picture.
struct BusBoard {
    engine::Vector2 low, high;
};

inline constexpr BusBoard destinationBoard{{0, 0}, {1, 0.25f}};
inline constexpr BusBoard plateBoard{{0.5f, 0.625f}, {1, 0.75f}}; // all but its number
// The first of ten digits that stand side by side.
inline constexpr float digitStep = 0.1f;
inline constexpr BusBoard plateDigit{{0, 0.76f}, {digitStep, 0.855f}};
inline constexpr BusBoard routeDigit{{0.015f, 0.865f}, {0.085f, 0.99f}};

// What one sits or lies on, written above the windows, one word above the other.
inline constexpr std::array classWords = {"CITY BUS", "EXPRESS", "SEMI SLEEPER", "SLEEPER"};
constexpr BusBoard GetClassBoard(std::size_t word) {
    constexpr float height = 0.0625f;
    const float low = 0.25f + height * static_cast<float>(word);
    return {{0, low}, {0.5f, low + height}};
}

// `right` is that of its reader.
void AddBoard(engine::MeshData& mesh, engine::Vector3 center, engine::Vector3 right, engine::Vector2 size,
              const BusBoard& board, int slot = Slot(BusSlot::Trim));

// All that is inside.
struct BusInside {
    engine::MeshData cabin;
    engine::MeshData details;    // nobody who looks in from outside misses them
    engine::MeshData upholstery; // the cloth of the seats, white
};

// Floor, steps, wheel boxes and seats; tells where one sits.
void AddBusCabin(BusInside& inside, const BusDesign& design, std::vector<engine::Vector3>& seats);
// Panels, window frames, curtains, ceiling and lamps.
void AddBusLining(BusInside& inside, const BusDesign& design);
// In place of seats; tells where one lies.
void AddBerths(BusInside& inside, const BusDesign& design, std::vector<engine::Vector3>& berths);
// Rails with straps, or racks; and what people have brought along.
void AddPassengerComfort(BusInside& inside, const BusDesign& design);
// Dashboard, engine cover, driver's seat and the wall behind it, at the drawn front.
void AddDriverPlace(BusInside& inside, const BusDesign& design);

// The walls lean in above the sill, as the shell does: where their inner side is, from the middle.
float GetInnerWall(float height);
// Where the windows of a side are open, between the frames.
std::vector<BusStretch> GetWindows(const BusMeasures& bus, const BusDesign& design, float side);

// Pieces that many of these are made of.
void AddBar(engine::MeshData& mesh, std::initializer_list<engine::Vector3> path, engine::Color color, float radius,
            int slot = Slot(BusSlot::Lining));
void AddBall(engine::MeshData& mesh, engine::Vector3 center, float radius, engine::Color color, float tall = 1.0f,
             int slot = Slot(BusSlot::Lining));

// The painted panel before the driver, three times as wide as high. The shader adds all that moves.
inline constexpr engine::Vector2 instrumentSize{0.645f, 0.215f};
std::shared_ptr<engine::Texture> GetInstrumentTexture();

// What a driver decorates his place with, each at its own mount.
engine::MeshData BuildGarland(); // along the upper edge of the windscreen
engine::MeshData BuildShrine();

// With the hub at the origin, the outside along +x.
engine::MeshData BuildBusWheel(bool isTwin, bool isFar);
engine::MeshData BuildSteeringWheel(const BusDesign& design);
// Half a door: the hinge at the origin, the leaf towards +z.
engine::MeshData BuildDoorLeaf(float width, float height);
engine::MeshData BuildWiper(float length);
// The hinge along its upper edge at the origin.
engine::MeshData BuildLuggageFlap(const BusMeasures& bus, float side, float back, float front);
// Behind the paint of a flap on the right, with its handle. The same for all, which so are drawn at once.
engine::MeshData BuildLuggageBoard(float length);

// Where a painted vertex is to the livery: metres round the bus, from the middle of its length to the middle of the
// front, or, below 0, of the back; and metres above the road. The roof is 100 m up.
engine::Vector2 GetLiveryPlace(const BusMeasures& bus, engine::Vector3 position, engine::Vector3 normal);

} // namespace world
