#pragma once
// How people get about: NavAgentMover walks across open ground, PointToPointMover straight from point to point, where
// there is only one way, as on the steps of a bus.
//
// Both tell how fast somebody goes, smoothly, so that his feet can follow. Far away they look out for others less.

#include "engine/core/Event.h"
#include "engine/navigation/NavAgent.h"
#include "game/foundation/ai/AIContext.h"
#include "game/foundation/ai/IMovementWrapper.h"
#include "game/people/places/DestinationPoint.h"

#include <optional>

namespace people {

using Destination = engine::Ref<const foundation::IDestination>;

class NavAgentMover : public engine::Object, public foundation::IMovementWrapper, public foundation::IAIWrapper {
public:
    explicit NavAgentMover(engine::NavAgent& agent);

    engine::Event<float> OnMove; // metres a second
    // Squared, level, to where it was sent.
    float DistanceToDestination = 0.0f;

    void SetDestination(const foundation::IDestination& destination) override;
    bool IsTravellToDestination(const foundation::IDestination& destination) const override;
    bool IsDestinationReached(const foundation::IDestination& targetDestination) const override;
    bool HasDestination() const { return static_cast<bool>(_destination); }
    Destination GetDestination() const { return _destination; }
    void Stop() override;
    // Whoever can't get on in a crowd is there when he isn't farther away than that, in metres.
    void SettleFor(float distance);
    // Where he turns once he stands, until he is sent elsewhere.
    void LookAt(engine::Vector3 point);

    void Enable(foundation::AIContext& context) override;
    void Update(foundation::AIContext& context) override;
    void Disable(foundation::AIContext& context) override;

    void SetMovementSpeed(float speed);
    // Puts it on walkable ground within so many metres, if it isn't there.
    bool EnsureOnNavMesh(float maxDistance);
    void ToggleObtsacleAvoidance(bool on);
    static engine::AvoidanceQuality LodCapForBand(foundation::AILodBand band);

private:
    void SendAgent();
    void ApplyAvoidance();

    engine::Ref<engine::NavAgent> _agent;
    Destination _destination;
    engine::Vector3 _target; // where it was when it was set
    bool _reachedCurrentDestination = false;
    float _smoothSpeed = 0.0f;
    float _speedChange = 0.0f;
    engine::AvoidanceQuality _desiredAvoidance;
    engine::AvoidanceQuality _lodCap = engine::AvoidanceQuality::High;
    std::optional<foundation::AILodBand> _lastLodBand;
};

class PointToPointMover : public engine::Object, public foundation::IMovementWrapper, public foundation::IAIWrapper {
public:
    explicit PointToPointMover(float speed) : _speed(speed) {}
    ~PointToPointMover() override;

    engine::Event<float> OnMove;
    float DistanceToDestination = 0.0f; // squared

    void SetSpeed(float speed) { _speed = speed; }
    void SetDestination(const foundation::IDestination& destination) override;
    bool IsTravellToDestination(const foundation::IDestination& destination) const override;
    bool IsDestinationReached(const foundation::IDestination& targetDestination) const override;
    void Stop() override;

    void Enable(foundation::AIContext& context) override;
    void Update(foundation::AIContext& context) override;
    void Disable(foundation::AIContext& context) override;
    // Stands still for this tick.
    void Hold(foundation::AIContext& context);

private:
    engine::Vector3 GetSeparation(engine::Vector3 direction) const;
    void ReportSpeed(float speed);

    float _speed;
    Destination _destination;
    bool _reachedCurrentDestination = false;
    float _smoothSpeed = 0.0f;
    float _speedChange = 0.0f;
    engine::Vector3 _lastPosition;
    engine::Ref<foundation::AIContext> _registeredCtx; // while it is enabled
};

namespace MoverExtension {

// Sends the mover there, if it isn't there or on its way.
bool IsReachedDestination(foundation::IMovementWrapper& mover, const foundation::IDestination& destination);
// A walkable place at random. Where there is none, the place around which it looked.
std::shared_ptr<CustomDestination> GetRandomNavMeshPosition(engine::Vector3 origin, float radius);
std::shared_ptr<CustomDestination> GetRandomNavMeshPosition(engine::Vector3 origin, float minRadius, float maxRadius);
engine::Vector3 GetRandomNavMeshPoint(int maxIterations, engine::Vector3 origin, float radius);
// The next bench, for one, may be on a platform beyond the bus lane.
bool CanWalkTo(engine::Vector3 from, engine::Vector3 to);

} // namespace MoverExtension

} // namespace people
