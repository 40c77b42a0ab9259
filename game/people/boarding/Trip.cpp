#include "game/people/boarding/Trip.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Clamp01;
using engine::pi;
using engine::Quaternion;
using engine::SmoothStep;
using engine::Vector3;

static Vector3 Turn(Vector3 p, float yaw) { return Quaternion::Euler(0, yaw, 0) * p; }

std::vector<Mark> TurnRound(Vector3 place, float facing, float yaw) {
    const float turn = engine::DeltaAngle(yaw, facing);
    std::vector<Mark> marks;
    for (float left = std::fabs(turn) - stepTurn; left > 0; left -= stepTurn) {
        marks.push_back({place, yaw + std::copysign(left, turn), 0.38f});
    }
    return marks;
}

void WalkStraight(std::vector<Mark>& marks, Vector3 from, Vector3 to, float yaw) {
    constexpr float stride = 0.55f; // metres
    const Vector3 way = to - from;
    const int steps = static_cast<int>(std::ceil(way.Length() / stride));
    for (int i = 1; i <= steps; ++i) {
        marks.push_back({from + way * (static_cast<float>(i) / static_cast<float>(steps)), yaw});
    }
}

Trip::Trip(const Body& body, Vector3 place, float yaw, float now) : _body(&body), _end(now) {
    const Vector3 foot = body.GetJoint(Bone::FootR);
    _ankle = foot.y;
    _leg = body.GetJoint(Bone::ThighR).y - foot.y;
    _width = foot.x * 1.05f * body.feetApart;
    for (int side = 0; side < 2; ++side) {
        _steps[side].push_back({PutBeside(place, yaw, side), yaw, now - 2, now - 1});
    }
    _keys.push_back({now - 1, place, yaw, true});
}

Vector3 Trip::PutBeside(Vector3 place, float yaw, int side) const {
    return place + Turn({side ? _width : -_width, 0, 0}, yaw) + Vector3{0, _ankle, 0};
}

void Trip::Walk(std::vector<Mark> marks, float start, int firstSide) {
    float time = std::max(start, _end);
    _keys.push_back({time, _keys.back().place, _keys.back().yaw, true});
    int side = firstSide;
    marks.push_back(marks.back()); // the other foot comes beside the last one
    Mark before{_keys.back().place, _keys.back().yaw};
    bool isOnStep = false; // with the first foot
    for (std::size_t i = 0; i < marks.size(); ++i, side = 1 - side) {
        const Mark& mark = marks[i];
        const float lift = time + (i == 0 ? 0.06f : (isOnStep ? 0.24f : 0.20f) * mark.seconds);
        if (isOnStep) { // first the body comes over the foot that lifts it
            constexpr float share = 0.10f;
            const Key& last = _keys.back();
            _keys.push_back({lift, last.place + (before.place - last.place) * share,
                             last.yaw + (before.yaw - last.yaw) * share, false});
        }
        isOnStep = mark.place.y - before.place.y > 0.1f;
        time += mark.seconds;
        _steps[side].push_back({PutBeside(mark.place, mark.yaw, side), mark.yaw, lift, time});
        const bool isLast = i + 1 == marks.size();
        // Whoever steps down is nearly above the lower foot when it lands, or he would have to squat.
        const float share = isLast ? 1.0f : mark.place.y - before.place.y < -0.1f ? 0.75f : 0.5f;
        const Vector3 middle = before.place + (mark.place - before.place) * share;
        _keys.push_back({time + (isLast ? 0.12f : 0.10f * mark.seconds), middle,
                         isLast ? mark.yaw : (before.yaw + mark.yaw) * 0.5f, isLast});
        before = mark;
    }
    _end = _keys.back().time;
}

void Trip::SitDown(float start) {
    _sittings.push_back({std::max(start, _end), true});
    _end = _sittings.back().start + sitSeconds;
}

void Trip::StandUp(float start) {
    _sittings.push_back({std::max(start, _end), false});
    _end = _sittings.back().start + sitSeconds;
}

float Trip::GetSitShare(float time) const {
    float share = 0;
    for (const Sitting& sitting : _sittings) {
        if (time >= sitting.start) {
            const float t = SmoothStep(0, 1, (time - sitting.start) / sitSeconds);
            share = sitting.isDown ? t : 1 - t;
        }
    }
    return share;
}

// 1 while standing about, 0 while walking.
float Trip::GetRestShare(float time) const {
    float share = 1;
    for (std::size_t i = 0; i + 1 < _keys.size(); ++i) {
        const Key& a = _keys[i];
        const Key& b = _keys[i + 1];
        if (a.isRest && b.isRest) {
            continue;
        }
        const float away = time < a.time ? a.time - time : time > b.time ? time - b.time : 0;
        share = std::min(share, SmoothStep(0, 1, away / 0.45f));
    }
    return share;
}

const Trip::Key& Trip::FindKey(float time, float& share, const Key*& next) const {
    std::size_t i = 0;
    while (i + 1 < _keys.size() && _keys[i + 1].time <= time) {
        ++i;
    }
    next = i + 1 < _keys.size() ? &_keys[i + 1] : nullptr;
    share = next ? Clamp01((time - _keys[i].time) / std::max(next->time - _keys[i].time, 1e-4f)) : 0;
    return _keys[i];
}

// Through all keys without a jump in speed; still at rests.
template <class Value, class Get>
static Value Flow(const auto* a, const auto* b, const auto* first, const auto* last, float s, const Get& get) {
    const auto slope = [&](const auto* key) {
        if (key->isRest || key == first || key == last) {
            return get(*key) * 0.0f;
        }
        const auto* p = key - 1;
        const auto* n = key + 1;
        const float before = key->time - p->time, after = n->time - key->time;
        return ((get(*key) - get(*p)) * (after / before) + (get(*n) - get(*key)) * (before / after)) *
               (1.0f / (before + after));
    };
    const float length = b->time - a->time, s2 = s * s, s3 = s2 * s;
    return get(*a) * (2 * s3 - 3 * s2 + 1) + slope(a) * (length * (s3 - 2 * s2 + s)) + get(*b) * (3 * s2 - 2 * s3) +
           slope(b) * (length * (s3 - s2));
}

Vector3 Trip::GetPlace(float time) const {
    float share;
    const Key* next;
    const Key& key = FindKey(time, share, next);
    return next ? Flow<Vector3>(&key, next, &_keys.front(), &_keys.back(), share, [](const Key& k) { return k.place; })
                : key.place;
}

float Trip::GetYaw(float time) const {
    float share;
    const Key* next;
    const Key& key = FindKey(time, share, next);
    return next ? Flow<float>(&key, next, &_keys.front(), &_keys.back(), share, [](const Key& k) { return k.yaw; })
                : key.yaw;
}

// How much of a full walking step this one is; nothing when the foot goes back or aside.
float Trip::GetEffort(const Step& from, const Step& to) const {
    const Vector3 way = Turn(to.place - from.place, -from.yaw);
    return Clamp01(way.z / (1.15f * _leg / 0.815f)) * Clamp01(1 - std::fabs(way.y) * 3);
}

float Trip::GetLeavingPitch(int side, std::size_t step) const {
    const Step& from = _steps[side][step];
    const Step& to = _steps[side][step + 1];
    const float up = to.place.y - from.place.y;
    return 34 * GetEffort(from, to) + (up > 0.05f ? 18 + 80 * up : up < -0.05f ? 18.0f : 4.0f);
}

float Trip::GetLandingPitch(int side, std::size_t step) const {
    return step == 0 ? 0 : -17 * GetEffort(_steps[side][step - 1], _steps[side][step]);
}

// The ankle of a foot that is tipped over its heel or its ball.
Vector3 Trip::RollOver(const Step& step, float pitch, bool isOverBall) const {
    const float size = GetFootSize();
    const Vector3 pivot{0, -_ankle, (isOverBall ? 0.140f : -0.055f) * size};
    return step.place + Turn(pivot - Quaternion::Euler(pitch, 0, 0) * pivot, step.yaw);
}

Trip::Foot Trip::GetFoot(int side, float time) const {
    const std::vector<Step>& steps = _steps[side];
    std::size_t i = 0;
    while (i + 1 < steps.size() && steps[i + 1].lift <= time) {
        ++i;
    }
    return time >= steps[i].land ? GetStandingFoot(side, i, time) : GetSwingingFoot(side, i, time);
}

Trip::Foot Trip::GetStandingFoot(int side, std::size_t index, float time) const {
    const std::vector<Step>& steps = _steps[side];
    const Step& step = steps[index];
    if (index + 1 < steps.size()) {
        // It rolls over the ball once the other foot is about to land.
        const float lift = steps[index + 1].lift;
        float begin = lift - 0.24f;
        for (const Step& other : _steps[1 - side]) {
            if (other.land > step.land && other.land < lift) {
                begin = std::max(step.land + 0.1f, other.land - 0.14f);
            }
        }
        const float t = Clamp01((time - begin) / std::max(lift - begin, 0.05f));
        if (t > 0) {
            const float pitch = GetLeavingPitch(side, index) * t * t * (1.6f - 0.6f * t);
            return {RollOver(step, pitch, true), pitch, step.yaw, 0};
        }
    }
    const float pitch = GetLandingPitch(side, index) * (1 - Clamp01((time - step.land) / 0.10f));
    return {RollOver(step, pitch, false), pitch, step.yaw, 0};
}

Trip::Foot Trip::GetSwingingFoot(int side, std::size_t index, float time) const {
    const Step& from = _steps[side][index - 1];
    const Step& step = _steps[side][index];
    const float s = Clamp01((time - step.lift) / (step.land - step.lift));
    const float up = step.place.y - from.place.y;
    const float pitchFrom = GetLeavingPitch(side, index - 1), pitchTo = GetLandingPitch(side, index);
    const Vector3 start = RollOver(from, pitchFrom, true), end = RollOver(step, pitchTo, false);
    const float forward = SmoothStep(0, 1, up > 0.05f ? (s - 0.18f) / 0.82f : up < -0.05f ? s / 0.70f : s);
    const float climb = up > 0.05f    ? SmoothStep(0, 1, s / 0.80f)
                        : up < -0.05f ? SmoothStep(0, 1, (s - 0.15f) / 0.80f)
                                      : SmoothStep(0, 1, s);
    const float far = Clamp01(engine::Distance(from.place, step.place) / 0.5f);
    const float lift = (0.020f + 0.035f * far) * GetFootSize() + (up > 0.05f ? 0.07f : up < -0.05f ? 0.03f : 0.0f);
    Foot foot;
    foot.ankle = {start.x + (end.x - start.x) * forward, start.y + (end.y - start.y) * climb + lift * std::sin(pi * s),
                  start.z + (end.z - start.z) * forward};
    foot.pitch = SmoothStep(pitchFrom, pitchTo, s * 1.25f);
    foot.yaw = from.yaw + (step.yaw - from.yaw) * SmoothStep(0, 1, s);
    foot.airborne = std::sin(pi * s);
    return foot;
}

float Trip::GetReach(float time) const {
    const Vector3 middle = GetPlace(time);
    const float yaw = GetYaw(time);
    const float reach = _leg * 0.996f;
    const float hip = _body->GetJoint(Bone::ThighR).x;
    float height = 1e9f;
    for (int side = 0; side < 2; ++side) {
        const Foot foot = GetFoot(side, time);
        const Vector3 away = foot.ankle - middle - Turn({side ? hip : -hip, 0, 0}, yaw);
        const float flat = away.x * away.x + away.z * away.z;
        height =
            std::min(height, foot.ankle.y + std::sqrt(std::max(reach * reach - flat, 0.04f)) + 0.20f * foot.airborne);
    }
    return height;
}

// Smooth, and never higher than the legs allow.
float Trip::GetHipHeight(float time) const {
    constexpr int half = 5;
    // Longer on the way up, so that nobody leaps; on the way down the foot is below before the body follows.
    const float rise = GetPlace(time + 0.3f).y - GetPlace(time - 0.3f).y;
    const float gap = 0.026f + 0.020f * SmoothStep(0, 1, rise / 0.2f) - 0.010f * SmoothStep(0, 1, -rise / 0.2f);
    float reach[4 * half + 1];
    for (int i = 0; i <= 4 * half; ++i) {
        reach[i] = GetReach(time + gap * static_cast<float>(i - 2 * half));
    }
    float sum = 0, weights = 0;
    for (int i = half; i <= 3 * half; ++i) {
        const float weight = 1 + std::cos(pi * static_cast<float>(i - 2 * half) / (half + 1));
        sum += weight * *std::min_element(reach + i - half, reach + i + half + 1);
        weights += weight;
    }
    return sum / weights;
}

void Trip::Pose(Poser& poser, float time, Motion motion, float motionTime) const {
    const Vector3 middle = GetPlace(time);
    const float yaw = GetYaw(time);
    const float sit = _berth ? 0.0f : GetSitShare(time);
    const float rest = GetRestShare(time);
    Foot feet[2];
    Vector3 ankles[2];
    for (int side = 0; side < 2; ++side) {
        feet[side] = GetFoot(side, time);
        ankles[side] = Turn(feet[side].ankle - middle, -yaw);
    }
    const Vector3 soon = GetPlace(time + 0.1f), ago = GetPlace(time - 0.1f);
    const Vector3 speed = Turn((soon - ago) * 5.0f, -yaw);
    // A passenger who turns looks there first, and down at steps.
    const float look = std::clamp(GetYaw(time + 0.35f) - yaw, -38.0f, 38.0f);
    const float climb = std::clamp(speed.y, -0.5f, 0.5f);
    const float lean = 2.5f * std::clamp(speed.z, 0.0f, 1.3f) + (climb > 0 ? 16 : 2) * std::fabs(climb);
    const float swing = std::clamp((ankles[1].z - ankles[0].z) * 30 / _leg * 0.815f, -22.0f, 22.0f);
    const float sway = 0.018f * (feet[0].airborne - feet[1].airborne);
    const float down = GetHipHeight(time) - middle.y - poser.GetRest(Bone::ThighL).y;
    poser.SetTrunk({sway, down, 0.02f * climb}, Quaternion::Euler(lean * 0.5f, -0.28f * swing, 70 * sway),
                   Quaternion::Euler(lean, 0.28f * swing + 0.3f * look, -30 * sway),
                   Quaternion::Euler(lean * 0.3f + 26 * std::fabs(climb), look, 0));
    for (int side = 0; side < 2; ++side) {
        const float forward = side ? -swing : swing;
        const float aside = Clamp01(3 * std::fabs(speed.x) - 0.3f); // between the seats, hands stay behind
        poser.SwingArm(side, forward + 3 - 22 * aside, 5, 16 + std::max(forward, 0.0f) * 0.8f + 30 * std::fabs(climb));
    }
    if (rest > 0) {
        Poser other = poser;
        MakePose(other, motion, motionTime);
        poser.Blend(other, rest * (1 - Clamp01(sit * 8)), true);
    }
    if (sit > 0) {
        Poser other = poser;
        PoseSit(other, motionTime, sit);
        other.Move({0, 0, -seatDepth});
        poser.Blend(other, Clamp01(sit * 8), true);
        const float dangle = SmoothStep(0, 1, (sit - 0.5f) * 2);
        for (int side = 0; side < 2; ++side) {
            const Vector3 hang = other.place[side ? Bone::FootR : Bone::FootL];
            if (hang.y > _ankle + 0.003f) {
                ankles[side] = ankles[side] + (hang - ankles[side]) * dangle;
                feet[side].pitch = hang.y > _ankle + 0.05f ? 15 * dangle : 400 * (hang.y - _ankle) * dangle;
            }
        }
    }
    for (int side = 0; side < 2; ++side) {
        const float out = feet[side].yaw - yaw;
        poser.PutFoot(side, ankles[side], feet[side].pitch, (side ? out : -out) + 6);
    }
    if (_berth && IsSitting(time)) {
        PoseGettingIntoBerth(poser, time, motionTime);
    }
}

void Trip::PoseGettingIntoBerth(Poser& poser, float time, float motionTime) const {
    const float yaw = GetYaw(time);
    Poser lying = poser;
    PoseLie(lying, motionTime);
    lying.Turn(Quaternion::Euler(0, -yaw, 0));
    lying.Move(Turn(*_berth - GetPlace(time), -yaw));
    poser.Fade(lying, GetSitShare(time));
}

} // namespace people
