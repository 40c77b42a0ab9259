#pragma once
// LayoutPass: knows what has to be laid out again, and does it. A tree in which nothing changed costs nothing but a
// glance at the settings of its groups.

#include "engine/ui/Layout.h"

namespace engine {

class LayoutPass {
public:
    static void Notice(RectTransform& rect);
    static void NoticeTree(SceneObject& object);
    // Its components with WhenRectChanged are told, too, once the layout stands.
    static void NoticeResized(RectTransform& rect);

    static void Run();

    // What an object comes to in one direction: by its layout element, else its group, text, or the size it has.
    static LayoutWish GetWish(const RectTransform& rect, int axis);

    // Whether it stands outside the group that its parent has.
    static bool IsIgnored(const RectTransform& rect);

private:
    friend class LayoutPart;

    static void Add(LayoutPart& part);
    static void Remove(LayoutPart& part);
    static void FindChangedSettings();

    static void LayOutAround(RectTransform& rect);
    static void LayOut(RectTransform& rect);
    static void Measure(RectTransform& rect, int axis);
    static void Arrange(RectTransform& rect, int axis);
    static void TellResized();
};

} // namespace engine
