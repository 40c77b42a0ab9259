#pragma once
// StreetDriver: takes the bus down the street by itself: on the left, with a halt at the bus stop, to the other end.
// "street.drive" puts it on the seat, for pictures and for tests.

#include "game/vehicle/input/CourseDriver.h"

namespace street {

class StreetDriver : public vehicle::CourseDriver {
    COMPONENT(StreetDriver, CourseDriver)

public:
    bool HasArrived() const;

protected:
    Place FindPlace(engine::Vector3 position) override;
    engine::Vector3 GetLane(float distance) const override;
    float GetNextHalt() const override;
    void WhileAtHalt() override;

private:
    std::size_t _nextHalt = 0;
    float _timeAtHalt = 0.0f;
};

} // namespace street
