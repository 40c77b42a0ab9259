#pragma once
// BusSelectionCardUI: the player's buses that fit a contract, one at a time: its name, class, condition and fuel, and
// its seats from above.

#include "engine/core/Event.h"
#include "engine/ui/Controls.h"
#include "game/jobs/economy/TripEarningsCalculator.h"

#include <string>

namespace jobs {
struct JobOrder;
}
namespace vehicle {
class PassengerDetailsController;
}

namespace menus {

class BusSelectionCardUI : public engine::Component {
    COMPONENT(BusSelectionCardUI, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static BusSelectionCardUI& Add(engine::SceneObject& card);

    // Begins with the order's bus. A driver gets none that the player can go on with, or that wouldn't start.
    void Initialize(const jobs::JobOrder& order);
    bool HasBuses() const { return !_buses.empty(); }
    void ShowSeats(const jobs::SeatBuckets& seats);

    std::string selectedTruckUniqueId; // made at run time; empty for the rented one
    engine::Event<> OnBusSelected;

    // What Add makes.
    Ref<engine::Label> _busNameTxt;
    Ref<engine::Label> _classNameTxt;
    Ref<engine::Button> _previousButton;
    Ref<engine::Button> _nextButton;
    Ref<vehicle::PassengerDetailsController> _seats;
    std::vector<Ref<engine::Label>> _seatCounts; // sure, perhaps, empty
    FIELDS(_busNameTxt, _classNameTxt, _previousButton, _nextButton, _seats, _seatCounts)

private:
    void WhenCreated();
    void OnTruckSelected(int bus); // goes round

    std::vector<std::string> _buses;
    int _bus = 0;
};

} // namespace menus
