#pragma once
// RideEnd: ends the ride: the bus is shown once more, what it has done is written into the records, and the end screen
// tells the player about it. RideRewards goes on from there.

#include "game/gameflow/end/EndScreenInput.h"
#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class RideRewards;

class RideEnd : public RideSystem {
    COMPONENT(RideEnd, RideSystem)

public:
    engine::Ref<RideRewards> rewards;
    FIELDS(rewards)

    // Seconds until it is late: what the job allows from stand to stand, and the time to get to the first one. 0 is for
    // ever.
    float GetAllowedTime() const;
    // Fines are taken from the pay, up to a share of it. A newcomer's first ride is paid in full.
    static bool TakesFines();
    void AddRidePenalty(int amount);
    int GetTotalPenalty() const { return _totalPenalty; }
    // Once a ride.
    void OpenEndScreen();

protected:
    void Bind() override;
    void Unbind() override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    engine::Routine EndRide();
    int CountCollisions() const;
    EndScreenInput BuildInput() const;
    void SaveRecords(const EndScreenInput& result) const;
    void SaveBus(const EndScreenInput& result) const;
    void CountRide(const EndScreenInput& result) const;
    void CountForCareer(const EndScreenInput& result) const;
    void SaveJob(const EndScreenInput& result) const;
    void CompleteTasks(const EndScreenInput& result) const;

    double _secondsBefore = 0.0; // that the ride took before it was left
    int _collisionsBefore = 0;
    int _totalPenalty = 0;
};

} // namespace gameflow
