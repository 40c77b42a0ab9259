#include "game/people/boarding/BusDoor.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"

#include <algorithm>

namespace people {

using engine::Vector3;

COMPONENT_CODE(BusDoor)

namespace {

constexpr float spotScatter = 0.1f; // metres, so that rows don't look drawn with a ruler
constexpr float spotRadius = 0.35f;

bool IsGone(const BusDoor::Person& person) { return !person || !person->IsActive(); }

} // namespace

// --- The crowd ---

void BusDoor::WhenStarted() {
    if (_crowdRows > 0 && !_queuePoints.empty()) {
        BuildCrowdSpots();
    }
    _crowd.assign(_queuePoints.size(), nullptr);
}

// Away from the door, along the ground.
Vector3 BusDoor::GetBackward() const {
    const Vector3 front = _queuePoints.front()->GetTargetPosition();
    Vector3 way = -GetObject().GetRight();
    if (_queuePoints.size() > 1) {
        way = _queuePoints[1]->GetTargetPosition() - front;
    } else if (!_stairPoints.empty()) {
        way = front - _stairPoints.front()->GetTargetPosition();
    }
    return Flat(way).Normalized();
}

void BusDoor::BuildCrowdSpots() {
    const engine::Ref<DestinationPoint> front = _queuePoints.front();
    const Vector3 backward = GetBackward();
    const Vector3 aside{backward.z, 0, -backward.x};
    for (std::size_t i = 1; i < _queuePoints.size(); ++i) {
        _queuePoints[i]->GetObject().SetActive(false);
    }
    _queuePoints.resize(1);
    engine::Random& random = engine::Random::Shared();
    for (int row = 1; row <= _crowdRows; ++row) {
        for (int i = 0; i <= row; ++i) {
            const float back = _crowdRowDepth * static_cast<float>(row) + random.Range(-spotScatter, spotScatter);
            const float side = (static_cast<float>(i) - 0.5f * static_cast<float>(row)) * _crowdSpacing +
                               random.Range(-spotScatter, spotScatter);
            engine::SceneObject& spot =
                front->GetObject().GetParent()->AddChild(engine::Format("CrowdSpot {0}.{1}", row, i));
            spot.SetPose(front->GetTargetPosition() + backward * back + aside * side, front->GetObject().GetRotation());
            auto& point = spot.AddComponent<DestinationPoint>();
            point.SetRadius(spotRadius);
            _queuePoints.emplace_back(&point);
        }
    }
}

bool BusDoor::IsAvailable() const {
    return std::ranges::any_of(_crowd, [](const Member& member) { return !member; });
}

Vector3 BusDoor::GetFacePoint() const {
    return _stairPoints.empty() ? QueueSystemBase::GetFacePoint() : _stairPoints.front()->GetTargetPosition();
}

bool BusDoor::AddInQueue(Member object) {
    if (!object || std::ranges::find(_crowd, object) != _crowd.end()) {
        return static_cast<bool>(object);
    }
    if (!_crowd.empty() && !_crowd.front()) {
        MoveNearestToFront();
        if (!_crowd.front()) {
            Place(object, 0);
            return true;
        }
    }
    std::size_t best = 0;
    float least = engine::infinity;
    for (std::size_t i = 1; i < _crowd.size(); ++i) {
        const float away = (_queuePoints[i]->GetTargetPosition() - object->GetPosition()).SquareLength();
        if (!_crowd[i] && away < least) {
            least = away;
            best = i;
        }
    }
    if (best > 0) {
        Place(object, best);
    }
    return best > 0;
}

void BusDoor::Place(const Member& object, std::size_t slot) {
    _crowd[slot] = object;
    object->SetCurrentQueueSystem(this);
    object->SetQueueState(QueueState::WaitingInQueue);
    object->OnQueuePositionChanged(slot == 0, *_queuePoints[slot]);
    KeepFrontFree();
}

// As if somebody stood there, nobody walks through between the door and those who wait.
void BusDoor::KeepFrontFree() {
    const engine::SceneObject& front = _queuePoints.front()->GetObject();
    if (std::ranges::any_of(_crowd, [](const Member& member) { return bool(member); })) {
        engine::OnFoot::Add(front, *this);
    } else {
        engine::OnFoot::Remove(front);
    }
}

void BusDoor::MoveNearestToFront() {
    const Vector3 front = _queuePoints.front()->GetTargetPosition();
    std::size_t nearest = 0;
    float least = engine::infinity;
    for (std::size_t i = 1; i < _crowd.size(); ++i) {
        const float away = _crowd[i] ? Flat(_crowd[i]->GetPosition() - front).SquareLength() : engine::infinity;
        if (away < least) {
            least = away;
            nearest = i;
        }
    }
    if (nearest > 0) {
        Place(std::exchange(_crowd[nearest], nullptr), 0);
    }
}

void BusDoor::RemoveFromQueue(Member object) {
    if (!object) {
        return;
    }
    object->SetQueueState(QueueState::None);
    const auto found = std::ranges::find(_crowd, object);
    if (found == _crowd.end()) {
        return;
    }
    *found = nullptr;
    if (found == _crowd.begin() && !IsBeingDestroyed()) {
        MoveNearestToFront();
    }
    if (!IsBeingDestroyed()) {
        KeepFrontFree();
    }
}

void BusDoor::WhenDestroyed() {
    if (!_queuePoints.empty()) {
        engine::OnFoot::Remove(_queuePoints.front()->GetObject());
    }
}

// --- The steps ---

void BusDoor::ForgetGone() {
    std::erase_if(_boarding, IsGone);
    std::erase_if(_exiting, IsGone);
    std::erase_if(_exitRequests, IsGone);
}

void BusDoor::RequestExit(Person person) { _exitRequests.insert(person); }

bool BusDoor::TryEnter(bool exiting, Person person) {
    ForgetGone();
    std::vector<Person>& lane = exiting ? _exiting : _boarding;
    const std::vector<Person>& otherLane = exiting ? _boarding : _exiting;
    if (std::ranges::find(lane, person) != lane.end()) {
        return true;
    }
    if (!otherLane.empty() || (!exiting && !_exitRequests.empty())) {
        return false;
    }
    if (!lane.empty() && Distance(lane.back()->GetPosition(), person->GetPosition()) < _minStairGap) {
        return false;
    }
    lane.push_back(person);
    _exitRequests.erase(person);
    return true;
}

bool BusDoor::ShouldHold(bool exiting, Person person) const {
    const std::vector<Person>& lane = exiting ? _exiting : _boarding;
    const auto self = std::ranges::find(lane, person);
    return self != lane.end() && std::any_of(lane.begin(), self, [&](const Person& ahead) {
               return !IsGone(ahead) && Distance(ahead->GetPosition(), person->GetPosition()) < _minStairGap;
           });
}

void BusDoor::Leave(Person person) {
    std::erase(_boarding, person);
    std::erase(_exiting, person);
    _exitRequests.erase(person);
}

} // namespace people
