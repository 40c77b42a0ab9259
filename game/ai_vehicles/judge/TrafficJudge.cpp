/*
 * Watches traffic from outside and counts what goes wrong in it. Watch takes a snapshot of all
 * road users and stop lines at each step: Follow keeps a track for each vehicle but the player's
 * and compares its new state with the last one, WatchMeetings compares pairs, and once a second
 * LookRound checks for standstills, near misses and passes of the standing bus. Collisions, blame
 * and people come in through their own calls. All of it adds to _figures; GetFigures completes a
 * copy, and FindFaults holds that against fixed limits.
 */
#include "game/ai_vehicles/judge/TrafficJudge.h"

#include "engine/core/Format.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Quaternion.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float hardBrake = 5.0f;      // m/s²
constexpr float redGrace = 0.5f;       // seconds after red
constexpr float longestJump = 3.0f;    // metres in a step, at 150 m/s
constexpr float sameContact = 3.0f;    // seconds
constexpr float stuckAfter = 60.0f;    // seconds within 5 m
constexpr float hopelessAfter = 10.0f; // a vehicle that stood for so long vanished for that
constexpr float ridesReach = 140.0f;   // metres from the player's bus: beyond, a ride takes vehicles away
constexpr float laneHalfWidth = 1.75f;
constexpr float nearEnough = 3.0f; // metres: passes farther away aren't counted
constexpr float tooNear = 0.2f;    // metres between two who meet
constexpr float rolls = 0.5f;      // m/s; whoever touches what stands isn't hit

Vector2 RightOf(Vector2 forward) { return {forward.y, -forward.x}; }
float GetFlatDistance(Vector3 a, Vector3 b) { return engine::Distance(FromAbove(a), FromAbove(b)); }

// Where something is, seen from a vehicle or a line.
struct Seen {
    float ahead = 0;
    float beside = 0; // to the right
};

// Works seen from above, without height. From the origin, looking along (0, 1), the point (2, 10)
// is 10 ahead and 2 to the right; something behind or to the left gets a negative number.
Seen See(Vector3 from, Vector3 forward, Vector3 to) {
    const Vector2 way = FromAbove(forward).Normalized(), d = FromAbove(to) - FromAbove(from);
    return {Dot(way, d), Dot(RightOf(way), d)};
}

// Half of what a vehicle takes up along a direction.
float GetReach(const RoadUser& user, Vector2 along) {
    const Vector2 forward = FromAbove(user.forward).Normalized();
    // The shadow of the turned box on that direction. For a car of 4.5 by 1.8 m that is 2.25 m
    // lengthwise, 0.9 m across, and about 2.23 m at 45°.
    return user.halfLength * std::abs(Dot(forward, along)) + user.halfWidth * std::abs(Dot(RightOf(forward), along));
}

// Metres between both; below 0 where they overlap.
float GetGap(const RoadUser& a, const RoadUser& b) {
    const Vector2 way = FromAbove(b.position - a.position), forwardA = FromAbove(a.forward).Normalized(),
                  forwardB = FromAbove(b.forward).Normalized();
    // Two boxes are apart if they are apart along at least one of their four axes, so the largest
    // gap decides. Two cars of 4.5 by 1.8 m in line, with middles 10 m apart, have 5.5 m
    // lengthwise and -1.8 m across, which gives 5.5. Corner to corner the true distance can be
    // larger. Height isn't looked at.
    float gap = -engine::infinity;
    for (const Vector2 axis : {forwardA, RightOf(forwardA), forwardB, RightOf(forwardB)}) {
        gap = std::max(gap, std::abs(Dot(way, axis)) - GetReach(a, axis) - GetReach(b, axis));
    }
    return gap;
}

bool DoTouch(const RoadUser& a, const RoadUser& b) { return GetGap(a, b) < 0; }

bool IsWithin(const RoadUser& user, const Walker& person) {
    const Seen seen = See(user.position, user.forward, person.position);
    // What lies beyond the box's sides, 0 within them. With a half width of 0.9 m, somebody 1.1 m
    // beside the middle is 0.2 m outside and is touched if his radius is 0.3 m. The height keeps
    // people on a bridge apart from vehicles below it.
    const Vector2 beyond{std::max(std::abs(seen.ahead) - user.halfLength, 0.0f),
                         std::max(std::abs(seen.beside) - user.halfWidth, 0.0f)};
    return beyond.Length() < person.radius && std::abs(person.position.y - user.position.y) < 3;
}

// Metres to the next vehicle that stands or drives where this one would come if it went straight on.
float FindNext(const RoadUser& user, std::span<const RoadUser> users, float within, const RoadUser*& next) {
    const Vector2 way = FromAbove(user.forward).Normalized();
    // Starting with the reach makes anything farther away drop out; if nobody is found, the reach
    // comes back and next stays null.
    float nearest = within;
    next = nullptr;
    for (const RoadUser& other : users) {
        if (other.id == user.id) {
            continue;
        }
        const Seen seen = See(user.position, user.forward, other.position);
        const float gap = seen.ahead - user.halfLength - GetReach(other, way);
        const bool isInWay = std::abs(seen.beside) < user.halfWidth + GetReach(other, RightOf(way));
        if (seen.ahead > 0 && isInWay && gap < nearest && std::abs(other.position.y - user.position.y) < 3) {
            nearest = gap;
            next = &other;
        }
    }
    // Boxes that overlap give 0 and not a negative gap.
    return std::max(nearest, 0.0f);
}

} // namespace

// An empty list means that all limits were kept.
std::vector<std::string> TrafficFigures::FindFaults() const {
    std::vector<std::string> faults;
    const auto check = [&](bool isGood, std::string fault) {
        if (!isGood) {
            faults.push_back(std::move(fault));
        }
    };
    const float minutes = static_cast<float>(seconds) / 60.0f;
    const auto count = [](int number) { return static_cast<float>(number); };
    // What happens rarely says nothing until there was room for it to happen once.
    const auto isRare = [&](int number, float each) { return count(number) <= std::max(1.0f, kilometres / each); };

    // The first 30 s are left for filling the roads, and 0 wanted means that no number was asked
    // for. Otherwise a tenth may be missing or too many: 60 wanted allow 54 to 66.
    check(seconds < 30 || wantedVehicles == 0 ||
              std::abs(vehicles - wantedVehicles) <= std::max(1, wantedVehicles / 10),
          engine::Format("{0} vehicles instead of {1}", vehicles, wantedVehicles));
    check(longestStandstill <= 120, engine::Format("somebody was stuck for {0} s", longestStandstill));
    check(count(stuck) <= std::max(1.0f, count(vehicles) / 100), engine::Format("{0} vehicles were stuck", stuck));
    // Grows with vehicles and time: 60 vehicles in 10 minutes allow 6.
    check(count(vanishedWhileStuck) <= std::max(1.0f, count(vehicles) * minutes / 100),
          engine::Format("{0} vehicles vanished because they were stuck", vanishedWhileStuck));
    check(vanishedInSight == 0, engine::Format("{0} vehicles vanished before the player's eyes", vanishedInSight));
    check(isRare(collisions, 100), engine::Format("{0} collisions in {1:F0} km", collisions, kilometres));
    check(headOnCollisions == 0, engine::Format("{0} collisions head-on", headOnCollisions));
    check(hitPeople == 0, engine::Format("{0} people were hit", hitPeople));
    check(hitPlayer == 0, engine::Format("the standing bus was hit {0} times", hitPlayer));
    check(blamed == 0, engine::Format("{0} collisions were charged to the standing bus", blamed));
    check(redLightsRun == 0, engine::Format("{0} vehicles drove through a red light", redLightsRun));
    check(isRare(hardBrakes, 1), engine::Format("{0} hard brakes in {1:F0} km", hardBrakes, kilometres));
    check(isRare(nearMisses, 10), engine::Format("{0} near misses in {1:F0} km", nearMisses, kilometres));
    // A fifth of the passes may be slow: one of 5, none of 4. Without passes there is nothing to
    // complain about.
    check(count(slowPasses) <= 0.2f * count(passes),
          engine::Format("{0} of {1} took too long to pass the standing bus", slowPasses, passes));
    return faults;
}

void TrafficJudge::Watch(double now, std::span<const RoadUser> users, std::span<const StopLine> lines) {
    if (_began < 0) {
        _began = _lookedAt = now;
    }
    // Means nothing in the first call, but all tracks are new then and Follow uses it only for
    // known ones.
    const auto step = static_cast<float>(now - _now);
    _now = now;
    ++_step;
    _lines.resize(lines.size());
    for (std::size_t i = 0; i < lines.size(); ++i) {
        // Keeps the moment at which the light turned red for as long as it stays red, and -1
        // otherwise. Lines are told apart by their index, so they have to come in the same order
        // at each call. This must be done before Follow, which checks the crossings against it.
        _lines[i].redSince = !lines[i].isRed ? -1 : _lines[i].redSince < 0 ? now : _lines[i].redSince;
        _lines[i].line = lines[i];
    }
    _hasPlayer = false;
    for (const RoadUser& user : users) {
        if (user.isPlayer) {
            _player = user;
            _hasPlayer = true;
        } else {
            Follow(now, user, step);
        }
    }
    std::erase_if(_tracks, [&](const auto& entry) {
        // Whoever wasn't in this snapshot has vanished; Forget judges that before the track goes.
        const bool isGone = entry.second.seenIn != _step;
        if (isGone) {
            Forget(now, entry.second);
        }
        return isGone;
    });
    WatchMeetings(users);
    if (now - _lookedAt >= 1) {
        _lookedAt = now;
        LookRound(now, users);
    }
}

void TrafficJudge::Follow(double now, const RoadUser& user, float step) {
    const float speed = Flat(user.velocity).Length();
    auto [entry, isNew] = _tracks.try_emplace(user.id);
    Track& track = entry->second;
    const float moved = GetFlatDistance(user.position, track.last.position);
    // Nobody drives that far in a step, so the vehicle was taken away and put somewhere else under
    // the same id. The old track is closed as if it had vanished, and the jump doesn't count as
    // driven.
    if (!isNew && moved > longestJump) {
        Forget(now, track);
        track = {};
        isNew = true;
    }
    if (isNew) {
        track.anchor = user.position;
        track.anchoredAt = now;
    } else {
        // A trailer goes where its truck goes, so its way, lights and brakes would count twice.
        if (!user.isTowed) {
            _metres += moved;
            CheckRedLights(track.last, user);
            CheckBrakes(track, speed, step);
        }
        if (step > 0) {
            const float turned = engine::SignedAngle(track.last.forward, user.forward, Vector3::Up());
            // Radians per second, moving a fifth of the way to the new value at each step, so that
            // a single twitch doesn't bend the way that Predict foresees.
            track.turning += (turned * engine::degreesToRadians / step - track.turning) * 0.2f;
        }
    }
    // Only now, as the checks above compare the last state with the new one.
    track.last = user;
    track.speed = speed;
    track.seenIn = _step;
}

void TrafficJudge::CheckRedLights(const RoadUser& before, const RoadUser& user) {
    for (const Line& each : _lines) {
        const StopLine& line = each.line;
        // Only lines that face nearly the same way, within about 37°, and are at most 20 m away
        // can be crossed in this step.
        if (Dot(line.forward, user.forward) < 0.8f || GetFlatDistance(line.position, user.position) > 20) {
            continue;
        }
        // The front axle is nearly where the nose is, and a vehicle with just its bumper over the line doesn't run it.
        const auto getAhead = [&](const RoadUser& at) {
            return See(line.position, line.forward, at.position + at.forward * (at.halfLength * 0.6f));
        };
        const Seen then = getAhead(before), now = getAhead(user);
        // The point has to go from before the line to on or behind it within this one step, inside
        // the lane, so a vehicle that halts beyond the line isn't counted again.
        if (then.ahead < 0 && now.ahead >= 0 && std::abs(now.beside) < laneHalfWidth) {
            ++_crossings;
            // A light red since 100.0 s forgives a crossing at 100.4 s but not one at 100.6 s.
            // Crossings count at any colour.
            if (each.redSince >= 0 && _now - each.redSince > redGrace) {
                ++_figures.redLightsRun;
                Tell(user, "Red light run");
            }
        }
    }
}

// Of two that come towards each other, how much they leave between them.
void TrafficJudge::WatchMeetings(std::span<const RoadUser> users) {
    for (std::size_t i = 0; i < users.size(); ++i) {
        for (std::size_t k = i + 1; k < users.size(); ++k) {
            const RoadUser &one = users[i], &other = users[k];
            // 400 is 20 m squared. Only pairs whose directions are more than 120° apart come
            // towards each other.
            const bool isNear = (one.position - other.position).SquareLength() < 400;
            if (!isNear || Dot(one.forward, other.forward) > -0.5f || one.isTowed || other.isTowed) {
                continue;
            }
            const float gap = GetGap(one, other);
            if (gap >= nearEnough) {
                continue;
            }
            // The pair's entry holds its smallest gap so far and stays after they have parted, so
            // they count as one meeting.
            const auto [entry, isNew] = _meetings.try_emplace({one.id, other.id}, nearEnough);
            _figures.meetings += isNew;
            // Told just when the smallest gap first falls below the limit: with 0.5, 0.15, 0.4 and
            // 0.1 m only the 0.15 is told.
            if (gap < tooNear && entry->second >= tooNear) {
                Tell(one, "Passed too closely");
                Tell(other, "... by");
            }
            entry->second = std::min(entry->second, gap);
            _figures.closestMeeting = std::min(_figures.closestMeeting, gap);
        }
    }
}

void TrafficJudge::Tell(const RoadUser& vehicle, const char* what) const {
    if (onFault) {
        onFault(vehicle, what);
    }
}

void TrafficJudge::CheckBrakes(Track& track, float speed, float step) {
    if (step <= 0) {
        return;
    }
    // Evens out over about 0.2 s. In a step of 0.02 s the share is 0.1, so one jolt of 10 m/s²
    // raises the value from 0 to just 1. The cap keeps long steps from overshooting.
    const float share = std::min(step * 5, 1.0f);
    track.slowing += ((track.speed - speed) / step - track.slowing) * share;
    // Counts once when it rises above 5 m/s², and again only after it has fallen below 1.5, so
    // wavering around the limit stays one brake.
    if (track.slowing > hardBrake && !track.isBraking) {
        track.isBraking = true;
        ++_figures.hardBrakes;
        Tell(track.last, "Braked hard");
    } else if (track.slowing < hardBrake * 0.3f) {
        track.isBraking = false;
    }
}

void TrafficJudge::LookRound(double now, std::span<const RoadUser> users) {
    // Worked out before the loop, for all at once, since waiting passes from one vehicle to those
    // behind it.
    const std::vector<int> atRed = FindWaitingAtRed(users);
    for (auto& [id, track] : _tracks) {
        if (track.last.isTowed) {
            continue;
        }
        _speeds += track.speed;
        ++_speedSamples;
        const bool waitsAtRed = std::binary_search(atRed.begin(), atRed.end(), id);
        CheckStandstill(now, track, waitsAtRed);
        CheckNearMiss(now, track);
        CheckPass(now, track, waitsAtRed);
    }
    // Contacts this old would count as new ones anyway, so nothing is lost.
    std::erase_if(_touched, [&](const auto& entry) { return now - entry.second > sameContact; });
}

// In the order of their ids.
std::vector<int> TrafficJudge::FindWaitingAtRed(std::span<const RoadUser> users) const {
    std::vector<int> waiting;
    std::vector<std::pair<int, int>> behind; // who waits for whom
    for (const RoadUser& user : users) {
        if (Flat(user.velocity).Length() > 2) {
            continue;
        }
        // First at a red line: it faces the line's way, and the line lies in its lane between 2 m
        // behind its middle and 8 m before its nose. For a vehicle of 12 m that is up to 14 m
        // ahead of the middle.
        const bool isFirst = std::any_of(_lines.begin(), _lines.end(), [&](const Line& each) {
            const Seen seen = See(user.position, user.forward, each.line.position);
            return each.redSince >= 0 && Dot(user.forward, each.line.forward) > 0.7f &&
                   std::abs(seen.beside) < laneHalfWidth && seen.ahead > -2 && seen.ahead < user.halfLength + 8;
        });
        const RoadUser* next = nullptr;
        RoadUser broad = user; // half out of its lane it doesn't look straight at whom it stands behind
        broad.halfWidth += 0.5f;
        if (isFirst) {
            waiting.push_back(user.id);
        } else if (FindNext(broad, users, 12, next); next && !next->isPlayer) {
            behind.push_back({user.id, next->id});
        } else if (next) { // round the bus there is no way through a queue
            // Behind the player's bus it counts as waiting if somebody in the lane to either side,
            // beside it or less than 8 m before its nose, waits. The lower bound on the side
            // distance also leaves out the vehicle itself.
            for (const RoadUser& other : users) {
                const Seen seen = See(user.position, user.forward, other.position);
                if (std::abs(seen.beside) > laneHalfWidth && std::abs(seen.beside) < 3 * laneHalfWidth &&
                    seen.ahead > -user.halfLength && seen.ahead - user.halfLength - other.halfLength < 8) {
                    behind.push_back({user.id, other.id});
                }
            }
        }
    }
    std::sort(waiting.begin(), waiting.end());
    // Passes the waiting on down the queue until a round adds nobody. If A is first, B stands
    // behind A and C behind B, but C is looked at before B, the first round adds B, the second C,
    // and the third ends it. The list has to stay sorted for the searches, so each id goes in at
    // its place.
    for (bool isGrowing = true; isGrowing;) {
        isGrowing = false;
        for (const auto& [id, next] : behind) {
            const auto place = std::lower_bound(waiting.begin(), waiting.end(), id);
            if ((place == waiting.end() || *place != id) && std::binary_search(waiting.begin(), waiting.end(), next)) {
                waiting.insert(place, id);
                isGrowing = true;
            }
        }
    }
    return waiting;
}

void TrafficJudge::CheckStandstill(double now, Track& track, bool waitsAtRed) {
    // Creeping doesn't help: the clock starts anew only once it is more than 5 m from where it
    // began.
    if (GetFlatDistance(track.last.position, track.anchor) > 5) {
        track.anchor = track.last.position;
        track.anchoredAt = now;
        track.isStuck = false;
    }
    if (waitsAtRed) {
        // LookRound comes once a second, so a second more holds the clock at a red light. Who
        // stood 100 s, 50 of them at red, has stood 50.
        track.anchoredAt += 1;
    }
    const double stood = now - track.anchoredAt;
    if (stood < stuckAfter) {
        return;
    }
    // The exchange gives back the old value, so a standstill counts once, while its length goes on
    // growing.
    if (!std::exchange(track.isStuck, true)) {
        ++_figures.stuck;
        Tell(track.last, "Stuck");
    }
    _figures.longestStandstill = std::max(_figures.longestStandstill, static_cast<int>(stood));
}

// Somebody with whom it would collide within a second if both drove on as they do. Counts once for both.
void TrafficJudge::CheckNearMiss(double now, Track& track) {
    const auto check = [&](Track& other) {
        if (&other == &track || now - track.missedAt < 5 || !WillTouch(track, other)) {
            return;
        }
        // Both get the time, so the pair isn't counted again when the other one's turn comes in
        // the same round, nor for the next 5 s.
        track.missedAt = other.missedAt = now;
        ++_figures.nearMisses;
    };
    // Who stands doesn't cause a near miss, but the one who drives towards him still finds him.
    if (track.speed < 1) {
        return;
    }
    for (auto& [id, other] : _tracks) {
        check(other);
    }
    if (_hasPlayer) {
        // The player has no track of his own; this one lasts for a single check and goes straight
        // on, as its turning isn't known.
        Track player{.last = _player};
        check(player);
    }
}

bool TrafficJudge::WillTouch(const Track& one, const Track& other) {
    // Those who move almost alike, as in a column, may be close without danger; those over 40 m
    // apart are left out to save work.
    if ((one.last.velocity - other.last.velocity).Length() < 2 ||
        GetFlatDistance(one.last.position, other.last.position) > 40) {
        return false;
    }
    // Looks at moments a tenth of a second apart. Even at 30 m/s towards each other that is 3 m,
    // less than a car's length, so they don't slip through each other unseen.
    for (float time = 0.1f; time < 1; time += 0.1f) {
        if (DoTouch(Predict(one, time), Predict(other, time))) {
            return true;
        }
    }
    return false;
}

// On the bend that it drives now.
RoadUser TrafficJudge::Predict(const Track& track, float time) {
    const auto turn = [&](float angle) {
        return engine::Quaternion::AngleAxis(angle * engine::radiansToDegrees, Vector3::Up());
    };
    RoadUser user = track.last;
    // On a bend the way from start to end points along half the turn, while the nose has made the
    // whole turn. At 0.5 rad/s, after 1 s, the way is turned by 0.25 rad and the vehicle by 0.5.
    user.position += turn(track.turning * time / 2) * user.velocity * time;
    user.forward = turn(track.turning * time) * user.forward;
    return user;
}

void TrafficJudge::CheckPass(double now, Track& track, bool waitsAtRed) {
    // Only a standing bus is passed; once it moves, all clocks are dropped.
    if (!_hasPlayer || Flat(_player.velocity).Length() > 0.5f) {
        track.behindSince = -1;
        return;
    }
    if (track.behindSince < 0) { // one of both may stand askew
        const Vector3 ways[] = {_player.forward, track.last.forward};
        // Takes the direction in which the vehicle lies least to the side of the bus, and keeps it
        // while the pass is timed, so swinging out doesn't change what counts as ahead.
        track.cameAlong = *std::ranges::min_element(
            ways, {}, [&](Vector3 way) { return std::abs(See(_player.position, way, track.last.position).beside); });
    }
    const Seen seen = See(_player.position, track.cameAlong, track.last.position);
    const float side = std::abs(seen.beside);
    if (track.behindSince < 0) {
        // The clock starts for whoever is in the bus's lane, up to 60 m behind its middle, and
        // faces much the same way.
        const bool comesUp = seen.ahead < 0 && seen.ahead > -60 && side < laneHalfWidth;
        track.behindSince = comesUp && Dot(track.last.forward, _player.forward) > 0.8f ? now : -1;
    } else if (side > 8 || seen.ahead < -80) {
        track.behindSince = -1; // went another way
    } else if (seen.ahead > _player.halfLength + track.last.halfLength) {
        EndPass(now, track);
    } else if (waitsAtRed) {
        track.behindSince += 1; // not for the bus
    }
}

void TrafficJudge::EndPass(double now, Track& track) {
    const double time = now - track.behindSince;
    ++_figures.passes;
    _figures.slowPasses += time > passLimit;
    _figures.longestPass = std::max(_figures.longestPass, static_cast<int>(time));
    track.behindSince = -1;
}

// Closes the book on a vehicle that is gone or has jumped away. The track itself is left for the
// caller to erase or to clear.
void TrafficJudge::Forget(double now, const Track& track) {
    if (track.last.isTowed) {
        return;
    }
    if (track.last.isSeen) {
        ++_figures.vanishedInSight;
        Tell(track.last, "Vanished in sight");
    }
    // A ride takes away whoever is left behind.
    const bool isLeftBehind =
        wantedVehicles == 0 && _hasPlayer && GetFlatDistance(track.last.position, _player.position) > ridesReach;
    // Red lights have pushed anchoredAt on, so the time waited there isn't held against it.
    if (!isLeftBehind && now - track.anchoredAt >= hopelessAfter && track.speed < 0.5f) {
        ++_figures.vanishedWhileStuck;
        Tell(track.last, "Vanished");
    }
}

void TrafficJudge::NoteCollision(double now, int one, int other, float speed) {
    // Puts the smaller id first, so that 7 with 3 and 3 with 7 are the same contact.
    const auto pair = std::minmax(one, other);
    const auto [entry, isNew] = _touched.try_emplace(pair, now);
    const bool isSame = !isNew && now - entry->second < sameContact;
    // Renewed at each report, so a lasting contact stays the same one however long it takes. A
    // touch below 1 m/s begins a contact too, without being counted.
    entry->second = now;
    if (isSame || speed < 1) {
        return;
    }
    // An id without a track, such as the player's, gives end() and is passed over.
    const auto a = _tracks.find(one), b = _tracks.find(other);
    for (const auto& each : {a, b}) {
        if (each != _tracks.end()) {
            Tell(each->second.last, "Collided");
        }
    }
    if (_hasPlayer && (one == _player.id || other == _player.id)) {
        // Hits between the player and others go no further than this: they count only while the
        // bus stands, and never among the collisions of the others.
        _figures.hitPlayer += Flat(_player.velocity).Length() < 0.5f;
        return;
    }
    ++_figures.collisions;
    // Head-on means that the directions are more than about 134° apart; both tracks have to be
    // known for that.
    _figures.headOnCollisions +=
        a != _tracks.end() && b != _tracks.end() && Dot(a->second.last.forward, b->second.last.forward) < -0.7f;
}

// Blame counts only while the bus stands, when it can't have driven into anybody.
void TrafficJudge::NoteBlame() { _figures.blamed += _hasPlayer && Flat(_player.velocity).Length() < 0.5f; }

std::vector<HitPerson> TrafficJudge::WatchPeople(double now, std::span<const Walker> people) {
    std::vector<HitPerson> hits;
    for (const auto& [id, track] : _tracks) {
        if (track.speed < rolls) {
            continue;
        }
        for (const Walker& person : people) {
            if (!IsWithin(track.last, person)) {
                continue;
            }
            // Shares its memory with NoteCollision, so a person must not have the id of a vehicle.
            // Somebody who stays under a vehicle is reported once, as the time is renewed at each
            // look.
            const auto [entry, isNew] = _touched.try_emplace({id, person.id}, now);
            if (isNew || now - entry->second > sameContact) {
                hits.push_back({id, person.id});
            }
            entry->second = now;
        }
    }
    _figures.hitPeople += static_cast<int>(hits.size());
    return hits;
}

TrafficFigures TrafficJudge::GetFigures() const {
    TrafficFigures figures = _figures;
    // At least one second, so that the rates below don't divide by 0 at the very beginning.
    const double hours = std::max(_now - _began, 1.0) / 3600;
    figures.seconds = static_cast<int>(std::lround(_now - _began));
    figures.vehicles =
        static_cast<int>(std::ranges::count_if(_tracks, [](const auto& each) { return !each.second.last.isTowed; }));
    figures.wantedVehicles = wantedVehicles;
    figures.kilometres = static_cast<float>(_metres / 1000);
    figures.speed = _speedSamples > 0 ? static_cast<float>(_speeds / _speedSamples * 3.6) : 0;
    // Kilometres driven for each kilometre of lane and hour, which is how many vehicles pass a
    // spot in an hour: 300 km on 20 km of lanes in half an hour give 30.
    figures.perLaneAndHour = laneKilometres > 0 ? figures.kilometres / laneKilometres / static_cast<float>(hours) : 0;
    figures.perSignalAndHour =
        _lines.empty() ? 0 : static_cast<float>(_crossings / static_cast<double>(_lines.size()) / hours);
    // Adds only to the copy, so asking again doesn't count them twice, and EndPass can still count
    // them once they are through. Whoever has waited no longer than the limit isn't counted yet.
    for (const auto& [id, track] : _tracks) { // those who wait behind the bus still
        const double time = track.behindSince < 0 ? 0 : _now - track.behindSince;
        if (time > passLimit) {
            ++figures.passes;
            ++figures.slowPasses;
            figures.longestPass = std::max(figures.longestPass, static_cast<int>(time));
        }
    }
    return figures;
}

} // namespace ai_vehicles
