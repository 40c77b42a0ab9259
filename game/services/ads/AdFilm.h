#pragma once
// AdFilm: a little film about the company that fills the screen: one of its pictures, or one of its buses, comes slowly
// nearer, and says something. Until it is over, a ring shows how long it takes; a player who doesn't want to wait may
// close it.

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace services {

class AdFilm : public engine::Component {
    COMPONENT(AdFilm, Component)

public:
    static constexpr int count = 6; // different ones

    static AdFilm& Build(engine::SceneObject& root);

    void Begin(int film);
    // `share` of it is over, 0..1.
    void Show(float share, float secondsLeft, bool canClose);
    void End();

    engine::Event<> OnClosed; // by the player, before its end

    engine::Ref<engine::CanvasGroup> screen;
    engine::Ref<engine::Image> background;
    engine::Ref<engine::Image> picture;
    engine::Ref<engine::Image> bus;
    engine::Ref<engine::Label> line;
    engine::Ref<engine::Image> ring;
    engine::Ref<engine::Label> seconds;
    engine::Ref<engine::Button> close;
    FIELDS(OnClosed, screen, background, picture, bus, line, ring, seconds, close)
};

} // namespace services
