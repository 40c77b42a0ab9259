#pragma once
// BusStudio: takes the photographs of buses that stand on cards: of the very bus, as it is painted.
//
//   BusStudio::Get().Photograph(*card.photo, {model.design, garage::GetOutfit(*bus), BusShot::Whole});
//
// One a frame, so that a screen opens at once and its cards fill one after the other. What was taken before is only
// shown again.

#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "game/menus/garage/PhotoAlbum.h"

#include <map>
#include <vector>

namespace menus {

class BusStudio : public engine::Component {
    COMPONENT(BusStudio, Component)

public:
    static constexpr engine::Vector2 size{416, 240}; // pixels of a photograph; those from the side are half as large

    // Of the present scene; made when somebody asks.
    static BusStudio& Get();

    // What was asked for the same image before is forgotten.
    void Photograph(engine::Image& image, BusPhoto photo);
    void Forget(engine::Image& image); // which shows none any more

    // At once; larger than for a card, if need be.
    std::shared_ptr<engine::Texture> Take(const BusPhoto& photo, float scale = 1.0f);

private:
    struct Request {
        engine::Ref<engine::Image> image;
        BusPhoto photo;
        std::string name; // in the album
    };

    void WhenCreated();
    void EachFrame();
    void DropRequest(const engine::Image& image);
    bool ShowKnown(const Request& request); // false when it has to be taken
    engine::Routine LoadFile(Request request);
    const world::Bus& ShowBus(const BusPhoto& photo);

    std::vector<Request> _requests;
    PhotoAlbum _album;
    std::map<std::string, world::Bus> _buses; // by design
    engine::Ref<engine::SceneObject> _place;
    engine::Ref<engine::SceneObject> _backdrop;
    engine::Ref<engine::Camera> _camera;
    std::shared_ptr<engine::Material> _paper;
};

} // namespace menus
