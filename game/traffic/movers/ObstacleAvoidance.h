#pragma once
// ObstacleAvoidance: lets people in a crowd walk past each other. Each takes half of every evasion, and all of it for
// those who stand; what they want to do changes as little as possible.
//
// For each neighbour there is a half-plane of velocities with which the two don't meet within some seconds. The new
// velocity is the one nearest to the wanted that lies in all of them, or, where there is none, breaks them the least.

#include "engine/maths/Vector.h"

#include <cstdint>
#include <span>
#include <vector>

namespace traffic {

struct AvoidanceAgent {
    int id = 0;
    int companionId = 0; // he walks at his side; 0 is nobody
    // x and z of the world.
    engine::Vector2 position;
    float height = 0.0f;
    engine::Vector2 velocity; // wanted; the new one afterwards
    float radius = 0.3f;
    float maxSpeed = 1.0f;
    bool isImmovable = false; // others take all of the evasion
    int blockerId = 0;        // the agent just ahead of him, in his way; 0 is nobody
};

class ObstacleAvoidance {
public:
    float timeHorizon = 2.0f; // seconds
    int maxNeighbours = 8;    // the nearest ones count
    float lookAhead = 5.0f;   // metres beyond both bodies

    // Leads the first `count` of them. The others are only in their way.
    void Update(std::span<AvoidanceAgent> agents, std::size_t count, float deltaTime);

private:
    // What lies to the left of its direction is allowed.
    struct Line {
        engine::Vector2 point;
        engine::Vector2 direction;
    };
    struct Neighbour {
        const AvoidanceAgent* agent;
        float squaredDistance;
    };
    struct Placed {
        std::int32_t cell;
        int agent;
        bool operator<(const Placed& other) const { return cell < other.cell; }
    };

    void FillCells(std::span<const AvoidanceAgent> agents);
    int FindBlocker(const AvoidanceAgent& agent) const;
    void FindNeighbours(std::span<const AvoidanceAgent> agents, const AvoidanceAgent& agent);
    Line MakeLine(const AvoidanceAgent& self, const AvoidanceAgent& other, float deltaTime) const;
    engine::Vector2 ChooseVelocity(const AvoidanceAgent& agent);
    static bool SolveOnLine(std::span<const Line> lines, std::size_t line, float maxSpeed, engine::Vector2 wanted,
                            bool isDirection, engine::Vector2& result);
    static std::size_t Solve(std::span<const Line> lines, float maxSpeed, engine::Vector2 wanted, bool isDirection,
                             engine::Vector2& result);
    void BreakLeast(std::size_t firstBroken, float maxSpeed, engine::Vector2& result);

    int _cellSize = 1; // metres
    std::vector<Placed> _cells;
    std::vector<Neighbour> _neighbours;
    std::vector<Line> _lines, _projected;
    std::vector<engine::Vector2> _velocities;
};

} // namespace traffic
