#pragma once
// HangingBadge: a badge of plastic on a ribbon, hung on the screen's upper edge: what names are written on.

#include "engine/ui/Controls.h"
#include "game/career/player/AvatarInfo.h"
#include "game/menus/career/FestiveParts.h"

namespace menus {

struct HangingBadge {
    engine::Ref<Sway> string;                 // Push it when something on it changes
    engine::Ref<engine::SceneObject> picture; // a round frame
    engine::Ref<engine::Label> name;
    engine::Ref<engine::Label> line; // below it, smaller
    RECORD(HangingBadge, string, picture, name, line)

    // In the left part of a screen with a paper of this width.
    static HangingBadge Add(engine::SceneObject& root, const char* title, engine::Color color, float paperWidth);

    void Show(career::AvatarType type, career::AvatarID id) const;
};

} // namespace menus
