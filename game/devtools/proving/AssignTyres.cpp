/*
 * Swaps the tyres of the listed wheels for copies of the chosen ones, wheel by wheel at the same
 * index. Check comes first in both ways of doing it, so unfit lists throw before anything is
 * touched. What was made is kept in tyreInstances for ClearTyreInstances.
 */
#include "game/devtools/proving/AssignTyres.h"

#include <stdexcept>
#include <utility>

using namespace engine;

namespace devtools {

COMPONENT_CODE(AssignTyres)

void AssignTyres::Check() const {
    bool isComplete = wheelsParent.size() == tyreObject.size();
    for (std::size_t i = 0; isComplete && i < wheelsParent.size(); ++i) {
        isComplete = wheelsParent[i] && tyreObject[i] && wheelsParent[i]->GetChildCount() > 0;
    }
    if (!isComplete) {
        throw std::invalid_argument("each wheel needs a tyre on it and a new one");
    }
}

void AssignTyres::ClearTyreInstances() {
    for (const Ref<SceneObject>& made : std::exchange(tyreInstances, {})) {
        if (made) {
            made->DestroyNow();
        }
    }
}

void AssignTyres::AssignTyresToWheels() {
    Check();
    const std::vector<Ref<SceneObject>> before = std::exchange(tyreInstances, {});
    for (std::size_t i = 0; i < wheelsParent.size(); ++i) {
        SceneObject& old = wheelsParent[i]->GetChild(0);
        SceneObject& tyre = Instantiate(*tyreObject[i], &*wheelsParent[i]);
        tyre.SetPosition(tyreObject[i]->GetPosition());
        tyre.SetName(old.GetName());
        old.DestroyNow();
        // Keeps the tyre as child 0, where the next run looks for the one to replace.
        tyre.SetAsFirstSibling();
        tyreInstances.push_back(&tyre);
    }
    for (const Ref<SceneObject>& made : before) {
        // Tyres of the last run that were still first children went in the loop above, so their
        // references are empty.
        if (made) {
            made->DestroyNow();
        }
    }
}

void AssignTyres::AssignTyresToWheelsWithNewParent() {
    Check();
    for (std::size_t i = 0; i < wheelsParent.size(); ++i) {
        SceneObject& wheel = *wheelsParent[i];
        SceneObject& holder =
            wheel.GetParent() ? wheel.GetParent()->AddChild(wheel.GetName()) : SceneObject::Create(wheel.GetName());
        holder.SetPosition(tyreObject[i]->GetPosition());
        SceneObject& tyre = Instantiate(*tyreObject[i], &holder);
        tyre.SetPosition(tyreObject[i]->GetPosition());
        tyre.SetName(wheel.GetChild(0).GetName());
        // The holder is noted, not the tyre: destroying it takes the tyre along.
        tyreInstances.push_back(&holder);
    }
    for (Ref<SceneObject>& wheel : wheelsParent) {
        wheel->DestroyNow();
    }
    wheelsParent.clear();
}

} // namespace devtools
