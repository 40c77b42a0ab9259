#pragma once
// AnimData: where a part of the home screen stands, and from which edge it comes.

#include "engine/ui/Canvas.h"

namespace foundation {

GAME_ENUM(Edge, int, Top, Bottom, Left, Right, TopLeft, BottomLeft, TopRight, BottomRight)

template <class T>
struct AnimData {
    T data{};
    engine::Ref<engine::CanvasGroup> canvasGroup;
    engine::Vector3 position;
    engine::Vector3 intialPosition;
    engine::Vector3 movePosition;
    Edge edge = Edge::Top;

    RECORD(AnimData, data, canvasGroup, position, intialPosition, movePosition, edge)
};

} // namespace foundation
