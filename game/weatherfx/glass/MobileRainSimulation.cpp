/*
 * Moves drops over a grid of cells, reading one set of buffers and writing another. Reset sizes
 * the buffers, so a Step before it has no cells to work on. Step gathers what all cells share,
 * then runs StepCell in parallel, where each cell reads its own drops and writes its own slots of
 * the moved arrays. A serial pass then files the moved drops under the cells they have reached and
 * swaps the buffers.
 */
#include "game/weatherfx/glass/MobileRainSimulation.h"

#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <numeric>

using engine::Clamp01;
using engine::Vector2;
using engine::Vector3;

namespace weatherfx {

// Spawn rolls with this direction alone. For the same seed that equals the z of Random3, which is
// why Spawn places a drop by x and y and leaves z unused.
static constexpr Vector3 thirdChance{73.156f, 52.235f, 9.151f};

// Refers to Step's own arguments, so it must not outlive that call. The workers share it and only
// read it.
struct MobileRainSimulation::Tick {
    const Settings& settings;
    const MobileRainWiperMask* mask;
    std::span<const MobileWiper> blades;
    float time;
    float deltaTime;
    float influence; // metres; 0 without
    float smallestSide;
    std::vector<float> drags; // by how many others are near
    bool spawns;
    float offset; // another one in each step, for chances
    bool refreshesDensity;

    Vector3 GetWiped(Vector2 place) const { return mask ? mask->Sample(place) : Vector3::Zero(); }
    Vector2 GetTurbulence(Vector2 place) const;
    void Wipe(const MobileWiper& blade, Droplet& drop, Vector3& wiped) const;
};

float MobileRainSimulation::Random1(Vector3 place, Vector3 direction) {
    const auto wave = [](float value) { return static_cast<float>(std::sin(static_cast<double>(value))); };
    const float sum = direction.x * wave(place.x) + direction.y * wave(place.y) + direction.z * wave(place.z);
    const float value = wave(sum) * 143758.55f;
    // Taking off the floor keeps the fraction positive for negative values too: -0.3 gives 0.7.
    return value - std::floor(value);
}

Vector3 MobileRainSimulation::Random3(Vector3 place) {
    return {Random1(place, {12.989f, 78.233f, 37.719f}), Random1(place, {39.346f, 11.135f, 83.155f}),
            Random1(place, thirdChance)};
}

// As chances of -1..1.
Vector2 MobileRainSimulation::Tick::GetTurbulence(Vector2 place) const {
    const engine::Picture& picture = *settings.m_TurbulanceTexture;
    const auto find = [](float share, int size) {
        const int texel = engine::TruncateToInt(share * static_cast<float>(size));
        // The second remainder wraps negative texels: with a size of 256, -3 becomes 253, and 320
        // becomes 64.
        return (texel % size + size) % size;
    };
    const engine::Color color =
        picture.GetPixel(find(settings.m_TurbulanceScale.x * place.x / settings.plane.x, picture.width),
                         find(settings.m_TurbulanceScale.y * place.y / settings.plane.y, picture.height));
    return {2.0f * color.r - 1.0f, 2.0f * color.g - 1.0f};
}

void MobileRainSimulation::Reset(const Settings& settings) {
    _grid = {std::max(settings.m_GridDimensions.x, 1), std::max(settings.m_GridDimensions.y, 1)};
    _capacity = std::max(settings.m_MaxDropletsInCell, 1);
    _plane = settings.plane;
    _cell = {_plane.x / static_cast<float>(_grid.x), _plane.y / static_cast<float>(_grid.y)};
    const auto cells = static_cast<std::size_t>(_grid.x) * static_cast<std::size_t>(_grid.y);
    const auto places = static_cast<std::size_t>(_capacity);
    _drops.assign(cells * places, {});
    _nextDrops = _drops;
    // The stride of places + 1 is repeated in Step, StepCell and Spawn and has to stay the same in
    // all of them.
    _movedDrops.assign(cells * (places + 1), {}); // also one that lands
    _movedTargets.assign(_movedDrops.size(), -1);
    _counts.assign(cells, 0);
    _nextCounts = _movedCounts = _counts;
    _density.assign(cells, 0.0f);
    // No real epoch equals this, so the next Step fills the densities before anything lands.
    _densityEpoch = std::numeric_limits<int>::min();
}

int MobileRainSimulation::CountDrops() const { return std::accumulate(_counts.begin(), _counts.end(), 0); }

void MobileRainSimulation::Step(float time, float deltaTime, const Settings& settings, const MobileRainWiperMask* mask,
                                std::span<const MobileWiper> blades) {
    const float smallest = std::min(_cell.x, _cell.y);
    const int epoch = engine::FloorToInt(time * 0.35f);
    // Landing is allowed in a step that has just passed a multiple of 1 / m_SpawnRate. At a rate
    // of 10 and steps of 0.02 s, time 0.21 is 0.01 past one and spawns, while 0.23 is 0.03 past
    // and does not. The rate is tested first, which keeps a zero out of the division. The epoch
    // changes about every 2.9 s.
    Tick tick{.settings = settings,
              .mask = mask,
              .blades = blades,
              .time = time,
              .deltaTime = deltaTime,
              .influence =
                  settings.m_EnableDropsInfluence ? Clamp01(settings.m_DropsInfluenceDistance) * smallest : 0.0f,
              .smallestSide = smallest,
              .drags = {},
              .spawns = settings.m_SpawnAmount > 0.0f && settings.m_SpawnRate > 0.0f &&
                        std::fmod(time, 1.0f / settings.m_SpawnRate) < deltaTime,
              .offset = std::floor(time * 10000.0f) * 0.0001f,
              .refreshesDensity = epoch != _densityEpoch};
    _densityEpoch = epoch;
    // A drop has at most _capacity - 1 others in its cell, so its count of neighbours is a valid
    // index here. With a drag of 0.2, an addition of 0.2 and steps of 0.02 s, a lone drop keeps
    // 0.961 of its speed and one with two neighbours 0.972.
    for (int near = 0; near < _capacity; ++near) {
        const float others = 1.0f + settings.m_DropsInfluenceAddition * static_cast<float>(near);
        tick.drags.push_back(std::exp(-10.0f * deltaTime * settings.m_Drag / others));
    }
    engine::ParallelFor(_counts.size(), 64, [&](std::size_t from, std::size_t to) {
        for (std::size_t cell = from; cell < to; ++cell) {
            StepCell(cell, tick);
        }
    });

    std::ranges::fill(_nextCounts, 0);
    const auto places = static_cast<std::size_t>(_capacity);
    for (std::size_t cell = 0; cell < _counts.size(); ++cell) {
        const std::size_t first = cell * (places + 1);
        for (std::size_t i = first; i < first + static_cast<std::size_t>(_movedCounts[cell]); ++i) {
            const int target = _movedTargets[i];
            // Cells are filed in order of their index, so which drops are lost from a full cell
            // does not depend on how the threads ran. A target of -1 has left the pane and is
            // dropped as well.
            if (target >= 0 && _nextCounts[static_cast<std::size_t>(target)] < _capacity) {
                int& count = _nextCounts[static_cast<std::size_t>(target)];
                _nextDrops[static_cast<std::size_t>(target) * places + static_cast<std::size_t>(count++)] =
                    _movedDrops[i];
            }
        }
    }
    // Slots beyond a cell's count may keep drops of earlier steps, so readers have to go by the
    // counts.
    _drops.swap(_nextDrops);
    _counts.swap(_nextCounts);
}

int MobileRainSimulation::FindCell(Vector2 position) const {
    // Floor, not truncation: a place just left of the pane gives -1 and is rejected, where
    // truncation would put it in column 0.
    const int x = engine::FloorToInt(position.x / _cell.x), y = engine::FloorToInt(position.y / _cell.y);
    return x >= 0 && x < _grid.x && y >= 0 && y < _grid.y ? x + _grid.x * y : -1;
}

void MobileRainSimulation::StepCell(std::size_t cell, const Tick& tick) {
    if (tick.refreshesDensity) {
        const int x = static_cast<int>(cell) % _grid.x, y = static_cast<int>(cell) / _grid.x;
        _density[cell] = Random1({static_cast<float>(x), static_cast<float>(y), std::floor(tick.time * 0.35f)},
                                 {17.23f, 43.17f, 91.71f});
    }
    const auto places = static_cast<std::size_t>(_capacity), count = static_cast<std::size_t>(_counts[cell]);
    const std::span<const Droplet> drops(&_drops[cell * places], count);
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t place = cell * (places + 1) + i;
        // The copy is moved, not the original, so each drop meets its neighbours as they were
        // before the step, whatever the order.
        _movedDrops[place] = drops[i];
        MoveDrop(_movedDrops[place], drops, tick);
        _movedTargets[place] = FindCell(_movedDrops[place].position);
    }
    // Has to be set before Spawn, which appends behind the moved drops and raises this count.
    _movedCounts[cell] = _counts[cell];
    if (tick.spawns && count < places) {
        Spawn(cell, tick);
    }
}

void MobileRainSimulation::MoveDrop(Droplet& drop, std::span<const Droplet> others, const Tick& tick) const {
    const Settings& settings = tick.settings;
    std::size_t near = 0;
    Vector2 together;
    for (const Droplet& other : others) {
        const float squared = (other.position - drop.position).SquareLength();
        // A distance of 0 leaves out the drop itself, and an influence of 0 leaves out all others.
        // Neighbours slower than 0.01 m/s do not count, so resting drops do not hold back moving
        // ones.
        if (squared > 0.0f && squared < tick.influence * tick.influence && other.velocity.SquareLength() > 1e-4f) {
            together += other.velocity;
            ++near;
        }
    }
    if (near > 0) {
        const Vector2 average = together / static_cast<float>(near);
        // The proportion is what a drop keeps of its own difference: at 0.5, a speed of 1 among an
        // average of 0.2 becomes 0.6.
        drop.velocity = average + (drop.velocity - average) * Clamp01(settings.m_DropsInfluenceProportion);
    }
    drop.velocity += settings.m_Movement * tick.deltaTime;

    const bool isTurbulent = settings.m_TurbulanceTexture != nullptr;
    const Vector2 turbulence = isTurbulent ? tick.GetTurbulence(drop.position) : Vector2::Zero();
    Vector3 wiped = tick.GetWiped(drop.position);
    // Turbulence may not slow a drop on freshly wiped glass, nor speed up one that is already over
    // the limit. Otherwise an impact of 0.1 bounds the change to 0.9..1.1.
    const float slowest = wiped.z > settings.m_WipersThreshold ? 1.0f : 1.0f - settings.m_MaxTurbulanceSpeedImpact;
    const float fastest =
        drop.velocity.Length() > settings.m_MaxDropVelocity ? 1.0f : 1.0f + settings.m_MaxTurbulanceSpeedImpact;
    const float change = 1.0f + turbulence.x * settings.m_TurbulanceSpeedImpactMultiplier * tick.deltaTime;
    drop.velocity *= engine::Clamp(change, slowest, fastest);
    // Each blade gets the place and trace that the one before it left, so the order of blades
    // matters.
    for (const MobileWiper& blade : tick.blades) {
        tick.Wipe(blade, drop, wiped);
    }
    drop.velocity *= tick.drags[near];

    const auto limit = [&settings](Vector2& velocity) {
        if (const float speed = velocity.Length(); speed > settings.m_MaxDropVelocity) {
            velocity *= settings.m_MaxDropVelocity / speed;
        }
    };
    limit(drop.velocity);
    // The sideways drift goes into this step's way and not into the stored velocity, so it does
    // not build up. It may exceed the limit, hence the second cap.
    Vector2 way = drop.velocity + turbulence * (settings.m_TurbulanceImpact * drop.velocity.Length());
    way *= settings.m_SpeedMultiplier;
    limit(way);
    if (way.Length() > 1e-4f) {
        drop.position += way * tick.deltaTime;
    }
}

// A drop that a blade meets runs along it; one that it has gone over is thrown ahead of it.
void MobileRainSimulation::Tick::Wipe(const MobileWiper& blade, Droplet& drop, Vector3& wiped) const {
    // This cosine is about 1.8 degrees as seen from the blade's start, so the band that counts as
    // on the blade widens outwards, to some 16 mm at half a metre.
    constexpr float isOnIt = 0.9995f, traceless = 0.1f;
    const Vector2 along = (blade.end - blade.start).Normalized();
    const float reach = Distance(drop.position, blade.origin);
    const bool isOnBlade = Dot((drop.position - blade.start).Normalized(), along) > isOnIt &&
                           reach > blade.GetInnerReach() && reach < blade.GetOuterReach();
    const Vector2 line = blade.end - blade.start;
    // Solves position + velocity * whenHit = start + line * whereHit, looking one second ahead. A
    // drop at (0, 0) with velocity (2, 0) meets a blade from (1, -1) to (1, 1) at 0.5 for both.
    // Parallel ways give a turn near 0, which is rejected before the quotients are used.
    const float turn = Cross(drop.velocity, line);
    const Vector2 toStart = blade.start - drop.position;
    const float whenHit = Cross(toStart, line) / turn, whereHit = Cross(toStart, drop.velocity) / turn;
    const bool crosses =
        std::fabs(turn) >= 1e-8f && whenHit >= 0.0f && whenHit <= 1.0f && whereHit >= 0.0f && whereHit <= 1.0f;
    // Kept because the first branch may replace the trace, while the throw below goes by the one
    // the drop came with.
    const Vector3 before = wiped;
    if ((isOnBlade || crosses) && wiped.z < traceless && GetWiped(drop.position - drop.velocity).z < traceless &&
        GetWiped(drop.position - drop.velocity * 2.0f).z < traceless) {
        if (isOnBlade) {
            drop.position = blade.start + along * Distance(drop.position, blade.start);
            drop.velocity = along * Dot(drop.velocity, along);
            wiped = GetWiped(drop.position);
        } else {
            // The way up to the hit stays and the rest is turned along the blade. In the example
            // above, (1, 0) remains and the other half, square to the blade, is lost.
            const Vector2 toHit = drop.velocity * whenHit;
            drop.velocity = toHit + along * Dot(along, drop.velocity - toHit);
        }
    }
    if (before.z > settings.m_WipersThreshold) {
        const Vector2 push{before.x, before.y};
        // Picks the side of the blade to which the trace leads, so the drop is thrown on in the
        // direction of the sweep.
        const Vector2 ahead = Cross(along, push) > 0.0f ? Vector2{-along.y, along.x} : Vector2{along.y, -along.x};
        // Speed along the blade is lost. With a trace of 1, a multiplier of 2 and a push of 0.1 m,
        // a drop already going 0.05 m/s ahead leaves at 0.25.
        drop.velocity =
            ahead * (before.z * settings.m_WipersSpeedMultiplier * push.Length() + Dot(drop.velocity, ahead));
        drop.position += push;
        wiped = GetWiped(drop.position);
    }
}

void MobileRainSimulation::Spawn(std::size_t cell, const Tick& tick) {
    const Settings& settings = tick.settings;
    const Vector2 corner{static_cast<float>(static_cast<int>(cell) % _grid.x),
                         static_cast<float>(static_cast<int>(cell) / _grid.x)};
    const auto toPlace = [&](float x, float y) { return Vector2{_cell.x * (corner.x + x), _cell.y * (corner.y + y)}; };
    if (tick.GetWiped(toPlace(0.5f, 0.5f)).z > settings.m_WipersThreshold) {
        return;
    }
    const Vector3 seed{tick.offset + corner.x, tick.offset + corner.y, 1.0f};
    // Runs from -0.75 to 0.9, so at a randomness of 0.55 a cell's density lies between about 0.59
    // and 1.5.
    const float varied = 0.25f + 1.65f * Clamp01(_density[cell]) - 1.0f;
    const float density = 1.0f + Clamp01(settings.m_DensityRandomness) * varied;
    // An amount of 0.3 at density 1 puts the bar at 0.997, so about 3 rolls in 1000 land a drop.
    if (Random1(seed, thirdChance) <= Clamp01(1.0f - 0.01f * settings.m_SpawnAmount * density)) {
        return;
    }
    const Vector3 where = Random3(seed);
    // The other z gives chances apart from those of the place, though both come from the same cell
    // and time.
    const Vector3 shape = Random3({seed.x, seed.y, 10.0f});
    const float randomness = Clamp01(settings.m_SizeRandomness);
    const float largest = tick.smallestSide * settings.m_MaxDropletRadius;
    const float smallest = tick.smallestSide * settings.m_MinDropletRadius;
    // An exponent above 1 draws the share towards 0, and so towards the largest radius. Without
    // randomness the exponent and the jitter are both 1.
    const float share = Clamp01(std::pow(shape.z, 1.0f + 1.7f * randomness));
    const float jitter = 1.0f + randomness * (0.65f + 0.7f * Clamp01(shape.y) - 1.0f);
    const std::size_t place =
        cell * (static_cast<std::size_t>(_capacity) + 1) + static_cast<std::size_t>(_movedCounts[cell]++);
    _movedDrops[place] = {
        .position = toPlace(where.x, where.y),
        .velocity = settings.m_Movement * (shape.x * settings.m_StartDropsVelocity * tick.deltaTime * 10.0f),
        .size = std::min(std::max(jitter * (largest + (smallest - largest) * share), smallest), largest)};
    _movedTargets[place] = static_cast<int>(cell);
}

} // namespace weatherfx
