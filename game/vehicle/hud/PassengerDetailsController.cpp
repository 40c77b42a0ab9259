#include "game/vehicle/hud/PassengerDetailsController.h"

#include "engine/animation/Ease.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasPainter.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(PassengerDetailsController)

static constexpr float shape = 0.36f;  // of its height to its width: wider than a bus, so that seats are square
static constexpr float margin = 0.04f; // of its height, between the walls and the seats

// The smallest distance between two of these places, which tells how large a seat may be.
static float GetStep(std::vector<float> places) {
    constexpr float same = 0.02f;
    std::ranges::sort(places);
    float step = 1.0f;
    for (std::size_t i = 1; i < places.size(); ++i) {
        if (const float distance = places[i] - places[i - 1]; distance > same) {
            step = std::min(step, distance);
        }
    }
    return step;
}

void PassengerDetailsController::SetData(const world::BusModel& bus) {
    const world::BusMeasures& measures = bus.measures;
    const float length = measures.front - measures.back;
    std::vector<float> along;
    std::vector<float> across;
    _seats.clear();
    const auto isUpper = [&](Vector3 seat) { return bus.design.hasBerths && seat.y > measures.floor + 1.0f; };
    for (const Vector3 seat : bus.seats) {
        along.push_back((measures.front - seat.z) / length);
        across.push_back(0.5f + seat.x / world::BusMeasures::width);
        _seats.push_back({.place = {along.back(), across.back()}, .deck = isUpper(seat) ? 1 : 0});
    }
    _decks = bus.design.hasBerths ? 2 : 1;
    _seatSize = {GetStep(std::move(along)), GetStep(std::move(across))};
    Random(_seats.size()).Shuffle(_seats);
    _doors.clear();
    for (const world::BusDoorway& door : measures.doorways) {
        _doors.push_back((measures.front - 0.5f * (door.back + door.front)) / length);
    }
    NoticeChanged();
}

static constexpr float dip = 0.08f, recovery = 0.12f; // seconds of a pop

// Of a seat that was taken so long ago: it shrinks a little and jumps back.
static float GetPop(float taken) {
    constexpr float least = 0.75f;
    if (taken < 0.0f || taken >= dip + recovery) {
        return 1.0f;
    }
    return taken < dip ? Lerp(1.0f, least, Evaluate(Ease::OutQuad, taken / dip))
                       : Lerp(least, 1.0f, Evaluate(Ease::OutBack, (taken - dip) / recovery));
}

void PassengerDetailsController::EachFrame() {
    for (Seat& seat : _seats) {
        if (_animateCardOnChange && seat.status == SeatStatus::Guaranteed && seat.taken < dip + recovery) {
            seat.taken = std::max(seat.taken, 0.0f) + Time::GetUnscaledDelta();
            NoticeChanged();
        }
    }
}

void PassengerDetailsController::UpdateSeatStatus(int guaranteed, int maybe, int unsold) {
    for (int i = 0; i < std::min(guaranteed + maybe + unsold, GetTotalSeats()); ++i) {
        _seats[i].status = i < guaranteed           ? SeatStatus::Guaranteed
                           : i < guaranteed + maybe ? SeatStatus::Maybe
                                                    : SeatStatus::Unsold;
    }
    NoticeChanged();
}

int PassengerDetailsController::CountSeats(SeatStatus status) const {
    return static_cast<int>(std::ranges::count(_seats, status, &Seat::status));
}

bool PassengerDetailsController::IsOpen() const { return !panel || panel->IsOpen(); }

void PassengerDetailsController::SetOpen(bool isOpen) {
    if (panel) {
        isOpen ? panel->Open() : panel->Close();
    }
}

// --- The picture: the bus looks to the left, so that its right side with the driver is above ---

// The upper deck is above.
Rect PassengerDetailsController::GetDeck(int deck) const {
    Rect rect = GetRect();
    const float height = rect.GetSize().y / static_cast<float>(_decks);
    rect.min.y += height * static_cast<float>(deck);
    rect.max.y = rect.min.y + height - (deck + 1 < _decks ? 4.0f : 0.0f);
    return rect;
}

void PassengerDetailsController::Paint(CanvasPainter& painter, Color color) const {
    for (int deck = 0; deck < _decks; ++deck) {
        PaintDeck(painter, deck, color);
    }
}

void PassengerDetailsController::PaintDeck(CanvasPainter& painter, int deck, Color color) const {
    const Rect rect = GetDeck(deck);
    const Vector2 size = rect.GetSize();
    painter.AddBox(rect,
                   {.top = colors::snow,
                    .bottom = colors::shadedPaper,
                    .radius = size.y * 0.14f,
                    .border = 4.0f,
                    .borderTop = colors::track,
                    .borderBottom = colors::track},
                   color);
    const auto find = [&](Vector2 place) {
        const float inner = size.y * (1.0f - 2.0f * margin);
        return Vector2{rect.min.x + place.x * size.x, rect.min.y + size.y * margin + place.y * inner};
    };
    if (deck == 0) { // with driver and doors
        const float wheel = size.y * (_decks > 1 ? 0.3f : 0.17f);
        const Vector2 driver = find({0.065f, 0.78f});
        painter.AddSprite({driver - Vector2{wheel, wheel} * 0.5f, driver + Vector2{wheel, wheel} * 0.5f},
                          *ui::GetIcon(ui::Icon::Steering), colors::softInk * color);
        for (const float door : _doors) {
            const Vector2 middle{rect.min.x + door * size.x, rect.min.y + 3.0f};
            const Vector2 half{size.x * 0.038f, 4.0f};
            painter.AddPlainBox({middle - half, middle + half}, {.radius = 4.0f}, colors::leaf * color,
                                colors::leaf * color);
        }
    }
    for (const Seat& seat : _seats) {
        if (seat.deck == deck) {
            PaintSeat(painter, find(seat.place), seat, color);
        }
    }
}

void PassengerDetailsController::PaintSeat(CanvasPainter& painter, Vector2 middle, const Seat& seat,
                                           Color color) const {
    const Vector2 size = GetDeck(0).GetSize();
    const float pop = GetPop(seat.taken);
    const float edge = 0.86f * pop * std::min(_seatSize.x * size.x, _seatSize.y * size.y);
    const Vector2 half = Vector2{_decks > 1 ? 0.92f * pop * _seatSize.x * size.x : edge, edge} * 0.5f;
    const bool isFree = seat.status == SeatStatus::Unsold;
    const Color cloth = isFree ? colors::shadedPaper : seat.status == SeatStatus::Maybe ? colors::sun : colors::leaf;
    painter.AddBox({middle - half, middle + half},
                   {.top = ui::Shade(cloth, isFree ? 1.0f : 1.2f),
                    .bottom = cloth,
                    .radius = edge * 0.26f,
                    .border = 2.5f,
                    .borderTop = isFree ? colors::track : ui::Shade(cloth, 0.9f),
                    .borderBottom = isFree ? colors::track : ui::Shade(cloth, 0.8f)},
                   color);
    const Color back = (isFree ? colors::track : ui::Shade(cloth, 0.72f)) * color;
    const Vector2 end = middle + Vector2{half.x - edge * 0.05f, edge * 0.33f};
    painter.AddPlainBox({end - Vector2{edge * 0.16f, edge * 0.66f}, end}, {.radius = 4.0f}, back, back);
}

PassengerDetailsController& AddSeatMap(SceneObject& parent, float width) {
    PassengerDetailsController& map = parent.AddChild("Seats").AddComponent<PassengerDetailsController>();
    map.takesPointers = false;
    ui::FixSize(map, {width, width * shape});
    return map;
}

} // namespace vehicle
