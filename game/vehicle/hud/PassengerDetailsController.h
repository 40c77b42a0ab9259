#pragma once
// PassengerDetailsController: the seats of a bus from above, the driver in front, and which of them are taken. Berths
// are shown deck by deck, the lower one below. People sit down here and there: seats fill in a mixed order that is the
// same each time.

#include "engine/ui/Graphic.h"

#include <vector>

namespace world {
struct BusModel;
}

namespace vehicle {

GAME_ENUM(SeatStatus, int, Unsold, Maybe, Guaranteed)

class SlideInOptionsUI;

class PassengerDetailsController : public engine::Graphic {
    COMPONENT(PassengerDetailsController, Graphic)

public:
    // The seats as they stand in the bus. All of them are unsold at first.
    void SetData(const world::BusModel& bus);
    int GetTotalSeats() const { return static_cast<int>(_seats.size()); }

    // So many of each kind, in the order in which seats fill. Seats beyond keep what they were.
    void UpdateSeatStatus(int guaranteed, int maybe, int unsold);
    bool _animateCardOnChange = false; // a seat pops when it is taken for the first time
    int CountSeats(SeatStatus status) const;

    // With what it lies on.
    bool IsOpen() const;
    void SetOpen(bool isOpen);
    engine::Ref<SlideInOptionsUI> panel; // none where it is always shown

    FIELDS(panel, _animateCardOnChange)

protected:
    void Paint(engine::CanvasPainter& painter, engine::Color color) const override;

private:
    struct Seat {
        engine::Vector2 place; // shares of the bus: from its front to its back, and from its left side to its right
        int deck = 0;
        SeatStatus status = SeatStatus::Unsold;
        float taken = -1.0f; // seconds that it has been, while it pops; below 0 before
    };

    void EachFrame();

    engine::Rect GetDeck(int deck) const;
    void PaintDeck(engine::CanvasPainter& painter, int deck, engine::Color color) const;
    void PaintSeat(engine::CanvasPainter& painter, engine::Vector2 middle, const Seat& seat, engine::Color color) const;

    std::vector<Seat> _seats;  // in the order in which they fill
    engine::Vector2 _seatSize; // shares, too
    std::vector<float> _doors; // places along the bus
    int _decks = 1;
};

// Its height follows from the width.
PassengerDetailsController& AddSeatMap(engine::SceneObject& parent, float width);

} // namespace vehicle
