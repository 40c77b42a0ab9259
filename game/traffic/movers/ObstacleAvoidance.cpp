#include "game/traffic/movers/ObstacleAvoidance.h"

#include "engine/navigation/OnFoot.h"
#include "game/foundation/grid/GridMath.h"

#include <algorithm>
#include <cmath>

namespace traffic {

using engine::Vector2;
using foundation::GridCell;
using foundation::GridMath;

namespace {

constexpr float tiny = 0.00001f;

float Det(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

bool IsBeside(const AvoidanceAgent& agent, const AvoidanceAgent& companion) {
    return agent.companionId != 0 && agent.companionId == companion.id;
}

// Agents that can't move only keep off others that can't.
bool IsInTheWay(const AvoidanceAgent& agent, const AvoidanceAgent& other) {
    return &other != &agent && (!agent.isImmovable || other.isImmovable) &&
           engine::AreOnSameGround(agent.height, other.height);
}

// Whatever he evades, nobody walks into anybody: he stops, or slides past, and steps back from whoever came too near.
Vector2 StopBefore(const AvoidanceAgent& agent, const AvoidanceAgent& other, Vector2 velocity, float deltaTime) {
    constexpr float shoulders = 0.42f;   // metres between two who touch
    constexpr float steppingBack = 0.5f; // m/s
    const Vector2 way = other.position - agent.position;
    const float distance = way.Length();
    if (distance < tiny) {
        return velocity;
    }
    const float share = other.isImmovable ? 1.0f : 0.5f;
    const float fastest = std::max(share * (distance - shoulders) / std::max(deltaTime, 0.001f), -steppingBack);
    const Vector2 towards = way / distance;
    return velocity - towards * std::max(Dot(velocity, towards) - fastest, 0.0f);
}

} // namespace

void ObstacleAvoidance::Update(std::span<AvoidanceAgent> agents, std::size_t count, float deltaTime) {
    FillCells(agents);
    _velocities.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        const AvoidanceAgent& self = agents[i];
        FindNeighbours(agents, self);
        agents[i].blockerId = FindBlocker(self);
        _lines.clear();
        for (const Neighbour& neighbour : _neighbours) {
            if (!IsBeside(*neighbour.agent, self)) { // else the two would turn about each other
                _lines.push_back(MakeLine(self, *neighbour.agent, deltaTime));
            }
        }
        _velocities[i] = _lines.empty() ? self.velocity : ChooseVelocity(self);
        constexpr float near = 1.0f; // metre
        for (const Neighbour& neighbour : _neighbours) {
            if (neighbour.squaredDistance > near * near) {
                break; // they are in order
            }
            _velocities[i] = StopBefore(self, *neighbour.agent, _velocities[i], deltaTime);
        }
    }
    for (std::size_t i = 0; i < count; ++i) {
        agents[i].velocity = _velocities[i];
    }
}

// --- Who is near ---

static GridCell FindCell(Vector2 place, int size) { return GridMath::WorldToGrid({place.x, 0, place.y}, size); }

void ObstacleAvoidance::FillCells(std::span<const AvoidanceAgent> agents) {
    float widest = 0.0f;
    for (const AvoidanceAgent& agent : agents) {
        widest = std::max(widest, agent.radius);
    }
    _cellSize = static_cast<int>(std::ceil(2 * widest + lookAhead)) + 1;
    _cells.clear();
    for (std::size_t i = 0; i < agents.size(); ++i) {
        _cells.push_back({GridMath::CellKey(FindCell(agents[i].position, _cellSize)), static_cast<int>(i)});
    }
    std::stable_sort(_cells.begin(), _cells.end());
}

void ObstacleAvoidance::FindNeighbours(std::span<const AvoidanceAgent> agents, const AvoidanceAgent& agent) {
    const GridCell cell = FindCell(agent.position, _cellSize);
    _neighbours.clear();
    for (int x = -1; x <= 1; ++x) {
        for (int z = -1; z <= 1; ++z) {
            const auto [first, last] =
                std::equal_range(_cells.begin(), _cells.end(), Placed{GridMath::CellKey({cell.x + x, cell.y + z}), 0});
            for (auto placed = first; placed != last; ++placed) {
                const AvoidanceAgent& other = agents[static_cast<std::size_t>(placed->agent)];
                const float reach = agent.radius + other.radius + (agent.isImmovable ? 0 : lookAhead);
                const float squared = (other.position - agent.position).SquareLength();
                if (squared <= reach * reach && IsInTheWay(agent, other)) {
                    _neighbours.push_back({&other, squared});
                }
            }
        }
    }
    std::ranges::stable_sort(_neighbours, {}, &Neighbour::squaredDistance);
    if (_neighbours.size() > static_cast<std::size_t>(maxNeighbours)) {
        _neighbours.erase(_neighbours.begin() + maxNeighbours, _neighbours.end());
    }
}

// Within 60 degrees of his way, and an arm's length away. An agent that stands farther off is simply walked round.
int ObstacleAvoidance::FindBlocker(const AvoidanceAgent& agent) const {
    constexpr float arm = 0.7f;
    const float speed = agent.velocity.Length();
    for (const Neighbour& neighbour : _neighbours) {
        const AvoidanceAgent& other = *neighbour.agent;
        const Vector2 way = other.position - agent.position;
        const float distance = way.Length();
        if (other.isImmovable && !IsBeside(agent, other) && !IsBeside(other, agent) && speed > 0.1f &&
            distance < agent.radius + other.radius + arm && Dot(agent.velocity, way) > 0.5f * speed * distance) {
            return other.id;
        }
    }
    return 0;
}

// --- Which velocities are free ---

ObstacleAvoidance::Line ObstacleAvoidance::MakeLine(const AvoidanceAgent& self, const AvoidanceAgent& other,
                                                    float deltaTime) const {
    const Vector2 way = other.position - self.position, closing = self.velocity - other.velocity;
    constexpr float sideBySide = 0.42f; // metres
    const float squared = way.SquareLength();
    const bool isBeside = IsBeside(self, other);
    const float radius = isBeside ? sideBySide : self.radius + other.radius;
    const float share = isBeside || (other.isImmovable && !self.isImmovable) ? 1.0f : 0.5f;
    Line line;
    Vector2 change;
    // Away from the round end of the forbidden cone, or out of each other when they overlap.
    const auto leaveCircle = [&](float seconds) {
        const Vector2 out = closing - way / seconds;
        const float length = out.Length();
        const Vector2 normal = length > tiny ? out / length : Vector2{&self < &other ? 1.0f : -1.0f, 0}; // apart
        line.direction = {normal.y, -normal.x};
        change = normal * (radius / seconds - length);
    };
    const Vector2 out = closing - way / timeHorizon;
    const float along = Dot(out, way);
    if (squared <= radius * radius) {
        leaveCircle(std::max(deltaTime, 0.001f));
    } else if (along < 0 && along * along > radius * radius * out.SquareLength()) {
        leaveCircle(timeHorizon);
    } else {
        const float leg = std::sqrt(squared - radius * radius);
        line.direction = Det(way, out) > 0
                             ? Vector2{way.x * leg - way.y * radius, way.x * radius + way.y * leg} / squared
                             : Vector2{way.x * leg + way.y * radius, way.y * leg - way.x * radius} / -squared;
        change = line.direction * Dot(closing, line.direction) - closing;
    }
    line.point = self.velocity + change * share;
    return line;
}

// --- The nearest free one ---

Vector2 ObstacleAvoidance::ChooseVelocity(const AvoidanceAgent& agent) {
    const float maxSpeed = std::max(agent.maxSpeed, 1.0f);
    Vector2 velocity = agent.velocity;
    if (const std::size_t solved = Solve(_lines, maxSpeed, agent.velocity, false, velocity); solved < _lines.size()) {
        BreakLeast(solved, maxSpeed, velocity);
    }
    const float speed = velocity.Length(); // lines nearly in parallel meet far away
    return speed > maxSpeed ? velocity * (maxSpeed / speed) : velocity;
}

// The best on one line that also keeps to those before it. False when there is none.
bool ObstacleAvoidance::SolveOnLine(std::span<const Line> lines, std::size_t line, float maxSpeed, Vector2 wanted,
                                    bool isDirection, Vector2& result) {
    const Line& here = lines[line];
    const float middle = Dot(here.point, here.direction);
    const float discriminant = middle * middle + maxSpeed * maxSpeed - here.point.SquareLength();
    if (discriminant < 0) {
        return false; // all of it is too fast
    }
    float from = -middle - std::sqrt(discriminant), to = -middle + std::sqrt(discriminant);
    for (const Line& other : lines.first(line)) {
        const float denominator = Det(here.direction, other.direction);
        const float numerator = Det(other.direction, here.point - other.point);
        if (std::fabs(denominator) <= tiny) {
            if (numerator < 0) {
                return false;
            }
            continue;
        }
        const float crossing = numerator / denominator;
        (denominator >= 0 ? to : from) = denominator >= 0 ? std::min(to, crossing) : std::max(from, crossing);
        if (from > to) {
            return false;
        }
    }
    const float best = isDirection ? (Dot(wanted, here.direction) > 0 ? to : from)
                                   : engine::Clamp(Dot(here.direction, wanted - here.point), from, to);
    result = here.point + here.direction * best;
    return true;
}

// Returns the first line that can't be kept, or their number.
std::size_t ObstacleAvoidance::Solve(std::span<const Line> lines, float maxSpeed, Vector2 wanted, bool isDirection,
                                     Vector2& result) {
    const float length = wanted.Length();
    result = isDirection ? wanted * maxSpeed : length > maxSpeed ? wanted * (maxSpeed / length) : wanted;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const Vector2 before = result;
        if (Det(lines[i].direction, lines[i].point - result) > 0 &&
            !SolveOnLine(lines, i, maxSpeed, wanted, isDirection, result)) {
            result = before;
            return i;
        }
    }
    return lines.size();
}

// In a dense crowd nothing is free: as little as possible beyond every line.
void ObstacleAvoidance::BreakLeast(std::size_t firstBroken, float maxSpeed, Vector2& result) {
    float depth = 0.0f;
    for (std::size_t i = firstBroken; i < _lines.size(); ++i) {
        const Line& line = _lines[i];
        if (Det(line.direction, line.point - result) <= depth) {
            continue;
        }
        _projected.clear();
        for (const Line& other : std::span(_lines).first(i)) {
            const float determinant = Det(line.direction, other.direction);
            const bool isParallel = std::fabs(determinant) <= tiny;
            const Vector2 direction = other.direction - line.direction;
            if (direction.SquareLength() <= tiny || (isParallel && Dot(line.direction, other.direction) > 0)) {
                continue;
            }
            const Vector2 point =
                isParallel
                    ? (line.point + other.point) * 0.5f
                    : line.point + line.direction * (Det(other.direction, line.point - other.point) / determinant);
            _projected.push_back({point, direction.Normalized()});
        }
        const Vector2 before = result;
        if (Solve(_projected, maxSpeed, {-line.direction.y, line.direction.x}, true, result) < _projected.size()) {
            result = before;
        }
        depth = Det(line.direction, line.point - result);
    }
}

} // namespace traffic
