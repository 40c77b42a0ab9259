#include "game/world/tiles/TileChecker.h"

#include "engine/core/Format.h"
#include "engine/maths/Flat.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/planning/Plot.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>
#include <stdexcept>

namespace world {

using engine::Vector2;
using engine::Vector3;

namespace {

class TileChecker {
public:
    explicit TileChecker(const TilePlan& plan) : _plan(plan) {}

    std::vector<std::string> Check() {
        CheckSlots();
        for (std::size_t i = 0; i < _plan.plants.size(); ++i) {
            if (_plan.plants[i].kind != PlantKind::Median) {
                CheckSpot("plant", i, _plan.plants[i].position);
            }
        }
        for (std::size_t i = 0; i < _plan.poles.size(); ++i) {
            CheckSpot("pole", i, _plan.poles[i].position);
        }
        for (std::size_t i = 0; i < _plan.boards.size(); ++i) {
            CheckSpot("board", i, _plan.boards[i].position);
        }
        for (std::size_t i = 0; i < _plan.props.size(); ++i) {
            CheckSpot("prop", i, _plan.props[i].position);
        }
        CheckParking();
        CheckForecourts();
        CheckDepots();
        CheckTemples();
        CheckStands();
        return std::move(_faults);
    }

private:
    void Report(std::string_view what, std::size_t number, Vector3 place, std::string_view reason) {
        _faults.push_back(engine::Format("{0}, {1} {2} at ({3}, {4}): {5}", _plan.description.name, what, number,
                                         std::round(place.x), std::round(place.z), reason));
    }

    void CheckSlots() {
        constexpr float tolerance = 0.75f; // eaves may touch
        std::vector<Plot> plots;
        for (std::size_t i = 0; i < _plan.slots.size(); ++i) {
            const BuildingSlot& slot = _plan.slots[i];
            plots.emplace_back(slot);
            for (const Vector2 corner : plots[i].GetCorners()) {
                if (std::max(std::fabs(corner.x), std::fabs(corner.y)) > tileReach) {
                    Report("slot", i, slot.position, "reaches beyond the tile");
                    break;
                }
                if (_plan.GetClearance(corner) < -tolerance) {
                    Report("slot", i, slot.position, "stands on a road or footpath");
                    break;
                }
            }
            for (std::size_t j = 0; j < i; ++j) {
                if (engine::Distance(plots[i].middle, plots[j].middle) < 25 && plots[i].IsOn(plots[j], tolerance)) {
                    Report("slot", i, slot.position, engine::Format("stands on slot {0}", j));
                }
            }
        }
    }

    void CheckSpot(std::string_view what, std::size_t number, Vector3 place) {
        if (_plan.GetClearance(FromAbove(place)) < 0.15f - footpathBack) {
            Report(what, number, place, "stands on the road");
        }
    }

    void CheckParking() {
        constexpr float tolerance = 1.0f; // roads may bend
        for (const PlannedCrossing& crossing : _plan.crossings) {
            const Vector3 middle = _plan.Beside(crossing.roads[0], crossing.at[0], 0);
            for (std::size_t i = 0; i < _plan.parking.size(); ++i) {
                const Vector3 away = _plan.parking[i].rotation.Inverse() * (_plan.parking[i].position - middle);
                const bool isOnItsRoads = std::fabs(away.x) < crossing.reach;
                if (isOnItsRoads && std::fabs(away.z) < crossing.reach + PlannedCrossing::outOfTurn - tolerance) {
                    Report("parking", i, _plan.parking[i].position, "narrows the way out of a turn");
                }
            }
        }
    }

    // Each with the slip roads that lead into it and out of it.
    void CheckForecourts() {
        const std::vector<TileForecourt>& courts = _plan.description.forecourts;
        const auto getReach = [](const TileForecourt& court) { return court.platform * 0.5f + yard::taper - 2; };
        for (std::size_t i = 0; i < courts.size(); ++i) {
            const Vector3 place = _plan.Beside(courts[i].road, courts[i].middle, 0);
            const float reach = getReach(courts[i]);
            if (courts[i].middle < reach ||
                courts[i].middle + reach > _plan.GetRoad(courts[i].road).curve.GetLength()) {
                Report("forecourt", i, place, "reaches beyond its road");
            }
            for (std::size_t j = 0; j < i; ++j) {
                if (courts[i].road == courts[j].road && courts[i].side == courts[j].side &&
                    std::fabs(courts[i].middle - courts[j].middle) < reach + getReach(courts[j])) {
                    Report("forecourt", i, place, engine::Format("reaches into forecourt {0}", j));
                }
            }
        }
    }

    // People walk before the hall, and buses stand in it.
    void CheckDepots() {
        constexpr float step = 7.0f, footpath = yard::edge + 0.5f * footpathBack, tolerance = 0.15f; // metres
        for (const PlannedForecourt& court : _plan.forecourts) {
            if (court.kind != ForecourtKind::Depot) {
                continue;
            }
            const BuildingSlot& hall = court.building;
            const auto number = static_cast<std::size_t>(&court - _plan.forecourts.data());
            const float half = static_cast<float>(hall.width) * 0.5f, back = static_cast<float>(hall.depth) * -0.5f;
            bool isBuried = false, isOverWay = false;
            for (float along = -half; along <= half; along += step) {
                const Vector3 wall = hall.position + hall.rotation * Vector3{along, footpathHeight, back};
                isBuried |= _plan.GetGroundHeight(FromAbove(wall)) > wall.y + tolerance;
                const Vector3 way = _plan.InYard(court, along, footpath);
                isOverWay |= (hall.rotation.Inverse() * (way - hall.position)).y < -tolerance;
            }
            if (isBuried) {
                Report("depot", number, hall.position, "the ground rises through its floor");
            }
            if (isOverWay) {
                Report("depot", number, hall.position, "its floor lies over the footpath");
            }
        }
    }

    void CheckTemples() {
        constexpr float templeReach = 10.0f; // metres
        const std::vector<TilePark>& parks = _plan.description.parks;
        for (std::size_t i = 0; i < parks.size(); ++i) {
            if (parks[i].hasTemple && _plan.GetClearance(parks[i].middle) < templeReach) {
                Report("park", i, {parks[i].middle.x, 0, parks[i].middle.y}, "its temple stands on a road");
            }
        }
    }

    // Rides may begin at a depot and go on from the stand.
    bool HasDepot(const PlannedForecourt& stand) const {
        return std::ranges::any_of(_plan.forecourts, [&](const PlannedForecourt& court) {
            return court.kind == ForecourtKind::Depot &&
                   !_plan.lanes.FindWay(court.bays.front().waypoint, stand.bays.front().waypoint).empty();
        });
    }

    // Buses don't turn round: whichever way they come, they need a yard on their side.
    void CheckStands() {
        for (const PlannedForecourt& court : _plan.forecourts) {
            const auto isPartner = [&](const PlannedForecourt& other) {
                return other.kind == court.kind && other.road == court.road && other.side == -court.side;
            };
            const bool isNeeded = court.kind == ForecourtKind::BusStand || court.kind == ForecourtKind::FuelStation;
            if (isNeeded && std::ranges::none_of(_plan.forecourts, isPartner)) {
                Report("stand", static_cast<std::size_t>(&court - _plan.forecourts.data()), court.position,
                       "has no partner on the other side of the road");
            }
        }
        for (const PlannedForecourt& court : _plan.forecourts) {
            if (court.kind == ForecourtKind::BusStand && !HasDepot(court)) {
                Report("stand", static_cast<std::size_t>(&court - _plan.forecourts.data()), court.position,
                       "is useless to some rides: no depot leads to it");
            }
        }
        const bool isTown = _plan.description.townReach > 0 && _plan.description.type != TerrainType::Highway;
        if (isTown && std::ranges::count(_plan.forecourts, ForecourtKind::BusStand, &PlannedForecourt::kind) == 0) {
            _faults.push_back(_plan.description.name + " is a town without a bus stand");
        }
    }

    const TilePlan& _plan;
    std::vector<std::string> _faults;
};

} // namespace

std::vector<std::string> CheckTile(const TilePlan& plan) { return TileChecker(plan).Check(); }

std::vector<std::string> CheckTiles(const std::vector<TileDescription>& tiles) {
    std::vector<std::string> faults;
    std::set<std::string> names;
    std::set<TerrainPrefabID> ids;
    for (const TileDescription& tile : tiles) {
        if (!names.insert(tile.name).second) {
            faults.push_back(tile.name + ": another tile has this name");
        }
        if (!tile.roads.empty() && (tile.id == TerrainPrefabID::None || !ids.insert(tile.id).second)) {
            faults.push_back(tile.name + ": has no id of its own");
        }
        try {
            std::ranges::move(CheckTile(MakeTilePlan(tile)), std::back_inserter(faults));
        } catch (const std::invalid_argument& fault) {
            faults.emplace_back(fault.what());
        }
    }
    return faults;
}

std::vector<std::string> CheckTileCatalogue() { return CheckTiles(GetTileCatalogue()); }

} // namespace world
