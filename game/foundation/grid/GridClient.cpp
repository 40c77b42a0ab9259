/*
 * Computes the client's world box.
 */
#include "game/foundation/grid/GridClient.h"

namespace foundation {

using engine::Vector3;

COMPONENT_CODE(GridClient)

void GridClient::UpdateClient() {
    const Vector3 position = GetObject().GetPosition();
    // Min and Max order the corners even for a negative extent: position 5 with extent -2 gives 3
    // to 7.
    _min = Min(position - extents, position + extents);
    _max = Max(position - extents, position + extents);
}

void GridClient::CopyDetails(const GridClient& other) {
    extents = other.extents;
    searchMin = other.searchMin;
    searchMax = other.searchMax;
}

} // namespace foundation
