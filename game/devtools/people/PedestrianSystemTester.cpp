/*
 * Drives a TestCrowd by hand: it forces actions on one or all of its people and keeps the main
 * camera behind the selected one. SetFollowing stores the camera's pose when following starts and
 * puts it back when it ends, also when the component is disabled. In between, EachLateFrame asks
 * FindEye for a free place to look from and eases the camera there. The crowd owns the selection,
 * so a change of it moves the camera without further calls.
 */
#include "game/devtools/people/PedestrianSystemTester.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/physics/Physics.h"
#include "game/devtools/people/PedActionTests.h"
#include "game/foundation/Layers.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using people::UtilityPedestrian;

namespace devtools {

COMPONENT_CODE(PedestrianSystemTester)

void PedestrianSystemTester::WhenDestroyed() { _crowd.DespawnAll(); }

// --- What they do ---

static const PedActionTest& FindTest(std::string_view id) {
    // The id must be one of GetPedActionTests, as the find result is dereferenced at once.
    return *std::ranges::find_if(GetPedActionTests(), [id](const PedActionTest& test) { return test.id == id; });
}

// As somebody who delivers something there: nothing else keeps him from it.
void PedestrianSystemTester::SendToRandom(UtilityPedestrian& ped) { FindTest("ped_deliver").Force(_crowd, ped); }

void PedestrianSystemTester::WanderAll() {
    for (const TestCrowd::Ped& ped : _crowd.GetPeds()) {
        ped->ForceAction("ped_wander");
    }
}

void PedestrianSystemTester::StopAll() {
    for (const TestCrowd::Ped& ped : _crowd.GetPeds()) {
        ped->ForceAction("ped_idle");
        ped->ClearPath();
    }
}

bool PedestrianSystemTester::ForceSelected(int index) {
    const std::span<const PedActionTest> tests = GetPedActionTests();
    const TestCrowd::Ped ped = _crowd.GetSelectedPed();
    // Checked before the index is cast to an unsigned one. In these cases _lastForce keeps what
    // the last real attempt said.
    if (!ped || index < 0 || index >= static_cast<int>(tests.size())) {
        return false;
    }
    const PedActionTest& test = tests[static_cast<std::size_t>(index)];
    const bool hasStarted = test.Force(_crowd, *ped);
    _lastForce = std::string(hasStarted ? "started: " : "rejected: ") + test.id;
    Log::Info(std::string("[PedTester] Force ") + test.id +
              (hasStarted ? ": started" : ": REJECTED — precondition unmet"));
    return hasStarted;
}

// --- The camera ---

void PedestrianSystemTester::SetFollowing(bool follow) {
    const Ref<Camera> camera = Camera::GetMain();
    // Without the first test, a second "on" would store the pose of the following camera as the
    // one to return to. Ending needs no main camera.
    if (follow == _follow || (follow && !camera)) {
        return;
    }
    _follow = follow;
    if (follow) {
        _camera = &camera->GetObject();
        _savedCamPos = _camera->GetPosition();
        _savedCamRot = _camera->GetRotation();
        // With nobody selected, -1 becomes 0, the first who came. In an empty crowd
        // SetSelectedIndex holds it at -1 again.
        _crowd.SetSelectedIndex(std::max(_crowd.GetSelectedIndex(), 0));
    } else if (_camera) {
        _camera->SetPose(_savedCamPos, _savedCamRot);
    }
}

// How somebody looks who stands on the nearest lane, straight across from the person.
static Quaternion LookFromRoad(Vector3 person) {
    constexpr float reach = 40.0f; // metres
    const Ref<traffic::RuntimePathMergeSystem> graph = traffic::RuntimePathMergeSystem::GetInstance();
    int lane{};
    if (!graph || !graph->GetPathQuery()->TryGetNearestWaypoint(person, reach, lane, traffic::WaypointType::Vehicle)) {
        return Quaternion::Identity();
    }
    Vector3 place;
    graph->GetPathQuery()->TryGetWaypointPosition(lane, place);
    Vector3 look = person - place;
    Vector3 next;
    if (graph->GetPathQuery()->TryGetWaypointPosition(graph->GetPathQuery()->GetNextInLane(lane), next)) {
        const Vector3 along = (next - place).Normalized();
        // Takes away the part along the lane, so that only the part straight across is left. With
        // the lane along z and a look of (3, 0, 4), 4 along z goes and (3, 0, 0) stays.
        look -= along * Dot(look, along);
    }
    look.y = 0.0f;
    // Somebody almost on the lane gives no steady direction, so under half a metre the unturned
    // view is used.
    return look.Length() > 0.5f ? Quaternion::LookRotation(look) : Quaternion::Identity();
}

// From the road if possible: elsewhere balconies hang over the footpath, which stop nobody and so aren't noticed. Else
// from the first side on which no house stands between.
Vector3 PedestrianSystemTester::FindEye(Vector3 person) const {
    const Vector3 head = person + Vector3{0, 1.5f, 0};
    const Quaternion fromRoad = LookFromRoad(person);
    for (const float turn : {0.0f, 90.0f, -90.0f, 180.0f}) {
        const Vector3 eye = person + fromRoad * Quaternion::Euler(0, turn, 0) * _followOffset;
        // Tested from the head, 1.5 m up, to the eye.
        if (!Physics::IsLineBlocked(head, eye, {.layers = foundation::wallLayers})) {
            return eye;
        }
    }
    // Blocked on all four sides: the road side is used all the same.
    return person + fromRoad * _followOffset;
}

void PedestrianSystemTester::EachLateFrame() {
    const TestCrowd::Ped ped = _crowd.GetSelectedPed();
    if (!_follow || !_camera || !ped) {
        return;
    }
    // Makes the easing independent of the frame rate: at 8/s a frame of 1/60 s covers about 12% of
    // the rest, and two of them as much as one of 1/30 s. Unscaled time keeps the camera moving
    // when the game is slowed or paused.
    const float share = 1.0f - std::exp(-_followSmoothing * Time::GetUnscaledDelta());
    const Vector3 person = ped->GetCurrentPosition();
    _camera->SetPosition(Lerp(_camera->GetPosition(), FindEye(person), share));
    const Vector3 way = person + Vector3{0, 1, 0} - _camera->GetPosition();
    // Within a centimetre of the target there is no direction to turn to.
    if (way.SquareLength() > 0.0001f) {
        _camera->SetRotation(Slerp(_camera->GetRotation(), Quaternion::LookRotation(way), share));
    }
}

} // namespace devtools
