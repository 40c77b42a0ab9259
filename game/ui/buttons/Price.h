#pragma once
// Price: what a button takes when it is pressed: cash, gems, keys, or the time for an advertisement. Its face is drawn
// from that, and so is the question that comes before it: whoever sells something new has nothing else to think of.
//
//   Button& repair = AddButton(row, "", ButtonKind::Good);
//   SetOffer(repair, "Repair", Cost{Icon::Cash, 4700});    // "Repair  <cash> 4,700"
//   SetOffer(repair, "Done");                              // takes nothing any more
//   AddButton(row, "Free", ButtonKind::Info, Icon::Ad);    // such a picture says what it takes, too
//
// "focus.check" and its test name buttons that only write a price. Cards and rows with one merely choose, or lead on.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/Icons.h"

#include <optional>
#include <string>

namespace ui {

struct Cost {
    Icon kind = Icon::Cash; // or Gem, Key, Ad
    int amount = 0;         // none of an advertisement

    static Cost Film() { return {Icon::Ad}; }
    bool IsFilm() const { return kind == Icon::Ad; }

    RECORD(Cost, kind, amount)
};

constexpr bool IsTaken(Icon picture) {
    return picture == Icon::Cash || picture == Icon::Gem || picture == Icon::Key || picture == Icon::Ad;
}

// As texts show it: "<sprite name=Cash> 1,25,400".
std::string ToTag(const Cost& cost);

// What a press by keys or a gamepad does. A finger always pays.
GAME_ENUM(Payment, int,
          Meant,  // pays if the player went there himself, and asks him else; over the road it always asks
          AtOnce, // pays there, too: for what he puts together, as a meal, or can't get round, as a toll
          Asked)  // takes nothing: it leads to a question of its own

class Price : public engine::Component {
    COMPONENT(Price, Component)

public:
    std::string words;
    std::optional<Cost> cost; // none for now
    Payment payment = Payment::Meant;
    engine::Ref<engine::Image> picture; // on the face; else it stands in the text
    FIELDS(words, cost, payment, picture)

    std::string GetFace() const;
    std::string GetQuestion() const;
};

void SetOffer(const engine::Button& button, std::string words, std::optional<Cost> cost = {});
void SetPayment(const engine::Button& button, Payment payment);

// None where a press takes nothing.
std::optional<Cost> GetCost(const engine::Selectable& control);
bool IsPaidAtOnce(const engine::Selectable& control);

} // namespace ui
