#pragma once
// BusPictureCapture: a picture of the very bus that the player drives, as it looks now, for a screen that tends it. It
// fills the picture from any length of bus, and is light enough to be seen at night.

#include "engine/maths/Shapes.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "game/foundation/Layers.h"

#include <vector>

namespace engine {
class MeshRenderer;
}

namespace facilities {

struct BusPictureSettings {
    int width = 1024; // pixels
    int height = 512;
    float fov = 20.0f;        // degrees
    float yaw = 30.0f;        // from the bus's nose towards its right side
    float pitch = 2.0f;       // from above
    float fill = 0.78f;       // share of the picture that the bus takes
    float brightness = 0.45f; // to which a darker picture is lifted
    float maxGain = 3.0f;
    engine::Vector2 offset{0.01f, 0.0f}; // in pictures
    engine::LayerMask ignoredLayers =
        foundation::MaskOf({foundation::Layer::UI, foundation::Layer::MapItem, foundation::Layer::Minimap,
                            foundation::Layer::Marker, foundation::Layer::HiddenFromPictures});
};

class BusPictureCapture {
public:
    explicit BusPictureCapture(engine::Ref<engine::Image> image) : _image(image) {}
    ~BusPictureCapture();

    // Stays until the next one.
    void Show(engine::SceneObject& bus, const BusPictureSettings& settings);

private:
    using Renderers = std::vector<engine::Ref<engine::MeshRenderer>>;

    engine::Camera& GetCamera();
    void Frame(const engine::SceneObject& bus, const engine::Bounds& bounds, const BusPictureSettings& settings);
    bool RefitToPixels(const engine::Picture& picture, const BusPictureSettings& settings);
    engine::Picture Capture(const engine::SceneObject& bus, const Renderers& renderers,
                            const BusPictureSettings& settings);

    engine::Ref<engine::Image> _image;
    engine::Ref<engine::Camera> _camera; // made on first use
};

} // namespace facilities
