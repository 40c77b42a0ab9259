#pragma once
// CountryLand: the ground of the country as a relief: heights, and what its shader has to know of each place. Any
// thread may make it.

#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "game/country/CountryPlan.h"

#include <functional>
#include <memory>
#include <vector>

namespace country {

class CountryLand {
public:
    explicit CountryLand(const CountryPlan& plan);

    float GetHeight(engine::Vector2 place) const { return Read(_heights, place); }
    float GetShore(engine::Vector2 place) const { return Read(_shore, place); } // from the coast; below 0 in the sea
    float GetWoods(engine::Vector2 place) const { return Read(_woods, place); } // 0..1
    float GetRoad(engine::Vector2 place) const { return Read(_roads, place); }  // to the nearest
    float GetRiver(engine::Vector2 place) const { return Read(_rivers, place); }
    world::StateID GetState(engine::Vector2 place) const;

    const engine::Rect& GetArea() const { return _area; }
    float GetUnit() const { return _unit; } // all that is drawn grows with it

    engine::MeshData MakeMesh() const;
    // For content/shaders/country.glsl and countrymodel.glsl.
    std::shared_ptr<engine::Texture> PaintLand() const;
    std::shared_ptr<engine::Texture> PaintWays() const;
    std::shared_ptr<engine::Texture> PaintStates() const;

private:
    using Grid = std::vector<float>;

    std::size_t GetIndex(int x, int y) const { return static_cast<std::size_t>(y * _width + x); }
    engine::Vector2 GetPlace(int x, int y) const;
    float Read(const Grid& grid, engine::Vector2 place) const;
    void ForEachCell(const std::function<void(std::size_t i, engine::Vector2 place)>& fill) const; // on all cores
    struct Rows {
        int first = 0;
        int end = 0;
    };
    // Lowers these rows of the grid to the distance from the line, as far as `reach`.
    void Stamp(Grid& grid, Rows rows, const Line& line, float reach, bool isClosed) const;
    Grid MeasureFrom(const std::vector<Line>& lines, float reach, bool areClosed = false) const;

    void FillShore(const std::vector<Line>& coasts);
    void RaiseHills(const std::vector<Ridge>& hills);
    void ShapeGround();
    void LevelTown(engine::Vector2 middle, float radius);
    void FindStates(const std::vector<StatePlace>& places);
    void MeasureBorders();
    float GetSunShare(engine::Vector2 place) const;

    engine::Rect _area;
    float _unit;
    float _cell; // the length of a cell of the grid
    int _width;
    int _height;
    Grid _shore;
    Grid _heights;
    Grid _woods;
    Grid _roads;
    Grid _rivers;
    Grid _borders;
    std::vector<std::uint8_t> _states;
    std::vector<std::uint8_t> _neighbours; // the state on the other side of the nearest border
};

} // namespace country
