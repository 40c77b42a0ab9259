#pragma once
// SeatPastimes: how somebody passes the time in his seat: he looks out of the window, talks with his neighbour, and
// sleeps when the way is long. Whoever brakes hard wakes him.

#include "engine/core/Enum.h"
#include "engine/core/Random.h"
#include "game/people/boarding/SittingRow.h"

namespace people {

class GPUAnimator;

GAME_ENUM(SeatPastime, int, Sit, LookOut, Talk, Sleep)

class SeatPastimes {
public:
    // He has just sat down.
    void Begin(GPUAnimator& animator, SittingRow& row, const SeatPoint& seat);
    void Update();
    void WakeUp();
    void End(); // he gets up

    SeatPastime GetCurrent() const { return _current; }

private:
    SeatPastime Draw();
    void Do(SeatPastime pastime, float seconds);
    void Show(int animation);

    engine::Ref<GPUAnimator> _animator; // none while he isn't in his seat
    engine::Ref<SittingRow> _row;
    const SeatPoint* _seat = nullptr;
    engine::Random _random; // his own: how he sits changes nothing else
    SeatPastime _current = SeatPastime::Sit;
    int _shown = 0; // the animation that is on
    double _satDownAt = 0.0;
    double _until = 0.0; // game time
};

} // namespace people
