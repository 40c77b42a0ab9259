#include "engine/assets/DataAsset.h"
#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/maths/Color.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

namespace json_tests {

GAME_ENUM(Class, int, City, Coach = 4)

class Timetable : public DataAsset {
    DATA_ASSET(Timetable, DataAsset)
};
DATA_ASSET_CODE(Timetable)

struct Stop {
    int id = 7;
    std::string name = "stand";
    RECORD(Stop, id, name)
};

struct Route {
    bool isOpen = false;
    std::uint8_t lanes = 2;
    double length = 1.5;
    Class kind = Class::City;
    std::vector<Stop> stops;
    std::optional<int> toll;
    std::shared_ptr<Stop> depot;
    std::map<std::string, float> prices;
    std::map<int, Stop> byId;
    std::array<int, 2> hours{6, 22};
    float longestWait = std::numeric_limits<float>::infinity();
    Color color;
    Ref<Timetable> timetable;
    RECORD(Route, isOpen, lanes, length, kind, stops, toll, depot, prices, byId, hours, longestWait, color, timetable)
};

TEST(Json, KeepsOrderAndKinds) {
    const std::string text = R"({"b":1,"a":1.0,"list":[true,null,"\u0930\ud83d\ude00\n"],"big":9223372036854775807})";
    Json json;
    std::string error;
    ASSERT_TRUE(Json::TryParse(text, json, error)) << error;
    EXPECT_TRUE(json["b"].IsInteger());
    EXPECT_FALSE(json["a"].IsInteger());
    EXPECT_EQ(json["list"].AsList()[2].AsText(), "र😀\n");
    EXPECT_EQ(json.Print(), "{\"b\":1,\"a\":1.0,\"list\":[true,null,\"र😀\\n\"],\"big\":9223372036854775807}");
    ASSERT_TRUE(Json::TryParse(R"({"a":1,"c":0,"b":2,"a":3,"c":4,"a":5})", json, error));
    EXPECT_EQ(json.Print(), R"({"b":2,"c":4,"a":5})");
    EXPECT_EQ(Json(0.1f).Print(), "0.1");
}

TEST(Json, RefusesWhatIsBrokenAndSaysWhere) {
    const struct {
        std::string text;
        const char* error;
    } cases[] = {
        {"", "line 1, column 1: a value"},
        {"{\"a\":1,\n  b}", "line 2, column 3: a member's name"},
        {"[1 2]", "line 1, column 4"},
        {"[1]x", "behind the end"},
        {"\"\x01\"", "control character"},
        {"\"abc", "no end"},
        {"[1,]", "a value"},
        {"\"\\q\"", "unknown escape"},
        {std::string(500, '['), "too deeply"},
        {"{\"a\":}", "a value"},
        {"nul", "a value"},
        {"1.2.3", "a value"},
        {"012", "a value"},
        {"-", "a value"},
        {"1e999", "out of range"},
        {"[\"बस\" 1]", "column 7"},
    };
    for (const auto& [text, expected] : cases) {
        Json json;
        std::string error;
        EXPECT_FALSE(Json::TryParse(text, json, error)) << text;
        EXPECT_NE(error.find(expected), std::string::npos) << text << ": " << error;
    }
}

TEST(RecordJson, GoesBothWays) {
    Route route;
    route.isOpen = true;
    route.kind = Class::Coach;
    route.stops = {{1, "a"}, {2, "b"}};
    route.toll = -40;
    route.depot = std::make_shared<Stop>();
    route.prices = {{"day", 0.1f}};
    route.byId = {{5, {5, "five"}}};
    Resources::Register("Json/Timetable", [] { return std::make_unique<Timetable>(); });
    route.timetable = Resources::Load<Timetable>("Json/Timetable");
    const std::string text = ToJson(route).Print();
    EXPECT_NE(text.find("\"kind\":4"), std::string::npos);
    Json json;
    std::string error;
    ASSERT_TRUE(Json::TryParse(text, json, error));
    Route read;
    ASSERT_TRUE(FromJson(json, read, error)) << error;
    EXPECT_EQ(ToJson(read).Print(), text);
    EXPECT_TRUE(read.timetable && read.timetable == route.timetable);
}

TEST(RecordJson, KeepsDefaultsAndNamesTheWrongField) {
    const auto read = [](const char* text, Route& route) {
        Json json;
        std::string error;
        EXPECT_TRUE(Json::TryParse(text, json, error));
        return FromJson(json, route, error) ? "" : error;
    };
    Route route;
    EXPECT_EQ(read(R"({"kind":"Coach","stops":[{"id":1}],"newer":true,"length":2})", route), "");
    EXPECT_EQ(route.kind, Class::Coach);
    EXPECT_EQ(route.stops[0].name, "stand");
    EXPECT_EQ(route.length, 2.0);
    EXPECT_EQ(read(R"({"stops":[{},{"name":3}]})", route), "stops[1].name: a text was expected");
    EXPECT_EQ(route.longestWait, std::numeric_limits<float>::infinity());
    EXPECT_EQ(read(R"({"color":"#FF8000","byId":{"3":{"id":3}},"longestWait":"-Infinity"})", route), "");
    EXPECT_EQ(route.color.ToHtmlRgb(), "FF8000");
    EXPECT_EQ(route.byId.at(3).id, 3);
    EXPECT_EQ(read(R"({"byId":{"x":{}}})", route), "byId[\"x\"]: a whole number was expected");
    EXPECT_EQ(read(R"({"color":"blueish"})", route), "color: \"blueish\" is no Color");
    EXPECT_EQ(read(R"({"timetable":"Json/None"})", route), "timetable: there is no resource \"Json/None\"");
    const std::string longPath(5000, 'x');
    EXPECT_NE(read(("{\"timetable\":\"" + longPath + "\"}").c_str(), route), "");
    EXPECT_EQ(read(R"({"lanes":1.5})", route), "lanes: a whole number was expected");
    EXPECT_EQ(read(R"({"lanes":300})", route), "lanes: the number is out of range");
    EXPECT_EQ(read(R"({"kind":"Tram"})", route), "kind: \"Tram\" is no Class (City, Coach)");
    EXPECT_EQ(read(R"({"hours":[1]})", route), "hours: 2 items were expected");
}

} // namespace json_tests
