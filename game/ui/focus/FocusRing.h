#pragma once
// FocusRing: the blue ring around what has the focus; yellow edges mark what is chosen. It lies over everything, so
// that no list cuts it off, and shows what is printed on the control's edge once more above itself, and its FocusName
// below.

#include "engine/scene/Component.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"

namespace ui {

class FocusRing : public engine::Component {
    COMPONENT(FocusRing, Component)

public:
    static void Create(); // the first time

private:
    engine::Image& AddRing(float width, engine::Color color);
    void EachLateFrame();
    void ShowBadge(const engine::SceneObject* badge);
    void ShowName(const engine::Ref<engine::Selectable>& control);

    engine::Ref<engine::Image> _ring;
    engine::Ref<engine::Image> _edge;
    engine::Ref<engine::Image> _badge;
    engine::Ref<engine::Label> _count; // on the badge
    engine::Ref<engine::Image> _tag;
    engine::Ref<engine::Label> _name; // on the tag
    static inline engine::Ref<FocusRing> _instance;
};

} // namespace ui
