#pragma once
// Journey: the kilometres that a driver reads of his way. The road of a ride is some kilometres long and stands for a
// journey of hundreds, so most of its metres stand for many. Where he may halt they stand for themselves, as he has to
// see in time how soon he is there; before that they become less from metre to metre.
//
//   journey.length = 157'000;
//   journey.SetRoad(2500, {{1300}, Journey::Halt::Passed(880)}); // a rest stop, and pumps behind it
//   journey.GetLeft(1300) - journey.GetLeft(880);             // what he reads of the way between them
//
// All that he reads is the difference of two places, so it adds up wherever he is.

#include <vector>

namespace world {

class Journey {
public:
    // A place on the road.
    struct Halt {
        float left = 0.0f;      // metres of road from there to its end
        float slowing = 700.0f; // metres before it over which the kilometres run slower; fewer where others are near
        float inSight = 120.0f; // metres before it that stand for themselves

        // Most drivers pass it, and shall not seem to stand still there.
        static Halt Passed(float left) { return {left, 300.0f, 50.0f}; }
    };

    float length = 0.0f; // metres, as the job says

    // The driver halts at its end, too.
    void SetRoad(float metres, std::vector<Halt> halts);
    // Metres; as many as those of the journey until the road is known.
    float GetRoad() const { return _road > 0.0f ? _road : length; }
    // Metres of the journey that are left where the road has so many left.
    float GetLeft(float roadLeft) const;

private:
    float GetStretched(float roadLeft) const;

    float _road = 0.0f;
    std::vector<float> _stretched{0.0f}; // metres that stand for more, in the last 0, 1, 2... steps of it
};

} // namespace world
