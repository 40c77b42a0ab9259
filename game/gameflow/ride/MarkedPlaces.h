#pragma once
// MarkedPlaces: the places on the driver's map where he may halt. It measures the way to each, so that the map tells
// how far they are, and shows none that he can't get to.

#include <cstddef>

namespace gameflow {

class GpsSystem;

class MarkedPlaces {
public:
    void Measure(const GpsSystem& gps); // each frame, once there is a bus

private:
    void MeasureNext(const GpsSystem& gps);

    std::size_t _next = 0;
    float _sinceLast = 0.0f; // seconds since one was measured
};

} // namespace gameflow
