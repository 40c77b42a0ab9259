#include "game/people/street/PedActionTable.h"

#include <stdexcept>

namespace people {

using engine::Ref;
using foundation::Consideration;
using foundation::Gate;
using foundation::UtilityActionDefinition;

DATA_ASSET_CODE(PedActionTable)

namespace {

Ref<Consideration> MakeConsideration(std::string name, Gate gate) {
    const bool isOpposite = name.starts_with("!");
    if (isOpposite) {
        name.erase(0, 1);
    }
    const engine::TypeInfo* type = engine::TypeInfo::Find(name);
    if (!type || !type->IsA(Consideration::GetStaticType()) || !type->create) {
        throw std::invalid_argument("actions: there is no consideration \"" + name + "\"");
    }
    auto& made = static_cast<Consideration&>(engine::CreateAsset(*type, name));
    made.gate = gate;
    made.invert = isOpposite;
    return &made;
}

} // namespace

void PedActionTable::WhenLoaded() {
    for (const Row& row : actions) {
        auto& definition = engine::CreateAsset<UtilityActionDefinition>(row.id);
        definition.actionId = row.id;
        definition.baseUtility = row.base;
        definition.cooldown = row.cooldown;
        definition.minimumUtility = row.least;
        definition.hardGatesContributeToAverage = false;
        for (const std::string& name : row.needs) {
            definition.preConsiderations.push_back(MakeConsideration(name, Gate::Hard));
        }
        for (const std::string& name : row.wishes) {
            definition.preConsiderations.push_back(MakeConsideration(name, Gate::Soft));
        }
        _definitions[row.id] = &definition;
    }
}

Ref<UtilityActionDefinition> PedActionTable::Find(const std::string& actionId) const {
    const auto found = _definitions.find(actionId);
    return found == _definitions.end() ? nullptr : found->second;
}

} // namespace people
