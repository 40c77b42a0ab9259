#include "game/world/roads/SpawnNodeItem.h"

namespace world {

COMPONENT_CODE(SpawnNodeItem)

engine::Ref<NodeItem> SpawnNodeItem::GetNodeItem() {
    if (!_nodeItem) {
        _nodeItem = GetComponent<NodeItem>();
    }
    return _nodeItem;
}

} // namespace world
