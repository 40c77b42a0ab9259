#pragma once
// PeopleController: the one graph of states that all people are animated by.

#include "game/people/crowd/GPUAnimatorController.h"

namespace people {

engine::Ref<GPUAnimatorController> GetPeopleController();

} // namespace people
