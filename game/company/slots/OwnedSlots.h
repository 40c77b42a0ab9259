#pragma once
// OwnedSlots: the room that a player has for buses, or for drivers, as its record keeps it. What he bought on two
// devices adds up, and nothing counts twice. Slots that skills give aren't kept at all: they follow from the skills
// that he has, of the kind that each operation is told.

#include "game/foundation/saving/SaveRecord.h"

#include <string>
#include <vector>

namespace career {
enum class TypeOfSkillTree : int;
}

namespace company {

struct OwnedSlots {
    static constexpr std::int32_t most = 20; // of each origin: screens show a row for each

    std::int32_t first = 0;               // those without an id, which are the same on all of his devices
    std::vector<std::string> bought = {}; // their ids
    std::vector<std::string> given = {};  // the same of those that took none of what is for sale
    RECORD(OwnedSlots, first, bought, given)

    void Check(foundation::RecordCheck& check);
    // The one number in which older versions counted all of them. It is 0 afterwards.
    void TakeOver(foundation::RecordCheck& check, std::string_view field, std::int32_t& sum,
                  career::TypeOfSkillTree skill);

    int CountBought() const { return first + static_cast<int>(bought.size()); } // which says what the next one costs
    int Count(career::TypeOfSkillTree skill) const;                             // whatever they came from

    void Buy();
    void Give();
    void HaveAtLeast(int count, career::TypeOfSkillTree skill);
    void Merge(const OwnedSlots& other); // those of another device
};

} // namespace company
