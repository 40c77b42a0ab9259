#include "game/ai_vehicles/brain/TightPass.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/Layers.h"
#include "game/world/vehicles/RoadVehicles.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ai_vehicles {

using engine::Clamp;
using engine::infinity;

namespace {

// Metres.
constexpr float lineBehind = 15.0f; // of the route, from where it stands
constexpr float lineAhead = 90.0f;
constexpr float verge = 6.0f;        // how far it may leave the asphalt
constexpr float highestBump = 0.12f; // between the road and its verge
constexpr float spare = 0.35f;       // on each side of its own body, when it plans
constexpr float tightest = 0.12f;    // the same, where that doesn't fit
constexpr float leaning = 0.3f;      // the same for riders, who lean into bends
constexpr float backInLane = 0.8f;
constexpr float longestBack = 8.0f;
constexpr float steersAhead = 2.0f;
constexpr float looksAhead = 6.0f;
constexpr float slowsDownBefore = 4.4f; // whatever stands where its wheels lead, more than a second away,
constexpr float steersClearOf = 3.2f;   // and what it turns its wheels away from
constexpr float sharpestTurn = 4.5f;    // radius of whoever could turn on the spot
constexpr float gapToOthers = 0.6f;
constexpr float turnsLate = 0.08f;  // for each metre between its axles its wheels may be turned so much late
constexpr float farthestOff = 0.5f; // beside its way

constexpr float backInLine = 0.1f; // radians: else its nose ends at the kerb
constexpr int posesPerTick = 200;
constexpr float vergePrice = 0.2f; // of a metre with one wheel there
constexpr float oncomingPrice = 0.125f;

constexpr float walkingPace = 4.0f;  // m/s
constexpr float slowest = 0.4f;      // m/s, while its wheels turn
constexpr float softBrakes = 2.0f;   // m/s²
constexpr float standing = 0.1f;     // m/s
constexpr float longestStuck = 3.0f; // seconds until it looks for another way

// On the road and beside it.
constexpr engine::LayerMask people = foundation::MaskOf({foundation::Layer::Pedestrian, foundation::Layer::Passenger});

float GetAngle(Vector3 way) { return std::atan2(way.x, way.z); }
float Wrap(float angle) { return std::remainder(angle, 2 * engine::pi); }

} // namespace

// --- Looking for a way ---

void TightPass::Begin(const Ref<Body>& obstacle) {
    End();
    _isShut = IsShutBy(obstacle); // until it has looked again
    _obstacle = obstacle;
    _spare = spare;
    _scrapes = false;
    LookForWay();
}

void TightPass::LookForWay() {
    if (!_obstacle) {
        return End(); // it has gone
    }
    _obstaclePlace = _obstacle->GetObject().GetPosition();
    const PhysicsVehicleController& vehicle = *_own.GetController();
    LookRound();
    const Beside there = _space->FindBeside(_obstaclePlace);
    _goal = there.ahead + OwnVehicle::HalfExtentAlong(_obstacle, there.way, 6) + _size.tail + 1;

    const bool tows = static_cast<bool>(vehicle.GetTrailerBody());
    TightWay::Shape shape{.sharpestBend = 1 / std::max(1.05f * _own.MinTurnRadius(), sharpestTurn)};
    _trailerHalf = {};
    if (tows) {
        const world::ColliderBox trailer = world::GetTrailerBox();
        _hitch = shape.hitch = world::truckHitch.z - world::GetAxles(world::VehicleKind::Truck).rear.z;
        shape.trailerLength = world::trailerHitch.z - world::GetTrailerAxles().rear.z;
        _trailerHalf = {trailer.size.x / 2, trailer.size.z / 2};
        _trailerMiddle = trailer.center.z - world::trailerHitch.z;
    }
    const TightWay::Pose here = GetPose();
    const bool touches = _scrapes || _space->GetSpareAtStart() < TightSpace::leastSpare;
    _search = std::make_unique<TightWay>(here, shape, touches, tows && !touches ? 0.0f : longestBack,
                                         [this](const TightWay::Pose& pose) { return Look(pose); });
}

TightWay::Pose TightPass::GetPose() const {
    const Vector3 forward = _own.GetBodyForward();
    const Ref<Body> trailer = _own.GetController()->GetTrailerBody();
    return {.place = _own.GetPosition() - forward * _size.wheelBase,
            .heading = GetAngle(forward),
            .trailer = GetAngle(trailer ? trailer->GetObject().GetForward() : forward)};
}

void TightPass::LookRound() {
    _size.wheelBase = _own.GetController()->GetConfig().WheelDistance;
    _size.nose = _size.wheelBase + Dot(_own.GetSensor()->GetFrontOrigin() - _own.GetPosition(), _own.GetBodyForward());
    _size.tail = _own.OwnLength() - _size.nose;
    _size.halfWidth = _own.BodyHalfWidth();
    _size.wheelsAside = 0.8f * _size.halfWidth;

    float left, right; // metres of its own half of the road
    _route.TryGetTravelHalfWidths(_route.GetIndex(), left, right);
    const TightWay::Pose here = GetPose();
    _lookedFrom = here.place;
    _space.emplace(
        _own.GetController()->GetBody(), _size,
        TightSpace::Limits{.left = left + verge,
                           .right = right + _route.GetOncomingWidth(_route.GetIndex(), _settings.OvertakeSide),
                           .highestStep = highestBump,
                           .spare = spare,
                           .obstacles = GetObstacles(),
                           .price =
                               [left, right](const Beside& there, const engine::Hit&) {
                                   return there.aside < -left ? vergePrice : there.aside > right ? oncomingPrice : 0;
                               }},
        LayLine(), here);
    _space->AdmitGroundAt(here);
}

// The stretch of its route on which all that happens.
std::vector<Vector3> TightPass::LayLine() const {
    std::vector<Vector3> line;
    const int size = static_cast<int>(_route.GetWaypoints().size());
    float length = 0;
    for (int i = std::max(0, _route.GetIndex() - 2); i < size && length < lineAhead + lineBehind; ++i) {
        const Vector3 place = _route.WaypointPos(i);
        if (line.empty() || Distance(line.back(), place) > 0.5f) {
            length += line.empty() ? 0 : Distance(line.back(), place);
            line.push_back(place);
        }
    }
    if (line.size() < 2) {
        line = {_own.GetPosition(), _own.GetPosition() + _own.GetBodyForward() * lineAhead};
    }
    line.front() += (line[0] - line[1]).Normalized() * lineBehind; // it may begin ahead, in the next lane
    return line;
}

TightWay::View TightPass::Look(const TightWay::Pose& pose) {
    const float margin = _space->GetSpare(pose, _spare);
    TightWay::View view{.price = _space->GetGroundPrice(pose)};
    if (view.price == infinity || _space->IsTaken(_space->GetBox(pose, margin)) ||
        (_trailerHalf.x > 0 && _space->IsTaken(GetTrailerBox(pose, margin)))) {
        return {};
    }
    const Beside there = _space->FindBeside(pose.place);
    const float turned = std::abs(Wrap(pose.heading - GetAngle(there.way)));
    const float aside = std::abs(there.aside);
    const bool isBack = there.ahead >= _goal && aside < backInLane && turned < backInLine;
    view.left = isBack ? 0 : std::max(_goal - there.ahead, 0.0f) + std::max(aside - backInLane, 0.0f) + turned + 0.1f;
    return view;
}

TightPass::Box TightPass::GetTrailerBox(const TightWay::Pose& pose, float margin) const {
    const Vector3 forward{std::sin(pose.trailer), 0, std::cos(pose.trailer)};
    const Vector3 hitch = pose.place + pose.GetForward() * _hitch;
    return {hitch + forward * _trailerMiddle, forward, _trailerHalf.y + margin, _trailerHalf.x + margin};
}

engine::LayerMask TightPass::GetObstacles() const {
    const VehicleSensorProfile& profile = _own.GetSensor()->GetProfile();
    return profile.obstacleMask | profile.vehicleMask | profile.playerMask | people;
}

// --- Driving it ---

void TightPass::Tick() {
    if (!_isUnderWay && (!_obstacle || OwnVehicle::BodyMoving(_obstacle))) {
        return End(); // nobody is in the way any more
    }
    if (!_search) {
        Advance();
        return;
    }
    _search->Search(posesPerTick);
    if (_search->IsSearching()) {
        return;
    }
    const float least = _own.GetController()->GetConfig().SynthTrackHalfWidth > 0 ? leaning : tightest;
    if (_search->GetPoses().empty() && _spare > least) {
        _spare = least;
        return LookForWay();
    }
    _isShut = _search->GetPoses().empty();
    if (_isShut) {
        return End();
    }
    if (!_isUnderWay && _bb.Control.AsksForTurn && !_bb.Control.HasTurn) {
        return;
    }
    if (Distance(GetPose().place, _lookedFrom) > TightWay::step) {
        return LookForWay(); // it has rolled on meanwhile
    }
    _way = _search->GetPoses();
    _search.reset();
    _at = 0;
    _stuckFor = 0;
    _scrapes = false;
    if (!std::exchange(_isUnderWay, true)) {
        _underWay.push_back(this);
        _known = _obstacle;
        _knownPlace = _obstaclePlace;
    }
    Advance();
}

void TightPass::End() {
    _search.reset();
    _isUnderWay = false;
    std::erase(_underWay, this);
}

void TightPass::Advance() {
    const TightWay::Pose here = GetPose();
    const auto isBehind = [&](const TightWay::Pose& pose) {
        const float ahead = Dot(pose.place - here.place, here.GetForward());
        return pose.isBackwards ? ahead > -0.1f : ahead < 0;
    };
    while (_at + 1 < _way.size() && isBehind(_way[_at + 1])) {
        ++_at;
    }
    if (_at + 1 == _way.size()) {
        return End(); // through
    }
    bool isHeld = false;
    const float roomAsSteered = FindRoomAsSteered(here, _own.GetController()->GetCurrentTurnAngle(), slowsDownBefore);
    const bool scrapes = roomAsSteered <= 0;
    const float room = scrapes ? 0 : FindFreeWay(here, isHeld);
    const bool isStuck = _bb.Vehicle.Speed < standing && (isHeld || scrapes || room > gapToOthers);
    _stuckFor = isStuck ? _stuckFor + _bb.TickDelta : 0;
    if (_stuckFor > longestStuck || GetWayOff(here) > farthestOff) {
        _scrapes = scrapes;
        _wish.speed = 0;
        return LookForWay();
    }
    _wish.isBackwards = _way[_at + 1].isBackwards && room > 0;
    if (!_wish.isBackwards) {
        Steer(here, roomAsSteered < steersClearOf);
    }
    const float nextAngle = _wish.steer * _own.GetController()->GetConfig().MaxSteer;
    const float roomAhead = std::min(roomAsSteered, FindRoomAsSteered(here, nextAngle, slowsDownBefore));
    _wish.speed = std::min({_wish.speed, std::sqrt(2 * softBrakes * std::max(room, 0.0f)),
                            std::max(std::sqrt(softBrakes * roomAhead), slowest)});
}

float TightPass::FindRoomAsSteered(const TightWay::Pose& here, float angle, float farthest) const {
    constexpr float step = 0.2f; // metres
    return _way[_at + 1].isBackwards
               ? infinity
               : _space->FindRoomAsSteered(here, angle, _space->GetSpare(here, TightSpace::leastSpare), step, farthest);
}

// As near to the wanted angle as leads clear of what stands beside it: it may be a hand's breadth off its way.
float TightPass::FindFreeAngle(const TightWay::Pose& here, float wanted) const {
    constexpr float turn = 6.0f; // degrees
    const float most = _own.GetController()->GetConfig().MaxSteer;
    float best = wanted, mostRoom = FindRoomAsSteered(here, wanted, steersClearOf);
    for (float aside = turn; aside <= most && mostRoom < infinity; aside += turn) {
        for (const float angle : {wanted - aside, wanted + aside}) {
            const float room = std::abs(angle) <= most ? FindRoomAsSteered(here, angle, steersClearOf) : 0;
            if (room > mostRoom) {
                best = angle;
                mostRoom = room;
            }
        }
    }
    return best;
}

// Metres beside its way.
float TightPass::GetWayOff(const TightWay::Pose& here) const {
    const Vector3 leg = Flat(_way[_at + 1].place - _way[_at].place).Normalized();
    return std::abs(Dot(here.place - _way[_at].place, RightOf(leg)));
}

bool TightPass::IsNearlyThrough() const {
    constexpr float rest = 6.0f; // metres
    return _isUnderWay && TightWay::step * static_cast<float>(_way.size() - _at) < rest;
}

bool TightPass::HasPassed(Vector3 place) const {
    return _space->FindBeside(place).ahead < _space->FindBeside(_own.GetPosition()).ahead;
}

// Where on its way it steers to; `next` is the first pose that isn't behind it. Straight on beyond the end.
TightWay::Pose TightPass::FindAim(const TightWay::Pose& here, std::size_t next) const {
    const auto getLeft = [&] { return steersAhead - Distance(Flat(_way[next].place), Flat(here.place)); };
    while (next + 1 < _way.size() && getLeft() > 0) {
        ++next;
    }
    TightWay::Pose aim = _way[next];
    const float left = getLeft();
    aim.place += (left > 0 ? aim.GetForward() : (aim.place - _way[next - 1].place).Normalized()) * left;
    return aim;
}

// Of its wheels, in degrees, for the arc that leads from its rear axle to a place.
float TightPass::GetAngleTo(Vector3 place, const TightWay::Pose& here) const {
    const float most = _own.GetController()->GetConfig().MaxSteer;
    const Vector3 way = Flat(place - here.place);
    const float bend = 2 * Dot(way, RightOf(here.GetForward())) / std::max(way.SquareLength(), 0.01f);
    return Clamp(std::atan(bend * _size.wheelBase) * engine::radiansToDegrees, -most, most);
}

void TightPass::Steer(const TightWay::Pose& here, bool isNearlyScraping) {
    const VehicleConfig& config = _own.GetController()->GetConfig();
    const TightWay::Pose aim = FindAim(here, _at + 1);
    const float wanted = GetAngleTo(aim.place, here);
    _wish.steer = (isNearlyScraping ? FindFreeAngle(here, wanted) : wanted) / config.MaxSteer;
    // No faster than its wheels turn into the bends that come.
    const float turning = config.SteeringStep / engine::Time::physicsStep; // degrees a second
    const float angle = _own.GetController()->GetCurrentTurnAngle();
    _wish.speed = walkingPace;
    for (std::size_t i = _at + 2; i + 1 < _way.size() && i < _at + 5; ++i) {
        const float then = GetAngleTo(FindAim(_way[i], i + 1).place, _way[i]);
        const float time =
            std::abs(then - angle) / (turning * (std::abs(then) < std::abs(angle) ? config.SteerReturnFactor : 1));
        const float way = Distance(Flat(_way[i].place), Flat(here.place));
        _wish.speed = std::min(_wish.speed, (way + turnsLate * _size.wheelBase) / std::max(time, 0.01f));
    }
    _wish.speed = std::max(_wish.speed, slowest);
    _wish.target = aim.place + aim.GetForward() * _size.wheelBase;
    _wish.next = _wish.target + aim.GetForward() * 2;
}

// Metres until it would touch somebody, or come into the way of one who has begun earlier and will be gone soon. Beyond
// the end of its way it will drive straight on.
float TightPass::FindFreeWay(const TightWay::Pose& here, bool& isHeld) const {
    constexpr float creeping = slowest * slowest / (2 * softBrakes); // metres: so it comes to the end, and follows him
    for (std::size_t i = _at + 1;; ++i) {
        const std::size_t beyond = i - std::min(i, _way.size() - 1);
        TightWay::Pose pose = _way[i - beyond];
        pose.place += pose.GetForward() * (TightWay::step * static_cast<float>(beyond));
        const float way = Distance(Flat(pose.place), Flat(here.place));
        if (way > looksAhead) {
            return infinity;
        }
        Box box = _space->GetBox(pose, _space->GetSpare(pose, TightSpace::leastSpare));
        box.middle.y = _space->FindBeside(box.middle).line.y;
        const auto self = std::ranges::find(_underWay, this);
        if (_space->IsTaken(box, GetObstacles()) ||
            std::any_of(_underWay.begin(), self, [&](const TightPass* other) { return other->WillTouch(box); })) {
            isHeld = beyond == 0 && _space->IsTaken(box);
            return std::max(way - TightWay::step - gapToOthers, beyond > 0 ? creeping : -infinity);
        }
    }
}

bool TightPass::WillTouch(const Box& box) const {
    return IsNearWay(box.middle, box.halfLength + box.halfWidth) &&
           AreLevel(box.middle, _space->FindBeside(box.middle).line) &&
           std::any_of(
               _way.begin() + static_cast<std::ptrdiff_t>(_at) + 1, _way.end(),
               [&](const TightWay::Pose& pose) { return _space->GetBox(pose, TightSpace::leastSpare).Touches(box); });
}

// All others on the road ask, and most are far away.
bool TightPass::IsNearWay(Vector3 place, float reach) const {
    const float rest = TightWay::step * static_cast<float>(_way.size() - _at);
    const float size = _size.nose + _size.tail + _size.halfWidth + 2 * TightSpace::leastSpare;
    return Flat(place - _way[_at].place).Length() <= rest + size + reach;
}

static bool StandsAt(const Ref<Body>& obstacle, Vector3 place) {
    return obstacle && Distance(obstacle->GetObject().GetPosition(), place) < 0.5f;
}

bool TightPass::IsKnown(const Ref<Body>& obstacle) { return obstacle == _known && StandsAt(obstacle, _knownPlace); }

bool TightPass::IsShutBy(const Ref<Body>& obstacle) const {
    return _isShut && obstacle == _obstacle && StandsAt(obstacle, _obstaclePlace);
}

float TightPass::FindRoomBefore(float within) const {
    constexpr float nose = 1.0f; // metres: half of what is looked at at once
    const auto isAny = [this](const auto& condition) {
        return std::ranges::any_of(_underWay, [&](const TightPass* pass) { return pass != this && condition(*pass); });
    };
    const float halfWidth = _own.BodyHalfWidth() + spare;
    const float bumper = Dot(_own.GetSensor()->GetFrontOrigin() - _own.GetPosition(), _own.GetBodyForward());
    Vector3 place, way;
    if (_underWay.empty() || !_route.RoutePointAhead(bumper, place, way) ||
        !isAny([&](const TightPass& pass) { return pass.IsNearWay(place, within + 2 * nose + halfWidth); })) {
        return infinity;
    }
    for (float ahead = 0; ahead < within && _route.RoutePointAhead(bumper + ahead, place, way); ahead += nose) {
        const Box box{place, way, nose, halfWidth};
        if (isAny([&](const TightPass& pass) { return pass.WillTouch(box); })) {
            return ahead > 0 ? ahead - nose : infinity; // a vehicle that stands there already stays
        }
    }
    return infinity;
}

} // namespace ai_vehicles
