// A person who sees the road and steers with keys or a stick, a fifth of a second late, as everybody does.

#include "engine/vehicle/VehicleModules.h"
#include "engine/vehicle/VehicleWheel.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

class Hands {
public:
    explicit Hands(bool hasStick) : _hasStick(hasStick) { Input::InjectGamepad(hasStick); }
    ~Hands() {
        Turn(0.0f);
        Press(Key::W, false);
        Press(Key::S, false);
        Input::InjectGamepad(false);
    }

    // He looks ten times a second.
    void Move() {
        constexpr double pause = 0.1;
        if (Time::GetNow() < _nextLook) {
            return;
        }
        _nextLook = Time::GetNow() + pause;
        FindWay();
        Turn(std::exchange(_seenBefore, std::exchange(_seen, FindAngle())));
        const float missing = FindSpeed() - _bus.GetForwardSpeed();
        Press(Key::W, missing > 0.0f);
        Press(Key::S, missing < -1.0f);
    }

private:
    static void Press(Key key, bool isDown) { Input::InjectKey(key, isDown); }

    // Where the front wheels are.
    Vector3 GetFront() const { return _bus.GetObject().TransformPoint({0, 0, _frontAxle}); }

    void FindWay() {
        const SceneObject& bus = _bus.GetObject();
        const int destination = gameflow::FindLane(GameManager::GetInstance()->destination->DestinationPosition);
        _way = gameflow::BusWay::FindAhead(bus.GetPosition(), bus.GetForward(), destination);
        _along = 0.0f;
        for (float distance = 0.0f; distance < 30.0f; distance += 0.5f) {
            if (Distance(_way.GetPlace(distance), GetFront()) < Distance(_way.GetPlace(_along), GetFront())) {
                _along = distance;
            }
        }
    }

    // Degrees of the wheels that lead to the lane's middle.
    float FindAngle() const {
        const float reach = 3.0f + 0.75f * _bus.GetSpeed();
        const Vector3 goal = _bus.GetObject().InverseTransformPoint(_way.GetPlace(_along + reach));
        const float ahead = goal.z + _frontAxle; // the rear axle is as far behind the middle
        return std::atan(4.0f * _frontAxle * goal.x / (goal.x * goal.x + ahead * ahead)) * radiansToDegrees;
    }

    // m/s, slower before bends.
    float FindSpeed() const {
        constexpr float step = 6.0f;
        float speed = 50.0f / 3.6f;
        for (float ahead = _along; ahead < _along + 40.0f; ahead += step) {
            const Vector3 middle = _way.GetPlace(ahead + step);
            const float turn = Angle(middle - _way.GetPlace(ahead), _way.GetPlace(ahead + 2 * step) - middle);
            speed = std::min(speed, std::sqrt(1.6f * step / std::max(turn * degreesToRadians, 0.01f)) +
                                        0.1f * (ahead - _along));
        }
        return speed;
    }

    void Turn(float angle) {
        constexpr float slack = 1.0f; // degrees that nobody corrects
        const float missing = angle - _bus.steering.GetAngle();
        if (!_hasStick) {
            Press(Key::A, angle < 0.0f && missing < -slack);
            Press(Key::D, angle > 0.0f && missing > slack);
            return;
        }
        const float whole = _bus.steering.maxAngle * _bus.steering.shareBySpeed.Evaluate(_bus.GetSpeed() * 3.6f);
        const float share = Clamp(angle / whole, -1.0f, 1.0f);
        Input::InjectAxis(GamepadAxis::LeftX, std::copysign(std::pow(std::abs(share), 0.67f), share));
    }

    const VehicleController& _bus = *GameManager::GetInstance()->bus->GetVehicleController();
    const float _frontAxle = _bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures.frontAxle;
    bool _hasStick;
    double _nextLook = 0.0;   // game time
    float _seen = 0.0f;       // degrees that he wants
    float _seenBefore = 0.0f; // and now reacts to
    gameflow::BusWay _way;
    float _along = 0.0f; // metres along his way
};

class SteeringByHand : public WholeRide, public testing::WithParamInterface<bool> {
protected:
    static bool IsOnCarriageway() {
        return std::ranges::all_of(Ride().bus->GetVehicleController()->GetWheels(), [](const auto& wheel) {
            const Ref<Component> ground = wheel->GetGround();
            return !ground || ground->GetObject().GetTag() == foundation::carriagewayTag;
        });
    }
};

TEST_P(SteeringByHand, KeepsTheBusOnTheRoad) {
    gameflow::RideDriver& driver = SetOut("ride.curated 1"); // it turns off in its first town
    EmptyRoad();
    Await("the bus is on the road", 60, [&] { return driver.GetDistance() > 90.0f; });
    driver.GiveBack();
    Hands hands(GetParam());
    float way = 0.0f;
    World::StepFor(90, [&] {
        hands.Move();
        way += Ride().bus->GetVehicleController()->GetSpeed() * Time::GetDelta();
        EXPECT_TRUE(IsOnCarriageway()) << "after " << way << " m";
        return HasFailure();
    });
    EXPECT_GT(way, 700.0f);
}

INSTANTIATE_TEST_SUITE_P(With, SteeringByHand, testing::Values(false, true),
                         [](const auto& info) { return info.param ? "Stick" : "Keys"; });

} // namespace
} // namespace rides
