#pragma once
// A company's sign: its picture on a round patch of its paint, in the middle of its parent.

#include "engine/ui/Image.h"

namespace menus {

engine::Image& AddCompanySign(engine::SceneObject& parent, engine::Ref<engine::Sprite> picture, engine::Color paint,
                              float size);

} // namespace menus
