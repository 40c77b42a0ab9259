#pragma once
// YellowChoice: what a driver makes of a light that is no longer green. If he can halt in comfort he halts, else he
// drives through; when somebody holds him up on his way, he halts after all.
//
//   YellowChoice choice;                                                    // a new one for each light
//   bool waits = !choice.GoesOn(YellowChoice::CanHaltIn(room, speed, 3));   // whenever he looks at it

namespace ai_vehicles {

class YellowChoice {
public:
    // Metres to the line, m/s, and m/s² with which he likes to brake.
    static bool CanHaltIn(float room, float speed, float braking) {
        constexpr float reaction = 0.1f; // seconds
        return speed * speed / (2 * braking) + speed * reaction <= room;
    }

    bool GoesOn(bool canHalt) { return _goesOn &= !canHalt; }

private:
    bool _goesOn = true;
};

} // namespace ai_vehicles
