#include "game/devtools/proving/TreeGendrator.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/ReadNumber.h"
#include "game/ui/Theme.h"
#include "game/world/tiles/dressing/DressingModels.h"

#include <algorithm>

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(TreeGendrator)

TreeGendrator& TreeGendrator::Add(SceneObject& screen) {
    SceneObject& paper = AddPanel(screen, "Trees", PanelKind::Card).GetObject();
    paper.GetComponent<RectTransform>()->Place({0, 0.5f}, {260, 0}, {460, 560});
    LinearLayout& column = paper.AddComponent<LinearLayout>();
    column.padding = {30, 30, 30, 30};
    column.spacing = 12;
    auto& tool = paper.AddComponent<TreeGendrator>();
    tool.Trees1 = {"Trees/Mango", "Trees/Rain", "Trees/Flame"};
    tool.Trees2 = {"Trees/Coconut", "Trees/Areca"};
    tool.AllTrees = &SceneObject::Create("All Trees");
    AddHeading(paper, "Trees");
    tool.TreesCountInputField = &AddInputField(paper, "How many?");
    AddButton(paper, "Plant broad ones", ButtonKind::Good).OnClicked.Add(&tool, &TreeGendrator::SpawnTrees1);
    AddButton(paper, "Plant palms", ButtonKind::Good).OnClicked.Add(&tool, &TreeGendrator::SpawnTrees2);
    LinearLayout& row = AddRow(paper, smallGap);
    AddButton(row.GetObject(), "Hide", ButtonKind::Quiet).OnClicked.Add(&tool, &TreeGendrator::TreeTurnOff);
    AddButton(row.GetObject(), "Show", ButtonKind::Quiet).OnClicked.Add(&tool, &TreeGendrator::TreeTurnOn);
    AddButton(paper, "Clear", ButtonKind::Quiet).OnClicked.Add(&tool, &TreeGendrator::ClearSpawnedTrees);
    return tool;
}

void TreeGendrator::Spawn(const std::vector<std::string>& models) {
    const std::string& text = TreesCountInputField->GetText();
    const std::optional<int> wanted = ParseNumber<int>(text);
    if (!wanted) {
        Log::Warning("Attempted conversion of " + text + " failed");
        return;
    }
    const int count = std::clamp(*wanted, 0, mostTrees);
    Log::Info(Format("{0} trees", count));
    ClearSpawnedTrees();
    Random& random = Random::Shared();
    for (int i = 0; i < count; ++i) {
        const auto model = static_cast<std::size_t>(random.Range(0, static_cast<int>(models.size())));
        const auto& sorts = world::DressingModels::Get().Find(models[model]);
        const world::ModelAsset& tree = sorts[static_cast<std::size_t>(i) % sorts.size()];
        const Vector3 place{static_cast<float>(random.Range(70, 440)), 0, static_cast<float>(random.Range(46, 338))};
        SpawnedTrees.emplace_back(&tree.Place(*AllTrees, place, Quaternion::Identity()));
    }
}

void TreeGendrator::ClearSpawnedTrees() {
    for (const Ref<SceneObject>& tree : SpawnedTrees) {
        if (tree) {
            tree->Destroy();
        }
    }
    SpawnedTrees.clear();
}

// They go with the panel.
void TreeGendrator::WhenDestroyed() {
    if (AllTrees) {
        AllTrees->Destroy();
    }
}

} // namespace devtools
