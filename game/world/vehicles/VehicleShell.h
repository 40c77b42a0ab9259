#pragma once
// VehicleShell: the body of a vehicle, as rings across it from back to front with a skin between them.
//
// A place on it is named by z and a row: Belt + 0.5 is half way up the side windows. Wheel arches add rings to what
// lies below the flank only.

#include "game/world/vehicles/VehicleMesh.h"

#include <array>
#include <functional>
#include <span>

namespace world::vehicles {

struct Station {
    float z, floor, belt, top, wide, topWide; // heights and half widths
    int last = 2;                             // level of detail that still has it
    bool isArch = false;                      // bends only what lies below the shoulder
    float sill = 0;                           // the floor before the arch was cut
};

struct Axle {
    float z, y, radius; // of the arch
};

// From the middle of the floor up to the middle of the roof.
inline constexpr int Under = 0, Sill = 1, Flank = 2, Shoulder = 3, Belt = 4, Rail = 5, Edge = 6, Middle = 7,
                     rowCount = 8;

inline constexpr engine::Color hole = engine::Color::White(); // as the colour of a skin

struct Pane {
    float from, to;
};

class Shell {
public:
    // `round` is the radius of the roof's edges, `flank` the height at which the sides are widest.
    Shell(engine::MeshData& mesh, const std::vector<Station>& table, std::span<const Axle> axles, int detail,
          float round = 0.09f, float flank = 0.56f);

    // On the right for `side` 1; rows in between are shares of the way.
    engine::Vector3 At(float side, float z, float row, float out = 0) const;

    // `pick` gives the colour of a band above a row, at z.
    void Skin(const std::function<engine::Color(float z, int row)>& pick, bool hasBands = false);
    // From one place along z to another, and between two rows, on both sides.
    void Patch(float from, float to, float low, float high, engine::Color color, int submesh = 0, float out = 0);
    // A strip along the sides at the same height everywhere.
    void Strip(float from, float to, float low, float high, engine::Color color, float out = 0.01f);
    // Side windows between two places, with what is solid between them.
    void Windows(float from, float to, std::span<const Pane> panes, engine::Color pillar, float low = 0.07f,
                 float high = 0.93f);
    // Front or rear window: the band from the roof's edges to the middle.
    void Screen(float from, float to);

private:
    using Ring = std::array<engine::Vector2, rowCount>;

    void CutArches(const std::vector<Station>& kept, std::span<const Axle> axles, std::vector<Station>& all) const;
    Ring MakeRing(const Station& station) const;
    std::vector<float> FindCuts(float from, float to, float margin) const;
    std::vector<int> ChooseRows(bool hasBands) const;
    void AddBand(std::size_t ring, std::size_t next, int low, int high, engine::Color color);
    void AddEnd(bool isFront, const std::vector<int>& rows, const std::function<engine::Color(float, int)>& pick);
    Touching FindTouching() const;

    engine::MeshData& _mesh;
    int _detail;
    float _round, _flank;
    std::vector<float> _z;
    std::vector<Ring> _rings;
    std::vector<std::size_t> _base; // numbers of the rings that aren't arches
};

struct Cabin {
    float back, front; // side windows
    Pane rear, windscreen;
};

// The usual colours of a skin: holes for the cabin's windows, `low` below the flank.
std::function<engine::Color(float, int)> CarSkin(const Cabin& cabin, int detail, engine::Color paint, engine::Color low,
                                                 bool hasRoof = false);

} // namespace world::vehicles
