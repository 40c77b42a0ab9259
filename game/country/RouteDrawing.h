#pragma once
// Ways on the map of the country. MinimapDrawRoute draws that of a job: it grows along the roads behind a bus, between
// two discs. DrawReducingLineOverTime shows a bus that is under way, with what lies before it.
//
//   route.DrawRoute(path, metres);       // from RouteInfo
//   route.OnComplete.Add(...);           // always comes, also when there is nothing to draw
//
//   line.StartDrawingLine(way, colors::berry, [driver] { return GetShareDriven(driver); });
//   map.AddMark("Driver", &line.GetBus(), {0, 1, 0}); // something that goes with it

#include "engine/scene/Routine.h"
#include "game/country/CountryMap.h"
#include "game/world/map/PathFinder.h"

#include <functional>

namespace world {
class RouteInfo;
}

namespace country {

class MapMenu;

// Along the roads of the map; empty when the places aren't joined by any.
Line FindWay(const world::NodePath& path);

// Lays a line over the roads, piece by piece.
class RouteInfoMapDrawer : public engine::Component {
    COMPONENT(RouteInfoMapDrawer, Component)

public:
    static constexpr bool isOnePerObject = true;

    float seconds = 2.0f; // for the whole way
    FIELDS(seconds)

    // False when the places aren't joined by roads.
    bool DrawRoute(const world::NodePath& path);
    bool DrawPath(Line way);
    void StopTracing(); // the line stays as far as it has come
    void Reset();

    bool IsDrawing() const { return !_traceFinished; }
    bool IsFinished() const { return _traceFinished; }
    const Line& GetWay() const { return _way; }
    engine::Vector3 GetCurrentPosition() const { return _currentPosition; } // of its head
    engine::Quaternion GetCurrentRotation() const { return _currentRotation; }

private:
    void EachFrame();
    void WhenDestroyed() { Reset(); }

    Line _way;
    engine::Ref<engine::SceneObject> _line;
    float _share = 0.0f;
    bool _traceFinished = true;
    engine::Vector3 _currentPosition;
    engine::Quaternion _currentRotation;
};

class MinimapDrawRoute : public engine::Component {
    COMPONENT(MinimapDrawRoute, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<RouteInfoMapDrawer>;

    engine::Event<> OnComplete;

    void DrawRoute(const world::NodePath& path, float distance);
    void Reset();

private:
    engine::Routine Follow();
    void WhenDestroyed() { Reset(); }

    engine::Ref<engine::SceneObject> _startMarker;
    engine::Ref<engine::SceneObject> _endMarker;
    engine::Ref<engine::SceneObject> _currentPositionMarker;
    engine::RoutineRef _follow;
};

class DrawReducingLineOverTime : public engine::Component {
    COMPONENT(DrawReducingLineOverTime, Component)

public:
    static constexpr bool isOnePerObject = true;

    engine::Event<> OnComplete; // the bus has arrived

    // `getShare` says how much of the way lies behind it, 0..1.
    void StartDrawingLine(Line way, engine::Color color, std::function<float()> getShare);
    void Stop();
    engine::SceneObject& GetBus() const { return *_bus; }
    const Line& GetPath() const { return _path; }

private:
    void EachFrame();
    void WhenDestroyed() { Stop(); }

    Line _path;
    engine::Color _color;
    std::function<float()> _getShare;
    engine::Ref<engine::SceneObject> _bus;
    engine::Ref<engine::SceneObject> _line;
    engine::Ref<engine::SceneObject> _end;
    float _drawnFrom = -1.0f;
};

} // namespace country
