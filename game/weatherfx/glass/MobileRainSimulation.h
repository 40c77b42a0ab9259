#pragma once
// MobileRainSimulation: the drops on a pane. They land, run down or are blown up, draw each other along, and are pushed
// by wipers. The pane is a grid of cells, which hold some drops each; a drop that moves into a full one is gone. All
// places are metres from the pane's lowest left corner.

#include "engine/render/Picture.h"
#include "game/weatherfx/glass/MobileRainWiperMask.h"

#include <limits>
#include <memory>

namespace weatherfx {

struct Droplet {
    engine::Vector2 position;
    engine::Vector2 velocity; // metres a second
    float size = 0.0f;        // radius in metres
};

class MobileRainSimulation {
public:
    struct Settings {
        engine::Vector2 plane{1, 1}; // size of the pane
        MobileRainWiperMask::Resolution m_GridDimensions{64, 32};
        int m_MaxDropletsInCell = 3;

        engine::Vector2 m_Movement; // what drives drops, metres a second each second
        float m_MaxDropVelocity = 1.0f;
        float m_SpeedMultiplier = 1.0f;
        float m_StartDropsVelocity = 1.0f;
        float m_Drag = 0.2f;

        float m_SpawnRate = 150.0f;        // chances to land a second,
        float m_SpawnAmount = 0.3f;        // and how often one is taken, per cent for each cell
        float m_DensityRandomness = 0.55f; // 0..1, how much that differs from cell to cell
        float m_MaxDropletRadius = 0.2f;   // of a cell's smaller side
        float m_MinDropletRadius = 0.5f;
        float m_SizeRandomness = 0.45f;

        std::shared_ptr<const engine::Picture> m_TurbulanceTexture; // red and green lead drops astray; none is calm
        engine::Vector2 m_TurbulanceScale{1, 1};                    // its repeats over the pane
        float m_TurbulanceImpact = 0.7f;
        float m_TurbulanceSpeedImpactMultiplier = 1.0f;
        float m_MaxTurbulanceSpeedImpact = 0.1f;

        bool m_EnableDropsInfluence = false;   // drops near each other move alike
        float m_DropsInfluenceDistance = 1.0f; // of a cell's smaller side
        float m_DropsInfluenceProportion = 0.5f;
        float m_DropsInfluenceAddition = 0.2f;

        float m_WipersThreshold = 0.9f; // from there on the mask counts as just wiped
        float m_WipersSpeedMultiplier = 2.0f;
    };

    // Empties the pane. Its size, grid and cells stay as they are now until the next time.
    void Reset(const Settings& settings);
    // `mask` is none without wipers.
    void Step(float time, float deltaTime, const Settings& settings, const MobileRainWiperMask* mask = nullptr,
              std::span<const MobileWiper> blades = {});

    // Of each cell, by rows, its drops stand first among its places.
    std::span<const Droplet> GetDrops() const { return _drops; }
    std::span<const int> GetCounts() const { return _counts; }
    int GetCapacity() const { return _capacity; }
    int CountDrops() const;

    // Chance by place, 0..1, the same each time.
    static float Random1(engine::Vector3 place, engine::Vector3 direction);
    static engine::Vector3 Random3(engine::Vector3 place);

private:
    struct Tick; // what is the same for all cells in one step

    void StepCell(std::size_t cell, const Tick& tick);
    void MoveDrop(Droplet& drop, std::span<const Droplet> others, const Tick& tick) const;
    void Spawn(std::size_t cell, const Tick& tick);
    int FindCell(engine::Vector2 position) const; // -1 beyond the pane

    MobileRainWiperMask::Resolution _grid;
    int _capacity = 1;
    engine::Vector2 _plane{1, 1};
    engine::Vector2 _cell{1, 1};
    std::vector<Droplet> _drops, _movedDrops, _nextDrops;
    std::vector<int> _counts, _movedCounts, _movedTargets, _nextCounts;
    std::vector<float> _density;
    int _densityEpoch = std::numeric_limits<int>::min();
};

} // namespace weatherfx
