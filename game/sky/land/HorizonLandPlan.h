#pragma once
// HorizonLandPlan: what stands at the horizon of a ride: hills, trees, villages, power lines, at times a city. All of
// it follows from one seed, in the order in which the numbers are drawn. Places are pixels around the horizon and above
// it.

#include "engine/maths/Vector.h"

#include <array>
#include <cstdint>
#include <vector>

namespace sky {

enum class PrimType : std::uint8_t {
    Capsule,
    Crown,
    Ellipse,
    Rect,
    Conifer,
    Roof
};

// One drawn shape. HorizonLandRaster.cpp says what its values mean for each type.
struct Prim {
    PrimType type;
    std::uint8_t layer; // 0 far ridges, 1 near hills and cities, 2 what stands before them
    bool manMade;
    float ax, ay;
    float bx, by;
    float r;
    float s; // shade
    float minX, maxX, minY, maxY;
};

struct Hill {
    float x;
    float height;
    float half;
    float skew;
    int type; // 0 dome, 1 peak, 2 plateau, 3 rocky, 4 twin peak
};

class HorizonLandPlan {
public:
    explicit HorizonLandPlan(int seed, bool hasPalms = true);

    const int seed;
    int region = 0; // 0 plains, 1 ordinary country, 2 hills
    std::vector<Hill> hills;
    std::vector<Prim> prims;

    // Shades also say what something is made of: nature up to 0.66, then walls, then roofs.
    static float Nat(float shade) { return engine::Clamp01(shade) * 0.66f; }
    static float Wall(float shade) { return 0.68f + 0.155f * engine::Clamp01(shade); }
    static float Roofing(float shade) { return 0.845f + 0.155f * engine::Clamp01(shade); }

private:
    using Arms = std::array<engine::Vector2, 3>; // of a pylon: left, right, top

    float Draw();
    float Rand(float low, float high) { return low + (high - low) * Draw(); }
    bool Chance(float chance) { return Draw() < chance; }
    int NextInt(int low, int high);
    void Step();

    void PlanHills();
    void PlanTrees();
    void PlanPalms();
    void PlanSettlements();
    int GetZone(float u) const; // which trees grow there
    float PlantTree(float x);   // returns how far it is to the next one

    void Conifer(float x, float height);
    void RainTree(float x, float trunk, float spread);
    void BroadTree(float x, float density);
    void Palm(float x, float height);
    void Frond(engine::Vector2 top, float angle, float length);
    void Village(float from, float width);
    float House(float x);
    void WaterTank(float x, float height);
    void Gopuram(float x, float baseWidth);
    void PylonLine(float from, float length);
    Arms Pylon(float x, float height);
    void Wire(engine::Vector2 a, engine::Vector2 b, float sagPerLength);
    void City(float middle);

    void Add(PrimType type, float ax, float ay, float bx, float by, float r, float s) {
        Push({type, 2, false, ax, ay, bx, by, r, s, 0, 0, 0, 0});
    }
    void AddBuilt(PrimType type, std::uint8_t layer, float ax, float ay, float bx, float by, float r, float s) {
        Push({type, layer, true, ax, ay, bx, by, r, s, 0, 0, 0, 0});
    }
    void Push(Prim prim);

    std::uint32_t _random;
};

} // namespace sky
