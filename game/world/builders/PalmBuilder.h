#pragma once
// PalmBuilder: plants whose leaves all leave one point: palms, and bananas.

#include "engine/core/Random.h"
#include "game/world/builders/Model.h"
#include "game/world/builders/TreeBuilder.h"

namespace world {

Model GrowCoconut(const TreePlan& plan, engine::Random& random);
Model GrowPalmyra(const TreePlan& plan, engine::Random& random); // a stout trunk with a ball of fans
Model GrowAreca(const TreePlan& plan, engine::Random& random);   // as thin as a mast, with a small crown
Model GrowDate(const TreePlan& plan, engine::Random& random);    // a rough trunk under stiff, gray leaves
Model GrowBanana(const TreePlan& plan, engine::Random& random);

} // namespace world
