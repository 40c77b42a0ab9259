#pragma once
// BusStudio: takes the photographs of buses that stand on cards: of the very bus, as it is painted.
//
//   BusStudio::Get().Photograph(*card.photo, {model.design, garage::GetOutfit(*bus), BusShot::Whole});
//
// One a frame, so that a screen opens at once and its cards fill one after the other.

#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "game/garage/BusOutfit.h"

#include <map>
#include <vector>

namespace menus {

// From where: all but the last two look at its right side, which the light falls on.
GAME_ENUM(BusShot, int, Whole, Side, Front, Wheel, Roof, Inside, Cabin)

struct BusPhoto {
    world::BusDesign design;
    garage::BusOutfit outfit;
    BusShot shot = BusShot::Whole;
    engine::Color backdrop = engine::Color::FromHex(0xD9CDBB);
    std::string mount = {}; // for Cabin: what is looked at from nearby
};

class BusStudio : public engine::Component {
    COMPONENT(BusStudio, Component)

public:
    static constexpr engine::Vector2 size{416, 240}; // pixels of a photograph

    // Of the present scene; made when somebody asks.
    static BusStudio& Get();

    // What was asked for the same image before is forgotten.
    void Photograph(engine::Image& image, BusPhoto photo);
    void Forget(engine::Image& image); // which shows none any more

private:
    struct Request {
        engine::Ref<engine::Image> image;
        BusPhoto photo;
    };

    void WhenCreated();
    void EachFrame();
    void DropRequest(const engine::Image& image);
    std::shared_ptr<engine::Sprite> Take(const BusPhoto& photo);
    const world::Bus& ShowBus(const BusPhoto& photo);

    std::vector<Request> _requests;
    std::map<std::string, world::Bus> _buses; // by design
    engine::Ref<engine::SceneObject> _place;
    engine::Ref<engine::SceneObject> _backdrop;
    engine::Ref<engine::Camera> _camera;
    std::shared_ptr<engine::Material> _paper;
};

} // namespace menus
