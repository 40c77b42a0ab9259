#include "game/ui/painting/PaintedImage.h"

#include "engine/core/FrameBudget.h"
#include "engine/core/Workers.h"

#include <chrono>
#include <future>
#include <map>

using namespace engine;

namespace ui {

COMPONENT_CODE(PaintedImage)

struct PaintedImage::Sheet {
    std::future<std::shared_ptr<Texture>> work;
    std::shared_ptr<Sprite> sprite; // once it is done

    // Without a player the frame waits for it, so that each run looks the same.
    bool IsDone(const std::string& name) {
        const auto patience = std::chrono::seconds(FrameBudget::HasLimit() ? 0 : 3600);
        if (!sprite && work.wait_for(patience) == std::future_status::ready) {
            sprite = std::make_shared<Sprite>(name, work.get());
        }
        return sprite != nullptr;
    }
};

static std::map<std::string, PaintedImage::Painter>& GetPainters() {
    static std::map<std::string, PaintedImage::Painter> painters;
    return painters;
}

void PaintedImage::Register(const std::string& name, Painter painter) { GetPainters()[name] = std::move(painter); }

void PaintedImage::Show(Image& image, const std::string& painting) {
    SceneObject& object = image.GetObject();
    if (painting.empty() && !object.GetComponent<PaintedImage>()) {
        return;
    }
    const bool wasActive = object.IsActiveSelf();
    object.SetActive(false); // until it knows its painting
    PaintedImage& painted = object.GetOrAddComponent<PaintedImage>();
    painted.painting = painting;
    painted._sheet = nullptr;
    painted.SetEnabled(!painting.empty());
    image.SetEnabled(true);
    object.SetActive(wasActive);
}

void PaintedImage::WhenEnabled() {
    if (_sheet) {
        return;
    }
    static std::map<std::string, std::weak_ptr<Sheet>> sheets;
    std::weak_ptr<Sheet>& known = sheets[painting];
    _sheet = known.lock();
    if (!_sheet) {
        known = _sheet = std::make_shared<Sheet>();
        _sheet->work = BeginInBackground([painter = GetPainters().at(painting)] {
            return Texture::FromPicture(painter().ToPicture(), {.wrap = TextureWrap::Clamp});
        });
    }
    GetComponent<Image>()->SetEnabled(false); // a white box until then
}

void PaintedImage::EachFrame() {
    if (!_sheet->IsDone(painting)) {
        return;
    }
    GetComponent<Image>()->SetSprite(_sheet->sprite.get());
    GetComponent<Image>()->SetEnabled(true);
    SetEnabled(false); // the rest is the image's
}

Image& AddPainted(SceneObject& parent, const std::string& name, PaintedImage::Painter painter, Vector2 size) {
    PaintedImage::Register(name, std::move(painter));
    Image& image = parent.AddChild(name).AddComponent<Image>();
    image.takesPointers = false;
    image.GetComponent<RectTransform>()->SetSize(size);
    PaintedImage::Show(image, name);
    return image;
}

} // namespace ui
