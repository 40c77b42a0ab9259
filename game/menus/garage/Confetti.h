#pragma once
// Confetti: coloured paper that falls over a screen when there is something to celebrate.
//
//   Confetti& confetti = Confetti::Add(root);
//   confetti.Play();

#include "engine/ui/Image.h"

#include <vector>

namespace menus {

class Confetti : public engine::Component {
    COMPONENT(Confetti, Component)

public:
    static Confetti& Add(engine::SceneObject& root); // over all that is there already

    void Play();
    void Stop();

private:
    struct Piece {
        engine::Ref<engine::Image> image;
        engine::Vector2 place; // from the middle of the upper edge
        engine::Vector2 speed; // units a second
        float turn = 0.0f;     // degrees
        float spin = 0.0f;     // degrees a second
    };

    void EachFrame();

    std::vector<Piece> _pieces;
};

} // namespace menus
