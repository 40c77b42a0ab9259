/*
 * Gives components the listeners that the channel rows ask for, whenever a scene or a template has
 * been built. Connect walks a tree, looks up the rows for each component's type, and makes the
 * connections in the order of the rows. The table of rows is shared by all calls and remembers its
 * answers by type.
 */
#include "game/foundation/events/ChannelListeners.h"

#include "engine/scene/Scene.h"

#include <algorithm>
#include <optional>

using namespace engine;

namespace foundation {

namespace {

struct Table {
    std::vector<ChannelRow> rows;
    // No value means not yet worked out; an empty list means that no row fits the type.
    std::vector<std::optional<std::vector<int>>> rowsOfTypes; // by the type's index, worked out at first need
};

Table& GetTable() {
    static Table table;
    return table;
}

const std::vector<int>& GetRowsFor(const Component& component) {
    Table& table = GetTable();
    const std::size_t type = component.GetType().index;
    if (type >= table.rowsOfTypes.size()) {
        table.rowsOfTypes.resize(type + 64);
    }
    std::optional<std::vector<int>>& rows = table.rowsOfTypes[type];
    if (!rows) {
        rows.emplace();
        for (int row = 0; row < std::ssize(table.rows); ++row) {
            // One component answers for its whole type, so the rows are tested once for each type.
            if (table.rows[row].hasMethod(component)) {
                rows->push_back(row);
            }
        }
    }
    return *rows;
}

} // namespace

void ChannelListeners::ConnectWhatIsBuilt(std::vector<ChannelRow> rows) {
    // The remembered answers are indices into the old rows and have to go with them.
    GetTable() = {.rows = std::move(rows), .rowsOfTypes = {}};
    static bool isWatching = false;
    // A later call replaces the rows but doesn't subscribe again, which would connect everything
    // twice.
    if (std::exchange(isWatching, true)) {
        return;
    }
    Resources::OnTemplateBuilt.Add(&Connect);
    Scenes::OnBuilt.Add([](Scene& scene) {
        for (SceneObject* root : scene.GetRootObjects()) {
            Connect(*root);
        }
    });
}

const std::vector<ChannelRow>& ChannelListeners::GetRows() { return GetTable().rows; }

void ChannelListeners::Connect(SceneObject& root) {
    struct Wire {
        int row;
        Component* component;
    };

    // Collected first and connected afterwards, because connecting can add listeners to the very
    // objects whose components are being walked.
    std::vector<Wire> wires;
    root.VisitTree(true, [&wires](const SceneObject& object) { // thousands of them while the player drives
        for (const std::unique_ptr<Component>& component : object.GetAllComponents()) {
            for (const int row : GetRowsFor(*component)) {
                wires.push_back({row, component.get()});
            }
        }
        return true;
    });
    // Wires of rows 2, 0, 2 become 0, 2, 2; being stable, the sort keeps components of the same
    // row in the order of the walk.
    std::ranges::stable_sort(wires, {}, &Wire::row);
    for (const Wire& wire : wires) {
        const ChannelRow& row = GetTable().rows[wire.row];
        row.connect(*wire.component, row.channel);
    }
}

} // namespace foundation
