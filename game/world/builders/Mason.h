#pragma once
// Mason: builds a house in its levels of detail at once. Near, windows lie in real holes of the walls; in the middle
// distance they are flat panels; far away a wall is one picture.
//
// A house stands on the ground at y = 0 and looks along +z.

#include "game/world/builders/Model.h"
#include "game/world/builders/Surfaces.h"

#include <span>
#include <vector>

namespace world {

inline constexpr float footing = 1.5f; // metres that walls reach into the ground

// The last level of detail that shows a part.
enum class Detail {
    Near,
    Middle,
    Far
};

// A window, a door or a shop front.
struct Opening {
    float left = 0.0f; // metres from the wall's lower left corner, seen from outside
    float bottom = 0.0f;
    float width = 1.2f;
    float height = 1.3f;
    Surface panel = Surface::GrilleWindow;
    engine::Color paint = engine::Color::White();
    float depth = 0.14f;  // metres from the wall's face to the panel
    bool hasHood = false; // a slab above it, against sun and rain
};

struct Wall {
    engine::Vector3 corner; // lower left, seen from outside
    engine::Vector3 right;  // of length 1, seen from outside: -x for a wall that looks along +z
    float width = 1.0f;
    float height = 1.0f;
    engine::Color coat{};
    engine::Color trim{}; // of hoods and sills
    std::vector<Opening> openings{};

    engine::Vector3 GetOutside() const { return Cross(engine::Vector3::Up(), right); }

    // `out` metres before the wall's face.
    engine::Vector3 At(float along, float up, float out = 0.0f) const;
};

class Mason {
public:
    // Near and in the middle distance.
    void AddWall(const Wall& wall);
    // All walls of some floors far away: `picture` stands for one bay of one floor. Upper floors come last, and aren't
    // larger than those below them.
    void AddFarWalls(float width, float depth, float bottom, float height, engine::Color paint, Surface picture,
                     int floors);
    // Closes the walls where nobody sees any more what stands on the roof.
    void AddLid(float width, float depth, float height, engine::Color coat);
    void AddBox(engine::Vector3 center, engine::Vector3 size, engine::Color coat, Detail last = Detail::Middle,
                int sides = engine::BoxSides::all);
    // A flat piece, seen from both sides. Corners clockwise from outside, from the lower left.
    void AddSheet(const engine::Vector3 (&corners)[4], engine::Color coat, Detail last = Detail::Middle);
    // One of the painted shop boards, with its face along `wall`, tilted a little towards the street.
    void AddSignBoard(const Wall& wall, float left, float bottom, float width, float height, int board);
    void AddLathe(engine::Vector3 center, std::span<const engine::Vector2> profile, engine::Color coat,
                  Detail last = Detail::Middle);
    void AddCollider(engine::Vector3 center, engine::Vector3 size) { _model.boxes.push_back({center, size}); }

    // The mesh of one level, for shapes of one's own.
    engine::MeshData& GetLevel(Detail detail) { return _levels[static_cast<int>(detail)]; }

    // Darkens the feet of the walls, lays the surfaces and hands the house over.
    Model Finish();

private:
    void AddNearWall(const Wall& wall);
    void AddOpening(engine::MeshData& mesh, const Wall& wall, const Opening& opening);

    engine::MeshData _levels[3];
    engine::MeshData _distant; // a fourth level for flat roofs: nothing but the far walls and a lid
    bool _hasLid = false;
    engine::MeshData _shadow;
    bool _hasWalls = false;
    engine::Bounds _core{}; // see MeshData::core
    Model _model;
};

} // namespace world
