#include "game/company/slots/OwnedSlots.h"

#include "engine/core/Text.h"
#include "game/career/skills/SkillTree.h"
#include "game/foundation/helpers/CollectionExtension.h"

#include <algorithm>

using career::TypeOfSkillTree;
using foundation::CollectionExtension;
using foundation::RecordCheck;
using Ids = std::vector<std::string>;

namespace company {

static void CheckIds(RecordCheck& check, std::string_view field, Ids& ids) {
    if (ids.size() > OwnedSlots::most) {
        check.Report(field, std::to_string(ids.size()), std::to_string(OwnedSlots::most));
        ids.resize(OwnedSlots::most);
    }
}

void OwnedSlots::Check(RecordCheck& check) {
    check.Range("first", first, 0, most);
    CheckIds(check, "bought", bought);
    CheckIds(check, "given", given);
}

void OwnedSlots::TakeOver(RecordCheck& check, std::string_view field, std::int32_t& sum, TypeOfSkillTree skill) {
    if (sum == 0) {
        return;
    }
    HaveAtLeast(std::min(sum, most), skill);
    check.Report(field, std::to_string(sum) + " with those of skills", std::to_string(CountBought()) + " without them");
    sum = 0;
}

int OwnedSlots::Count(TypeOfSkillTree skill) const {
    return CountBought() + static_cast<int>(given.size()) + career::SkillTreeInfoSO::Get().GetUnlockedCountOf(skill);
}

void OwnedSlots::Buy() { bought.push_back(engine::NewGuid()); }

void OwnedSlots::Give() { given.push_back(engine::NewGuid()); }

void OwnedSlots::HaveAtLeast(int count, TypeOfSkillTree skill) { first += std::max(count - Count(skill), 0); }

void OwnedSlots::Merge(const OwnedSlots& other) {
    first = std::max(first, other.first);
    CollectionExtension::AddMissing(bought, other.bought);
    CollectionExtension::AddMissing(given, other.given);
}

} // namespace company
