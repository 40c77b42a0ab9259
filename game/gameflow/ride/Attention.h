#pragma once
// Attention: who has the driver: the road, or something that takes his eyes off it, as a pause, a pump or a question.
// Whoever does says so here, as whoever holds the time does in RideTime:
//
//   GetRide().attention->Take(Distraction::Pump);
//   ...
//   GetRide().attention->Release(Distraction::Pump);
//
// Meanwhile what he drives with is hidden. The back key belongs to the screen that he looks at.

#include "game/gameflow/ride/RideSystem.h"

#include <functional>
#include <vector>

namespace gameflow {

// The ride stands still, without its sounds, for a pause, a question, the choice of the gearbox, an advertisement, the
// tow service, an emergency and a photo. Behind the others it goes on.
GAME_ENUM(Distraction, int, CameraShot, Pause, Question, Gearbox, Advertisement, Pump, Wash, Repair, Tow, Emergency,
          Tickets, Commission, Walk, Photo, Cinematic)

class Attention : public RideSystem {
    COMPONENT(Attention, RideSystem)

public:
    // `leave` answers the back key. Without it the screen has a button for that.
    void Take(Distraction by, std::function<void()> leave = {});
    void Release(Distraction by);
    void Set(Distraction by, bool hasHim) { hasHim ? Take(by) : Release(by); }

    bool IsTakenBy(Distraction by) const;
    bool IsFree() const { return _takers.empty(); }
    bool IsRideHeld() const { return _isRideHeld; } // it stands still
    bool IsReading() const;                         // a paper lies over the road, and the ride goes on behind it
    // He watches the bus drive by itself, and does nothing else.
    bool IsOnlyFilmed() const { return _takers.size() == 1 && IsTakenBy(Distraction::Cinematic); }
    // He looks at the road and drives, wherever to, or lets the bus drive on while he watches it: its rules count.
    bool IsDriving() const;
    // He has taken over, and the ride isn't over yet.
    bool CanPause() const;

    engine::Event<> OnBackKey; // that no screen wants

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;

private:
    struct Taker {
        Distraction by{};
        std::function<void()> leave;
    };

    void Apply();
    void HoldRide(bool isHeld);
    void AnswerBackKey();

    std::vector<Taker> _takers; // the last one first in reach
    bool _isRideHeld = false;
};

} // namespace gameflow
