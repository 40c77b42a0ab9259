#pragma once
// PedActionTable: what each action of pedestrians is worth, and when it can't be done at all.

#include "game/foundation/ai/UtilityActionDefinition.h"

#include <map>
#include <string>
#include <vector>

namespace people {

class PedActionTable : public engine::DataAsset {
    DATA_ASSET(PedActionTable, DataAsset)

public:
    struct Row {
        std::string id;
        float base = 0.0f;
        float cooldown = 0.25f; // seconds
        float least = 0.0f;     // what is worth less isn't done
        // Names of considerations; with a "!" in front their opposite counts.
        std::vector<std::string> needs;  // each of these
        std::vector<std::string> wishes; // the more of them, the better
        RECORD(Row, id, base, cooldown, least, needs, wishes)
    };

    std::vector<Row> actions;
    FIELDS(actions)

    // None for an id that has no row.
    engine::Ref<foundation::UtilityActionDefinition> Find(const std::string& actionId) const;

private:
    void WhenLoaded() override;

    std::map<std::string, engine::Ref<foundation::UtilityActionDefinition>> _definitions;
};

} // namespace people
