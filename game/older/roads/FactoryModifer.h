#pragma once
// FactoryModifer: dresses up the bus stands of a tile for one of the country's stands: with its colour, and with what
// its data says for each marked place. A mark on what is put there is dressed, too.
//
//   tile.AddComponent<FactoryModifer>().Initialize(stand);   // a career::FactoryItemSO
//
// Stands get their marks from AddMarks: a banner at each end of the platform.

#include "engine/render/MeshRenderer.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/tiles/TilePlan.h"

#include <string>
#include <vector>

namespace career {
class FactoryItemSO;
}

namespace older {

// GameObject: a template is put there. Texture: it shows a picture. Color: it takes the stand's colour.
GAME_ENUM(FactoryModifierType, int, GameObject, Texture, Color)
GAME_ENUM(FactoryModifierID, int, Logo, Banner)

struct FactoryModifierItem {
    std::string resourePath;
    FactoryModifierType factoryModifierType = FactoryModifierType::GameObject;
    FactoryModifierID factoryModifierID = FactoryModifierID::Logo;
    RECORD(FactoryModifierItem, resourePath, factoryModifierType, factoryModifierID)
};

struct FactoryModifierData {
    std::vector<FactoryModifierItem> factoryModifierItems;
    engine::Color color;
    RECORD(FactoryModifierData, factoryModifierItems, color)

    const FactoryModifierItem* TryGetFactoryModifier(FactoryModifierType type, FactoryModifierID id) const;
};

class FactoryModifierHolder : public engine::Component {
    COMPONENT(FactoryModifierHolder, Component)

public:
    FactoryModifierType factoryModifierType = FactoryModifierType::GameObject;
    FactoryModifierID factoryModifierID = FactoryModifierID::Logo;
    int index = 0; // of the material that takes the colour
    FIELDS(factoryModifierType, factoryModifierID, index)

    void Dress(const FactoryModifierData& data);

private:
    void LoadGameObjectOrSetTexture(const std::string& resourcePath, const FactoryModifierData& data);
};

class FactoryModifer : public engine::Component {
    COMPONENT(FactoryModifer, Component)

public:
    void Initialize(const career::FactoryItemSO& factory);

    // At all bus stands of a tile that was copied from its template.
    static void AddMarks(engine::SceneObject& tile, const world::TilePlan& plan);
    static void Register(); // the template of a banner
};

} // namespace older
