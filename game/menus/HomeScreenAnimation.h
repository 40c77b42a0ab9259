#pragma once
// HomeScreenAnimation: how the home screen's panels come in. So far only where their parts begin.

#include "engine/ui/RectTransform.h"
#include "game/foundation/structures/AnimData.h"

namespace menus {

class HomeScreenAnimation {
public:
    // Moves a part off its place towards its edge, and notes where it is now and what lies as far on the other side.
    template <class T>
    static void SetInActivePositon(foundation::AnimData<engine::Ref<T>>& part) {
        if (!part.data) {
            return;
        }
        const engine::Vector3 way = GetWayTo(part.edge);
        const bool isPlain = way != engine::Vector3();
        part.intialPosition = isPlain ? part.position + way : engine::Vector3();
        part.movePosition = part.position - way;
        part.data->template GetComponent<engine::RectTransform>()->SetAnchoredPosition(
            {part.intialPosition.x, part.intialPosition.y});
    }

private:
    // None for corners.
    static engine::Vector3 GetWayTo(foundation::Edge edge) {
        constexpr float distance = 500.0f; // units
        switch (edge) {
        case foundation::Edge::Top:
            return {0, distance, 0};
        case foundation::Edge::Bottom:
            return {0, -distance, 0};
        case foundation::Edge::Left:
            return {-distance, 0, 0};
        case foundation::Edge::Right:
            return {distance, 0, 0};
        default:
            return {};
        }
    }
};

} // namespace menus
