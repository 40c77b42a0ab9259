#include "engine/core/Pattern.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Pattern, FindsItsGroupAndGivesUpOnWhatWouldTakeForEver) {
    EXPECT_EQ(Pattern("Adreno\\D*(\\d{3})").FindGroup("Adreno (TM) 740"), "740");
    EXPECT_EQ(Pattern("mali-[gt]", true).FindGroup("ARM Mali-G72"), "Mali-G");
    EXPECT_FALSE(Pattern("mali").IsIn("ARM Mali-G72"));
    const Pattern broken("(TM");
    EXPECT_FALSE(broken.IsValid());
    EXPECT_FALSE(broken.IsIn("(TM"));
    EXPECT_FALSE(Pattern("^(a+)+$").IsIn(std::string(5000, 'a') + "b")) << "from afar, it would hold up the start";
}

} // namespace engine
