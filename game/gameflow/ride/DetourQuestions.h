#pragma once
// DetourQuestions: where the driver is asked whether he wants to go, one question at a time, and where he asks to go
// himself.

#include "game/gameflow/ride/DetourPart.h"
#include "game/gameflow/score/RideSoFar.h"

#include <string>
#include <vector>

namespace facilities {
enum class ReRouteType : int;
class ReRouteUI;
} // namespace facilities

namespace gameflow {

class DetourGoal;
class DetourOffers;
class DetourPlaces;
class DetourWay;
class WayToRestStop;

class DetourQuestions : DetourPart {
public:
    DetourQuestions(const RideSystem& system, const engine::Ref<facilities::ReRouteUI>& card,
                    const DetourPlaces& places, DetourOffers& offers, DetourGoal& goal, DetourWay& way,
                    WayToRestStop& toRestStop)
        : DetourPart(system), _card(card), _places(places), _offers(offers), _goal(goal), _way(way),
          _toRestStop(toRestStop) {}

    void AddToScreen();
    // One way at a time, and none before his passengers are in.
    bool CanChooseWay() const;

    void AskNext(); // each frame
    void WarnOfLowFuel();
    // Nobody has to wait until his tank is low, or until he has rested. A second time takes the first one back.
    void Seek(DetourType station);

    void Answer(facilities::ReRouteType yes);
    void CallOff();
    void Withdraw(DetourType detour);         // he is there
    void WithdrawAll();                       // the ride is over
    std::vector<DetourType> ListOpen() const; // with the one that he is being asked

private:
    bool IsAsking() const;
    bool IsStillOfUse(DetourType detour) const;
    void Ask(DetourType detour);
    void AskOrTellNoneLeft(DetourType station);
    void PutWashAfterFuel();
    std::string DescribeWayToWash() const; // "45 km", on a line of its own
    bool IsTimeShort() const;
    bool IsBusClean() const;

    const engine::Ref<facilities::ReRouteUI>& _card;
    const DetourPlaces& _places;
    DetourOffers& _offers;
    DetourGoal& _goal;
    DetourWay& _way;
    WayToRestStop& _toRestStop;
};

} // namespace gameflow
