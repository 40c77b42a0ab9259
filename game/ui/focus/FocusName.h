#pragma once
// FocusName: says what an icon without words is for, below it, while the ring lies there.
//
//   NameForRing(wipers, "Wipers");

#include "engine/ui/Selectable.h"

#include <string>

namespace ui {

class FocusName : public engine::Component {
    COMPONENT(FocusName, Component)

public:
    std::string text;
    FIELDS(text)
};

void NameForRing(engine::Selectable& control, std::string name);

} // namespace ui
