/*
 * Draws ways as ribbons on the country map, with discs at their ends and a toy bus on them. For a
 * job, a path of nodes is turned into a line along the roads, one component lets the ribbon grow
 * frame by frame, and another moves the bus to the ribbon's head and reports the end. For a bus
 * under way, a callback tells the share driven, and the ribbon is what still lies ahead. The scene
 * objects belong to the CountryMap of the MapMenu, so that menu must exist before anything is
 * drawn. Starting a way first removes the objects of the one before.
 */
#include "game/country/RouteDrawing.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/country/MapMenu.h"
#include "game/ui/Theme.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>

using namespace engine;
using world::CityID;
using world::NodePath;
namespace colors = ui::colors;

namespace country {

COMPONENT_CODE(RouteInfoMapDrawer)
COMPONENT_CODE(MinimapDrawRoute)
COMPONENT_CODE(DrawReducingLineOverTime)

namespace {

CountryMap& GetCountry() { return MapMenu::GetInstance()->GetCountry(); }

// Clearing the reference makes a second call do nothing, so Reset and Stop can be called at any
// time, also on destruction.
void Remove(Ref<SceneObject>& object) {
    if (object) {
        object->Destroy();
        object = nullptr;
    }
}

// A place on the way, and how something long stands there on the hills.
struct Stand {
    Vector3 place;
    Quaternion rotation;
};

// `share` becomes a fractional index: with 11 points, 0.5 gives point 5. The line needs at least
// two points, or there is no piece to interpolate.
Stand FindStand(const CountryMap& country, const Line& way, float share) {
    const float at = share * static_cast<float>(way.size() - 1);
    const auto get = [&way](float place) {
        // Stops at the last but one point, so that i + 1 still exists: with 11 points, place 10
        // gives i = 9 and a fraction of 1, the last point.
        const int i = Clamp(FloorToInt(place), 0, static_cast<int>(way.size()) - 2);
        return Lerp(way[static_cast<std::size_t>(i)], way[static_cast<std::size_t>(i) + 1],
                    place - static_cast<float>(i));
    };
    const float reach = 2.0f * country.GetDetail();
    const float above = 0.4f * country.GetDetail();
    const Vector3 back = country.GetPlace(get(at - reach), above);
    const Vector3 front = country.GetPlace(get(at + reach), above);
    const Vector3 middle = country.GetPlace(get(at), above);
    // Takes the higher of the ground in the middle and the mean of both ends, so that something
    // long doesn't sink into a dip: ends at 2 and 4 with a middle of 1 give 3.
    return {{middle.x, std::max(middle.y, (back.y + front.y) * 0.5f), middle.z},
            Quaternion::LookRotation(front - back)};
}

// Smaller when one comes near.
void SizeBus(const CountryMap& country, SceneObject& bus) {
    const TouchCamera& touch = country.GetCamera().GetTouchCamera();
    // At a distance of 80 the factor is 1. The limits take hold below 33.6 and above 92.
    const float size = Clamp(touch.GetDistance(touch.GetZoom()) / 80.0f, 0.42f, 1.15f);
    bus.SetLocalScale(Vector3::One() * (size * country.GetDetail()));
}

} // namespace

// --- A line that grows ---

// Highways lie between the cities of a path.
Line FindWay(const NodePath& path) {
    const Ref<MapMenu> map = MapMenu::GetInstance();
    std::vector<CityID> cities;
    for (const Ref<world::NodeItem>& node : path) {
        world::RouteInfo::Place place;
        // Nodes that have no place or whose ID is no city are skipped, and the cities on either
        // side are then joined directly.
        if (map->_routeInfo->TryGetTerrainItem(*node, place)) {
            if (const auto city = FromText<CityID>(place->terrainID)) {
                cities.push_back(*city);
            }
        }
    }
    return GetCountry().GetPlan().JoinWays(cities);
}

bool RouteInfoMapDrawer::DrawRoute(const NodePath& path) { return DrawPath(FindWay(path)); }

bool RouteInfoMapDrawer::DrawPath(Line way) {
    // The old line goes even if the new one turns out too short to draw.
    Reset();
    if (way.size() < 2) {
        Log::Warning("[RouteInfoMapDrawer/DrawPath]: Path must contain at least two nodes.");
        return false;
    }
    _way = std::move(way);
    _line = &GetCountry().AddRibbon();
    _traceFinished = false;
    return true;
}

void RouteInfoMapDrawer::StopTracing() { _traceFinished = true; }

void RouteInfoMapDrawer::Reset() {
    StopTracing();
    Remove(_line);
    _way.clear();
    _share = 0.0f;
}

void RouteInfoMapDrawer::EachFrame() {
    if (_traceFinished || !_line) {
        return;
    }
    // Unscaled time keeps the line growing whatever the time scale. With 2 seconds, a frame of 0.1
    // s adds 0.05. The cap makes the share end at exactly 1, which stops the tracing below.
    _share = std::min(1.0f, _share + Time::GetUnscaledDelta() / seconds);
    const CountryMap& country = GetCountry();
    const float eased = SmoothStep(0.0f, 1.0f, _share);
    country.DrawRibbon(*_line, _way, colors::sun, 0.0f, eased);
    const Stand head = FindStand(country, _way, eased);
    _currentPosition = head.place;
    _currentRotation = head.rotation;
    if (_share >= 1.0f) {
        StopTracing();
    }
}

// --- The way of a job ---

void MinimapDrawRoute::DrawRoute(const NodePath& path, float /*distance*/) {
    Reset();
    RouteInfoMapDrawer& drawer = *GetComponent<RouteInfoMapDrawer>();
    if (path.size() < 2) {
        Log::Error("[MinimapDrawRoute/DrawRoute]: path count is insufficient to draw the line!");
        // Raised within the call, so listeners must be added before DrawRoute.
        return OnComplete.Raise();
    }
    if (!drawer.DrawRoute(path)) {
        return OnComplete.Raise();
    }
    CountryMap& country = GetCountry();
    _startMarker = &country.AddDisc(drawer.GetWay().front(), colors::sun);
    _endMarker = &country.AddDisc(drawer.GetWay().back(), colors::sun);
    _endMarker->SetActive(false);
    _currentPositionMarker = &country.AddToyBus(colors::berry);
    _follow = StartRoutine(Follow());
}

Routine MinimapDrawRoute::Follow() {
    const Ref<RouteInfoMapDrawer> drawer = GetComponent<RouteInfoMapDrawer>();
    while (drawer->IsDrawing()) {
        co_await NextFrame();
        _currentPositionMarker->SetPose(drawer->GetCurrentPosition(), drawer->GetCurrentRotation());
        SizeBus(GetCountry(), *_currentPositionMarker);
    }
    _currentPositionMarker->SetActive(false);
    _endMarker->SetActive(true);
    co_await RealSeconds(0.5);
    OnComplete.Raise();
}

void MinimapDrawRoute::Reset() {
    // The routine has to stop before its markers are removed. A route that is replaced midway
    // therefore doesn't raise OnComplete.
    StopRoutine(_follow);
    GetComponent<RouteInfoMapDrawer>()->Reset();
    Remove(_startMarker);
    Remove(_endMarker);
    Remove(_currentPositionMarker);
}

// --- A bus that is under way ---

void DrawReducingLineOverTime::StartDrawingLine(Line way, Color color, std::function<float()> getShare) {
    Stop();
    if (way.size() < 2) {
        return OnComplete.Raise();
    }
    CountryMap& country = GetCountry();
    _path = std::move(way);
    _color = color;
    _getShare = std::move(getShare);
    _bus = &country.AddToyBus(color);
    _line = &country.AddRibbon();
    _end = &country.AddDisc(_path.back(), color);
    // No share lies within a step of -1, so the first frame always draws the ribbon.
    _drawnFrom = -1.0f;
    // Gives the bus its pose at once. If the share is already 1, OnComplete is raised before this
    // returns.
    EachFrame();
}

void DrawReducingLineOverTime::Stop() {
    Remove(_bus);
    Remove(_line);
    Remove(_end);
    _getShare = nullptr;
}

void DrawReducingLineOverTime::EachFrame() {
    if (!_getShare || !_bus) {
        return;
    }
    constexpr float step = 0.004f; // of the way
    const float share = Clamp01(_getShare());
    const CountryMap& country = GetCountry();
    // The bus halts just short of the end, while the share itself may still reach 1.
    const Stand stand = FindStand(country, _path, std::min(share, 0.985f));
    _bus->SetPose(stand.place, stand.rotation);
    SizeBus(country, *_bus);
    // The bus moves on every frame, but the ribbon is redrawn after more than 0.4% of the way.
    if (std::abs(share - _drawnFrom) > step) {
        _drawnFrom = share;
        // A gap of about three details, as a share of the points: with a detail of 2 and 100
        // points it is 0.06, so at 0.5 the ribbon starts at 0.56.
        const float before = 3.0f * country.GetDetail() / static_cast<float>(_path.size()); // of the bus
        country.DrawRibbon(*_line, _path, ui::Shade(_color, 0.9f), std::min(0.99f, share + before), 1.0f);
    }
    if (share >= 1.0f) {
        // Cleared before the event, so that arrival is reported once and a listener may start the
        // next line from inside it.
        _getShare = nullptr;
        OnComplete.Raise();
    }
}

} // namespace country
