/*
 * Turns coasts, rivers and hills given in degrees, and the cities of the world's map, into lines
 * and places in that map's units. The constructor does the building: degrees pass through Trace,
 * coasts and rivers are roughened, rivers and roads smoothed. The other methods search these lists
 * from the front; JoinWays strings the roads that FindRoad finds into one line. FindCity and
 * FindRoad hand out pointers into the plan's own vectors, which must not change while such a
 * pointer is in use.
 */
#include "game/country/CountryPlan.h"

#include "engine/maths/Noise.h"
#include "engine/maths/Spline.h"

#include <algorithm>

using namespace engine;
using world::CityID;

namespace country {

DATA_ASSET_CODE(Geography)

// --- Lines ---

static Line Trace(const std::vector<float>& degrees) {
    constexpr Vector2 chennai{176.0f, 114.0f}; // at 80.27 east, 13.08 north
    Line line;
    // Takes numbers in pairs; an odd one left at the end is dropped.
    for (std::size_t i = 0; i + 1 < degrees.size(); i += 2) {
        // One degree is 28 units both ways: 81.27 east, 14.08 north becomes (204, 142).
        line.push_back(chennai + Vector2{degrees[i] - 80.27f, degrees[i + 1] - 13.08f} * 28.0f);
    }
    return line;
}

// Halves each piece and moves its middle aside: a line that looks drawn by water.
static Line Roughen(Line line, float share, int rounds, bool isClosed, std::uint32_t seed) {
    for (int round = 0; round < rounds; ++round) {
        Line finer;
        for (std::size_t i = 0; i < line.size(); ++i) {
            const Vector2 a = line[i];
            finer.push_back(a);
            // The last point of an open line has no next one. A closed line goes on and, by the
            // modulo below, joins it to the first.
            if (i + 1 == line.size() && !isClosed) {
                break;
            }
            const Vector2 b = line[(i + 1) % line.size()];
            const Vector2 way = b - a;
            const float aside = (HashNoise(static_cast<int>(a.x * 7), static_cast<int>(a.y * 7), seed) - 0.5f) * share;
            // The vector across is as long as the piece, so the shift shrinks as pieces get
            // shorter. With noise from 0 to 1, a share of 0.22 moves the middle by at most 0.11 of
            // the piece.
            finer.push_back((a + b) * 0.5f + Vector2{-way.y, way.x} * aside);
        }
        line = std::move(finer);
    }
    return line;
}

// A curve through its corners, with a point for each unit.
static Line Smooth(const Line& line) {
    // The line needs at least one point, because its last is copied at the end.
    Line smooth;
    const auto get = [&line](int i) {
        // Beyond either end the end point is repeated, so that the first and last pieces have four
        // points too.
        return line[static_cast<std::size_t>(Clamp(i, 0, static_cast<int>(line.size()) - 1))];
    };
    for (int i = 0; i + 1 < static_cast<int>(line.size()); ++i) {
        const CurvePiece curve(get(i - 1), get(i), get(i + 1), get(i + 2));
        // A piece 3.4 long gets 4 steps, at 0, 0.25, 0.5 and 0.75. Its end is left out, being the
        // start of the next piece.
        const int steps = std::max(2, CeilToInt(Distance(get(i), get(i + 1))));
        for (int step = 0; step < steps; ++step) {
            smooth.push_back(curve.GetPosition(static_cast<float>(step) / static_cast<float>(steps)));
        }
    }
    smooth.push_back(line.back());
    return smooth;
}

static Line MakeRoad(Vector2 from, Vector2 to) {
    const Vector2 way = to - from;
    const Vector2 side = Vector2{-way.y, way.x} * 0.1f;
    const auto shift = [&](std::uint32_t seed) {
        // Taken from both ends together, so the same two cities get the same bends each time.
        return HashNoise(static_cast<int>(from.x + to.x), static_cast<int>(from.y + to.y), seed) * 2.0f - 1.0f;
    };
    // On a road 100 long the two bends lie 30 and 65 along it, each up to 10 aside.
    return Smooth({from, from + way * 0.3f + side * shift(1), from + way * 0.65f + side * shift(2), to});
}

// --- The whole ---

CountryPlan::CountryPlan(const world::WorldMap& map, const Geography& geography)
    : cities(map.cities), area{{1e9f, 1e9f}, {-1e9f, -1e9f}} {
    for (const GeographyLine& coast : geography.coasts) {
        coasts.push_back(Roughen(Trace(coast.line), 0.22f, 3, true, 5));
    }
    for (const GeographyLine& river : geography.rivers) {
        // Roughened first, so that the curve rounds off the new corners as well.
        rivers.push_back(Smooth(Roughen(Trace(river.line), 0.35f, 2, false, 3)));
    }
    for (const HillRange& range : geography.hills) {
        hills.push_back({Trace(range.ridge), range});
    }
    for (const StateArea& state : geography.states) {
        for (const Vector2 place : Trace(state.places)) {
            states.push_back({state.state, place});
        }
    }
    for (const world::MapCity& city : cities) {
        states.push_back({city.state, city.place}); // wherever its border would run
        // The area starts inside out, so the first city sets both corners.
        area.min = {std::min(area.min.x, city.place.x), std::min(area.min.y, city.place.y)};
        area.max = {std::max(area.max.x, city.place.x), std::max(area.max.y, city.place.y)};
        for (const CityID neighbour : city.neighbours) {
            // The cities were copied before this body runs, so a neighbour that comes later in the
            // list is found too. Each neighbour must be a city of this map.
            roads.push_back({neighbour, city.city, MakeRoad(FindCity(neighbour)->place, city.place)});
        }
    }
    constexpr float finest = 330.0f; // units across, on which things have their usual size
    // Cities spread over 660 units give 2; below 330 it stays 1.
    detail = std::max(1.0f, std::max(area.GetSize().x, area.GetSize().y) / finest);
}

const world::MapCity* CountryPlan::FindCity(CityID city) const {
    const auto found = std::ranges::find(cities, city, &world::MapCity::city);
    return found != cities.end() ? &*found : nullptr;
}

float CountryPlan::GetTownRadius(const world::MapCity& city) const {
    using world::TerrainType;
    return detail * (city.size == TerrainType::CityLarge ? 7.6f : city.size == TerrainType::CityMedium ? 5.4f : 3.9f);
}

Vector2 CountryPlan::GetMiddle(world::StateID state) const {
    Vector2 sum;
    float count = 0.0f;
    for (const StatePlace& place : states) {
        if (place.state == state) {
            sum = sum + place.place;
            count += 1.0f;
        }
    }
    // The mean of the state's places, its cities among them. The lower bound avoids dividing by
    // zero for a state without places.
    return sum / std::max(count, 1.0f);
}

// --- Ways ---

const CountryRoad* CountryPlan::FindRoad(CityID from, CityID to) const {
    const auto found = std::ranges::find_if(roads, [&](const CountryRoad& road) {
        return (road.from == from && road.to == to) || (road.from == to && road.to == from);
    });
    return found != roads.end() ? &*found : nullptr;
}

// The parameter hides the member of the same name: here `cities` are the stops. Fewer than two
// give an empty way.
Line CountryPlan::JoinWays(const std::vector<CityID>& cities) const {
    Line way;
    for (std::size_t i = 0; i + 1 < cities.size(); ++i) {
        const CountryRoad* road = FindRoad(cities[i], cities[i + 1]);
        if (!road) {
            return {};
        }
        if (!way.empty()) {
            way.pop_back(); // the city itself ends one road and begins the next
        }
        // A road is stored in one direction only; travelled the other way, its points are added
        // backwards.
        road->from == cities[i] ? way.insert(way.end(), road->way.begin(), road->way.end())
                                : way.insert(way.end(), road->way.rbegin(), road->way.rend());
    }
    return way;
}

} // namespace country
