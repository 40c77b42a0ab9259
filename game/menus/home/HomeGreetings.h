#pragma once
// HomeGreetings: what opens by itself over the home screen: the next job, gifts, a finished task, and questions that
// are asked once.

#include "game/ui/screens/ScreenNames.h"

namespace menus {

void AddHomeGreetings();
void OpenInPlaceOfJobs(ui::ScreenName screen); // its way back leads home, and not from there to the job board

} // namespace menus
