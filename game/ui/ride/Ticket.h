#pragma once
// Ticket: a job as a card: the bus in its owner's colours, the way with a few facts, and a stub with the pay.
//
//   Ticket& ticket = ui::AddTicket(list, {.paint = colors::berry, .way = "Chennai – Salem",
//                                         .facts = {{Icon::Route, "342 km"}}, .pay = "8,450", .details = "+240 XP"});
//   ticket.GetComponent<Button>()->OnClicked.Add(this, [this, id] { Show(id); });

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/Icons.h"

#include <optional>
#include <string>
#include <vector>

namespace ui {

struct TicketFact {
    Icon icon = Icon::Info;
    std::string text;
};

struct TicketContent {
    engine::Color paint = {};
    std::string title = {}; // above the way
    std::string way;
    std::vector<TicketFact> facts = {};
    std::string pay = {};                           // in cash
    bool isForGems = false;                         // the pay, which is then a price
    std::string details = {};                       // below the pay
    std::optional<engine::Color> detailsColor = {}; // makes them smaller, too
    std::string lockReason = {};                    // "Level 9"; greys the ticket and takes the place of the details
};

class Ticket : public engine::Component {
    COMPONENT(Ticket, Component)

public:
    // A yellow edge.
    void SetChosen(bool isChosen) { edge->GetObject().SetActive(isChosen); }
    bool IsChosen() const { return edge->GetObject().IsActiveSelf(); }

    engine::Ref<engine::Image> edge;
    engine::Ref<engine::SceneObject> picture; // holds the bus, and shows nothing outside its rectangle
    engine::Ref<engine::Label> details;       // below the pay; none on a locked one
    FIELDS(edge, picture, details)
};

Ticket& AddTicket(engine::SceneObject& parent, const TicketContent& content);

} // namespace ui
