#include "game/menus/jobs/CompanySign.h"

using namespace engine;

namespace menus {

Image& AddCompanySign(SceneObject& parent, Ref<Sprite> picture, Color paint, float size) {
    Image& patch = parent.AddChild("Company").AddComponent<Image>();
    patch.takesPointers = false;
    patch.box.radius = size / 2;
    patch.SetColor(paint);
    patch.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {size, size});
    Image& logo = patch.GetObject().AddChild("Logo").AddComponent<Image>();
    logo.takesPointers = false;
    logo.SetSprite(picture);
    logo.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {size * 0.62f, size * 0.62f});
    return patch;
}

} // namespace menus
