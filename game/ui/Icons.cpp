#include "game/ui/Icons.h"

#include "engine/assets/Resources.h"
#include "game/ui/icons/IconDrawings.h"

namespace ui {

using namespace engine;

namespace {

std::string GetPath(Icon icon) { return "UI/Icons/" + std::string(ToText(icon)); }

} // namespace

Ref<Sprite> GetIcon(Icon icon) { return Resources::Load<Sprite>(GetPath(icon)); }

void RegisterIcons() {
    SpriteSet& set = CreateAsset<SpriteSet>("Icons");
    for (const auto drawIcons : {DrawRewardIcons, DrawScreenIcons, DrawActionIcons, DrawDrivingIcons}) {
        for (auto& [icon, shapes] : drawIcons()) {
            Resources::Register(GetPath(icon), [name = std::string(ToText(icon)), shapes] {
                return std::make_unique<Sprite>(name, shapes);
            });
            set.sprites.push_back(GetIcon(icon));
        }
    }
    SpriteSet::common = &set;
}

} // namespace ui
