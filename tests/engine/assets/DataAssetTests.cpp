/*
 * Writes small JSON files into a content folder of its own and loads them as data assets, to check
 * how they are read, linked and refused. The environment variable set before each test leads the
 * loader to that folder, so it has to be set before the first Load. Two classes named Line in
 * different namespaces show how type names are kept apart.
 */
#include "engine/assets/DataAsset.h"
#include "engine/assets/FullTypeName.h"
#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace engine;

namespace data_asset_tests {

struct Stop {
    std::string name;
    int minutes = 0;
    RECORD(Stop, name, minutes)
};

class Line : public DataAsset {
    DATA_ASSET(Line, DataAsset)

public:
    std::vector<Stop> stops;
    Ref<Line> back;
    FIELDS(stops, back)
};

DATA_ASSET_CODE(Line)

namespace ferry {

class Line : public DataAsset {
    DATA_ASSET(Line, DataAsset)

public:
    int boats = 0;
    FIELDS(boats)
};

DATA_ASSET_CODE_AS(Line, "ferry.Line")

} // namespace ferry

class DataAssets : public testing::Test {
protected:
    void SetUp() override { setenv("BUSGAME_CONTENT", folder.c_str(), 1); }
    void TearDown() override { unsetenv("BUSGAME_CONTENT"); }

    // Takes the path as Load does, without the ending. A failed ASSERT_TRUE leaves only this
    // function, so the test itself goes on after it.
    void Write(const std::string& path, std::string_view text) const {
        std::string error;
        ASSERT_TRUE(Files::WriteSafely(folder / (path + ".json"), text, error)) << error;
    }

    const std::filesystem::path folder = Files::GetDataFolder() / "content";
};

TEST_F(DataAssets, AreReadOnceAndFindEachOther) {
    Write("Lines/Out", R"({"type": "Line", "stops": [{"name": "Salem", "minutes": 20}], "back": "Lines/Home"})");
    Write("Lines/Home", R"({"type": "Line", "back": "Lines/Out"})");
    const Ref<Line> out = Resources::Load<Line>("Lines/Out");
    ASSERT_TRUE(out);
    EXPECT_EQ(out->stops.at(0).minutes, 20);
    // The two files name each other. Loading must hand out the asset already begun, or it would
    // never end, and the way there and back leads to the same object.
    EXPECT_EQ(out->back->back, out);
    EXPECT_EQ(out->back->GetName(), "Home");
    EXPECT_FALSE(Resources::Load<Line>("Lines/Nowhere")); // missing is no error
}

TEST_F(DataAssets, OfTwoClassesWithOneNameOneHasItsFullName) {
    Write("Lines/River", R"({"type": "ferry.Line", "boats": 2})");
    ASSERT_TRUE(Resources::Load<ferry::Line>("Lines/River"));
    EXPECT_EQ(Resources::Load<ferry::Line>("Lines/River")->boats, 2);
    TypeInfo second = Access::MakeTypeInfo<ferry::Line>("Line");
    // The short name is taken already; the refused registration must leave the first owner in its
    // place.
    EXPECT_THROW(TypeInfo::Register(second), std::logic_error);
    EXPECT_EQ(TypeInfo::Find("Line"), &Line::GetStaticType());
}

TEST_F(DataAssets, AreRefusedWithFileFieldAndReason) {
    const struct {
        const char* text;
        const char* reason;
    } cases[] = {
        {R"({"type": "Lyne"})", "type: there is no data asset \"Lyne\""},
        {R"({"type": "Line", "stop": []})", "stop: there is no such field"},
        {R"({"type": "Line", "stops": [{}, {"nmae": "Erode"}]})", "stops[1].nmae: there is no such field"},
        {R"({"type": "Line", "stops": [{"minutes": "long"}]})", "stops[0].minutes: "},
        {R"({"type": "Line", "back": "Lines/Lost"})", "back: there is no resource \"Lines/Lost\""},
        {R"({"type": "Line", )", ""},
    };
    int number = 0;
    for (const auto& [text, reason] : cases) {
        // A new path for each case, so that no earlier result can answer for it.
        const std::string path = "Broken/" + std::to_string(++number);
        Write(path, text);
        const LogRecorder log;
        EXPECT_FALSE(Resources::Load<Line>(path)) << text;
        // The last reason is empty and the one for minutes stops after the colon, so only the file
        // and the field are fixed there, not the wording that follows.
        EXPECT_TRUE(log.Contains("content/" + path + ".json was refused: " + reason)) << text;
    }
}

} // namespace data_asset_tests
