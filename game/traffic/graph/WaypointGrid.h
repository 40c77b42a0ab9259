#pragma once
// WaypointGrid: finds what is near a place, by ids. Square cells on the ground; distances count height, too.

#include "engine/maths/Vector.h"

#include <algorithm>
#include <cstdint>
#include <unordered_map>
#include <vector>

namespace traffic {

class WaypointGrid {
public:
    explicit WaypointGrid(float cellSize = 10.0f) : _cellSize(std::max(cellSize, 0.01f)) {} // metres

    void Add(int id, engine::Vector3 position) { _cells[GetKey(FindCell(position))].push_back({id, position}); }

    void Remove(int id, engine::Vector3 position) {
        const auto cell = _cells.find(GetKey(FindCell(position)));
        if (cell != _cells.end()) {
            std::erase_if(cell->second, [id](const Entry& entry) { return entry.id == id; });
            if (cell->second.empty()) {
                _cells.erase(cell);
            }
        }
    }

    // Calls `visit(id)` for all within the radius, those at its very end included.
    template <class Visit>
    void VisitAround(engine::Vector3 position, float radius, Visit&& visit) const {
        const float reach = radius * radius;
        const int rings = CountRings(radius);
        const auto check = [&](const std::vector<Entry>& cell) {
            for (const Entry& entry : cell) {
                if ((entry.position - position).SquareLength() <= reach) {
                    visit(entry.id);
                }
            }
        };
        for (int ring = 0; ring <= rings; ++ring) {
            VisitRing(FindCell(position), ring, check);
        }
    }

    // The nearest that `accepts(id)`, or -1. What lies at `maxDistance` is too far.
    template <class Accepts>
    int FindNearest(engine::Vector3 position, float maxDistance, Accepts&& accepts) const {
        int nearest = -1;
        float best = maxDistance * maxDistance;
        const int rings = CountRings(maxDistance);
        const auto check = [&](const std::vector<Entry>& cell) {
            for (const Entry& entry : cell) {
                const float distance = (entry.position - position).SquareLength();
                if (distance < best && accepts(entry.id)) {
                    best = distance;
                    nearest = entry.id;
                }
            }
        };
        for (int ring = 0; ring <= rings; ++ring) {
            const float closest = static_cast<float>(ring - 1) * _cellSize; // that anything in this ring can be
            if (nearest >= 0 && closest > 0 && closest * closest > best) {
                break;
            }
            VisitRing(FindCell(position), ring, check);
        }
        return nearest;
    }

private:
    struct Entry {
        int id;
        engine::Vector3 position;
    };
    struct Cell {
        int x;
        int z;
    };

    Cell FindCell(engine::Vector3 position) const {
        return {engine::FloorToInt(position.x / _cellSize), engine::FloorToInt(position.z / _cellSize)};
    }
    static std::uint64_t GetKey(Cell cell) {
        return static_cast<std::uint64_t>(static_cast<std::uint32_t>(cell.x)) << 32 |
               static_cast<std::uint32_t>(cell.z);
    }
    int CountRings(float distance) const {
        return _cells.empty() ? -1 : std::max(1, engine::CeilToInt(distance / _cellSize));
    }

    // The square of cells that lies `ring` cells away from the middle one.
    template <class Check>
    void VisitRing(Cell middle, int ring, Check&& check) const {
        const auto visit = [&](int x, int z) {
            const auto cell = _cells.find(GetKey({middle.x + x, middle.z + z}));
            if (cell != _cells.end()) {
                check(cell->second);
            }
        };
        for (int x = -ring; x <= ring; ++x) {
            const bool isSide = x == -ring || x == ring;
            for (int z = -ring; z <= ring; z += isSide ? 1 : 2 * ring) {
                visit(x, z);
            }
        }
    }

    float _cellSize;
    std::unordered_map<std::uint64_t, std::vector<Entry>> _cells;
};

} // namespace traffic
