#include "engine/render/DrawList.h"

#include <algorithm>
#include <bit>
#include <numeric>
#include <tuple>
#include <utility>

namespace engine {

namespace {

constexpr std::uint32_t freePlace = ~0u;

std::uint64_t VersionOf(const ShaderValues* values) { return values ? values->GetVersion() : 0; }

std::size_t Hash(const DrawLook& look) {
    std::uint64_t hash = reinterpret_cast<std::uintptr_t>(look.mesh) >> 4;
    const auto mix = [&hash](std::uint64_t value) { hash = (hash ^ value) * 0x9E3779B97F4A7C15ull; };
    mix(reinterpret_cast<std::uintptr_t>(look.material) >> 4);
    mix(VersionOf(look.slotOverrides) << 32 ^ VersionOf(look.overrides));
    mix(static_cast<std::uint64_t>(look.submesh) << 8 | static_cast<std::uint64_t>(look.submeshCount) << 2 |
        look.isMirrored << 1 | look.isTwoSided);
    return hash >> 32;
}

// Queue, distance, material, values. The distance counts in steps, each twice as far as the last: at much the same one,
// what has the same material comes together, as changing it takes longer than some pixels that are hidden later. Walls
// come before the boards on them, whose materials are newer: from afar both are equally deep, and the last one shows.
auto GetSolidPlace(const DrawBatch& batch) {
    const DrawLook& look = batch.look;
    const std::uint32_t step = std::bit_cast<std::uint32_t>(batch.nearest) >> 24; // of its square
    return std::tuple(look.material->renderQueue, step, look.material->GetId(), VersionOf(look.slotOverrides),
                      VersionOf(look.overrides), batch.nearest);
}

} // namespace

bool DrawLook::operator==(const DrawLook& other) const {
    return mesh == other.mesh && material == other.material && submesh == other.submesh &&
           submeshCount == other.submeshCount && isMirrored == other.isMirrored && isTwoSided == other.isTwoSided &&
           VersionOf(slotOverrides) == VersionOf(other.slotOverrides) &&
           VersionOf(overrides) == VersionOf(other.overrides);
}

void DrawList::Clear() {
    _entries.clear();
    _looks.clear();
    _batches.clear();
    std::ranges::fill(_table, freePlace);
}

void DrawList::Add(const DrawLook& look, const Instance& instance, float distance) {
    if (!gathersAlike) {
        _lastLook = static_cast<std::uint32_t>(_looks.size());
        _looks.push_back({.look = look});
    } else if (_lastLook >= _looks.size() || !(_looks[_lastLook].look == look)) {
        _lastLook = FindLook(look);
    }
    DrawBatch& batch = _looks[_lastLook];
    batch.nearest = batch.instanceCount == 0 ? distance : std::min(batch.nearest, distance);
    ++batch.instanceCount;
    _entries.push_back({instance, _lastLook, distance});
}

std::uint32_t DrawList::FindLook(const DrawLook& look) {
    if (_table.size() < _looks.size() * 2 + 2) {
        GrowTable();
    }
    std::size_t place = Hash(look) & (_table.size() - 1);
    while (_table[place] != freePlace && !(_looks[_table[place]].look == look)) {
        place = (place + 1) & (_table.size() - 1);
    }
    if (_table[place] == freePlace) {
        _table[place] = static_cast<std::uint32_t>(_looks.size());
        _looks.push_back({.look = look});
    }
    return _table[place];
}

void DrawList::GrowTable() {
    _table.assign(std::max<std::size_t>(_table.size() * 2, 256), freePlace);
    for (std::uint32_t i = 0; i < _looks.size(); ++i) {
        std::size_t place = Hash(_looks[i].look) & (_table.size() - 1);
        while (_table[place] != freePlace) {
            place = (place + 1) & (_table.size() - 1);
        }
        _table[place] = i;
    }
}

void DrawList::GatherSolid(std::vector<Instance>& output) {
    _order.resize(_looks.size());
    std::iota(_order.begin(), _order.end(), 0u);
    std::ranges::sort(_order, {}, [this](std::uint32_t look) { return GetSolidPlace(_looks[look]); });
    std::uint32_t next = static_cast<std::uint32_t>(output.size());
    output.resize(output.size() + _entries.size());
    for (const std::uint32_t look : _order) {
        _looks[look].firstInstance = next;
        next += _looks[look].instanceCount;
        _batches.push_back(_looks[look]);
    }
    for (const std::uint32_t number : SortByDistance()) {
        const Entry& entry = _entries[number];
        output[_looks[entry.look].firstInstance++] = entry.instance;
    }
}

std::span<const std::uint32_t> DrawList::SortByDistance() {
    // Distances aren't negative, so that their bits sort as they do. The number of the entry stands below them.
    _keys.resize(_entries.size());
    for (std::uint32_t i = 0; i < _entries.size(); ++i) {
        _keys[i] = std::uint64_t{std::bit_cast<std::uint32_t>(_entries[i].distance)} << 32 | i;
    }
    std::ranges::sort(_keys);
    _order.resize(_entries.size());
    std::ranges::transform(_keys, _order.begin(), [](std::uint64_t key) { return static_cast<std::uint32_t>(key); });
    return _order;
}

void DrawList::GatherSpots() {
    constexpr int cornersOfSpot = 4;
    const auto getKind = [this](std::uint32_t number) {
        const DrawLook& look = _looks[_entries[number].look].look;
        return std::pair(look.mesh, look.material->renderQueue);
    };
    for (auto first = _order.begin(); first != _order.end();) {
        const auto kind = getKind(*first);
        const auto end =
            std::find_if(first, _order.end(), [&](std::uint32_t number) { return getKind(number) != kind; });
        if (kind.first->GetVertexCount() == cornersOfSpot) {
            std::ranges::stable_sort(first, end, {}, [this](std::uint32_t number) { return _entries[number].look; });
        }
        first = end;
    }
}

void DrawList::GatherTransparent(std::vector<Instance>& output) {
    _order.resize(_entries.size());
    std::iota(_order.begin(), _order.end(), 0u);
    std::ranges::stable_sort(_order, [this](std::uint32_t a, std::uint32_t b) {
        const int queueA = _looks[_entries[a].look].look.material->renderQueue;
        const int queueB = _looks[_entries[b].look].look.material->renderQueue;
        return queueA != queueB ? queueA < queueB : _entries[a].distance > _entries[b].distance;
    });
    GatherSpots();
    std::uint32_t lastLook = freePlace;
    for (const std::uint32_t number : _order) {
        const Entry& entry = _entries[number];
        if (entry.look != lastLook) {
            _batches.push_back(
                {.look = _looks[entry.look].look, .firstInstance = static_cast<std::uint32_t>(output.size())});
            lastLook = entry.look;
        }
        ++_batches.back().instanceCount;
        output.push_back(entry.instance);
    }
}

} // namespace engine
