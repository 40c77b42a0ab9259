#pragma once
// Sculptor: builds one level of detail of a figure, of ellipses that are pulled along limbs and of bands of cloth.
//
// Each ring and each piece names the farthest level that keeps it, so one description gives all levels. A vertex's
// colour holds two bones, the second one's share, and what it is made of with how open it lies to the sky.

#include "engine/render/Mesh.h"
#include "game/people/figures/FigurePlan.h"

#include <array>
#include <functional>
#include <span>
#include <vector>

namespace people {

namespace Detail {
inline constexpr int near = 0;
inline constexpr int middle = 1;
inline constexpr int far = 2;
} // namespace Detail

// How a ring of cloth hangs: from the hips, or with each side on its own leg.
namespace Drape {
inline constexpr int none = 0;
inline constexpr int thighs = 1;
inline constexpr int shins = 2;
} // namespace Drape

struct Ring {
    engine::Vector3 center{};
    float width = 0;           // half, sideways
    float front = 0, back = 0; // half, forwards and backwards
    int bone = Bone::Hips;
    int other = -1;  // a second bone ...
    float share = 0; // ... and its share
    int last = Detail::far;
    int drape = Drape::none;
    float square = 2.0f; // 2 is round, more is boxier
};

// Rings, and how they are joined. Angles go round from the back over the right to the front.
struct Loft {
    Stuff stuff = Stuff::Top;
    Space space = Space::Trunk;
    engine::Vector3 right = engine::Vector3::Right(); // where the width goes
    engine::Vector3 ahead = engine::Vector3::Forward();
    std::array<int, 3> sides{12, 7, 4}; // by level
    float from = 0, to = 1;             // share of the way round
    int last = Detail::far;
    std::function<void(engine::Vector3&, float angle)> shape = nullptr; // on top of it all
    bool isInside = false;                                              // seen from within
};

// A point on the clothes of the trunk, or anywhere.
struct OnBody {
    OnBody(float height, float angle, float outside) : y(height), degrees(angle), away(outside) {}
    OnBody(engine::Vector3 place) : isFree(true), free(place) {}
    engine::Vector3 Get() const;

    float y = 0, degrees = 0, away = 0;
    bool isFree = false;
    engine::Vector3 free{};
};

struct BandPoint {
    OnBody left, right;
    int bone, other = -1;
    float share = 0;
    int last = Detail::far;
};

class Sculptor {
public:
    Sculptor(const Body& body, int level) : body(body), level(level) {}

    void Add(const Loft& loft, std::span<const Ring> rings);
    // A band of cloth along points on the trunk, seen from both sides.
    void AddBand(Stuff stuff, std::span<const BandPoint> points, int across, int last = Detail::middle,
                 float swell = 0.012f);
    void AddBall(engine::Vector3 center, engine::Vector3 size, Stuff stuff, int bone, Space space,
                 std::array<int, 3> sides = {8, 5, 3}, int last = Detail::far);

    engine::MeshData mesh;
    const Body& body;
    const int level;

private:
    using Triangle = std::array<std::uint32_t, 3>;

    engine::Vector3 AddRing(const Loft& loft, const Ring& ring, int sides);
    void AddFaces(std::uint32_t first, std::vector<Triangle> triangles, bool flips,
                  const std::function<std::size_t(std::size_t)>& findTwin);
    engine::Vector3 GetNormal(const Triangle& triangle) const;
};

// Reads what a vertex is made of back out of its colour.
Stuff GetStuff(const engine::Vertex& vertex);
// 0 is in the dark.
void SetOpenness(engine::Vertex& vertex, float openness);

} // namespace people
