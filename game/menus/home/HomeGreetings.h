#pragma once
// HomeGreetings: what opens by itself over the home screen: the next job, gifts, a finished task, and questions that
// are asked once.

namespace menus {

void AddHomeGreetings();

} // namespace menus
