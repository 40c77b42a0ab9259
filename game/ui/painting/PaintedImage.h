#pragma once
// PaintedImage: an image that shows a painting. It is painted on another thread when the first one appears, all that
// show the same one share it, and it is let go with the last of them.
//
//   AddPainted(parent, "Wheel", [] { return PaintWheel(8, 4); }, {792, 792});

#include "engine/ui/Image.h"
#include "game/ui/painting/Painting.h"

#include <functional>
#include <string>

namespace ui {

class PaintedImage : public engine::Component {
    COMPONENT(PaintedImage, Component)

public:
    using Painter = std::function<Painting()>; // runs on another thread: it may hold nothing but values

    std::string painting; // equal names share one picture
    FIELDS(painting)

    static void Register(const std::string& name, Painter painter);
    // In place of what the image shows; without a name it shows its own sprite again.
    static void Show(engine::Image& image, const std::string& painting);

private:
    struct Sheet;

    void WhenEnabled();
    void EachFrame();

    std::shared_ptr<Sheet> _sheet;
};

engine::Image& AddPainted(engine::SceneObject& parent, const std::string& name, PaintedImage::Painter painter,
                          engine::Vector2 size);

} // namespace ui
