#pragma once
// TreeGendrator: a panel that plants as many trees as one types on the proving ground, to see what they cost: broad
// ones or palms, beside the road ahead.

#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"

#include <string>
#include <vector>

namespace devtools {

class TreeGendrator : public engine::Component {
    COMPONENT(TreeGendrator, Component)

public:
    static constexpr int mostTrees = 5000;

    static TreeGendrator& Add(engine::SceneObject& screen);

    std::vector<std::string> Trees1, Trees2; // models, as "Trees/Mango"
    engine::Ref<engine::InputField> TreesCountInputField;
    engine::Ref<engine::SceneObject> AllTrees; // above all that stand there
    FIELDS(Trees1, Trees2, TreesCountInputField, AllTrees)

    // In place of those that stood there. What is no number changes nothing.
    void SpawnTrees1() { Spawn(Trees1); }
    void SpawnTrees2() { Spawn(Trees2); }
    void ClearSpawnedTrees();
    void TreeTurnOn() { AllTrees->SetActive(true); }
    void TreeTurnOff() { AllTrees->SetActive(false); }
    int GetTreesCount() const { return static_cast<int>(SpawnedTrees.size()); }

private:
    void WhenDestroyed();
    void Spawn(const std::vector<std::string>& models);

    std::vector<engine::Ref<engine::SceneObject>> SpawnedTrees;
};

} // namespace devtools
