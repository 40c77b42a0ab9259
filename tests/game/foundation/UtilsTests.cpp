#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/Utils.h"
#include "game/foundation/helpers/ZelCommonFunctions.h"

#include <gmock/gmock.h>

using namespace engine;
using foundation::CashFormatUtility;
using foundation::MinMax;
using foundation::ScreenSide;
using foundation::Utils;
using testing::ElementsAre;
using testing::FloatNear;
using testing::UnorderedElementsAre;

namespace utils_tests {

class UtilsTest : public testing::Test {
protected:
    UtilsTest() { World::Clear(); }
};

TEST_F(UtilsTest, WritesShortTexts) {
    const std::pair<double, const char*> durations[] = {{-5, "0"},     {0.4, "0"},      {59, "59s"},
                                                        {60, "1m"},    {3600, "1h"},    {3725, "1h 2m 5s"},
                                                        {86400, "1d"}, {90000, "1d 1h"}};
    for (const auto& [seconds, text] : durations) {
        EXPECT_EQ(Utils::TimeFormat(seconds), text);
    }
    const std::pair<int, const char*> counts[] = {
        {9999, "9999"}, {10000, "10K"}, {999999, "999K"}, {1000000, "10L"}, {12345678, "123L"}};
    for (const auto& [count, text] : counts) {
        EXPECT_EQ(Utils::CurrencyFormat(count), text);
    }
    EXPECT_EQ(CashFormatUtility::ToCashFormat(1234567), "12,34,567");
    EXPECT_EQ(CashFormatUtility::ToCashFormat(-50000.5f), "-50,001");
    EXPECT_EQ(Utils::ColorText("Full", true, "red", "green"), "<color=red>Full</color>");
    EXPECT_EQ(Utils::EscapeURL("a+b c/é~"), "a%2Bb%20c%2F%C3%A9~");
    EXPECT_EQ(Utils::RandomString(40).size(), 32u);
    EXPECT_EQ(Utils::RandomString(8).size(), 8u);
}

TEST_F(UtilsTest, WorksWithNumbersAndPoints) {
    EXPECT_EQ(Utils::RemapInt(1, 0, 2, 0, -5), -2);
    EXPECT_EQ(Utils::GetPercentage(5, 0), 0.0);
    EXPECT_EQ(Utils::FindClosestIndex(std::vector<float>{1, 4, 6}, 5), 1);
    EXPECT_THROW(Utils::FindClosestIndex({}, 5), std::out_of_range);
    EXPECT_THAT(Utils::Random(MinMax<float>{2, 3}), FloatNear(2.5f, 0.5f));

    const std::vector<Vector3> points{{9, 0, 0}, {3, 0, 0}, {-3, 0, 0}};
    EXPECT_EQ(Utils::GetClosestIndex({}, points), 1);
    EXPECT_EQ(Utils::GetClosestIndex({}, {}), -1);
    EXPECT_EQ(Utils::FindCenterPoint(points), (Vector3{3, 0, 0}));
    EXPECT_EQ(Utils::InverseLerp({}, {4, 0, 0}, {1, 7, 0}), 0.25f);
    for (int i = 0; i < 100; ++i) {
        const Vector3 point = Utils::GetRandomPointInWorld({100, 0, 0}, 10, 4, 2);
        EXPECT_THAT(std::abs(point.x - 100), FloatNear(7, 3));
        EXPECT_THAT(std::abs(point.z), FloatNear(7, 3));
        EXPECT_EQ(point.y, 2);
    }
    EXPECT_THROW(Utils::GetRandomPointInWorld({}, 3, 4, 0), std::invalid_argument);
}

TEST_F(UtilsTest, FindsPlacesOnTheScreen) {
    Window::SetSize(1920, 1080);
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    auto& border = canvas.AddChild("Border").AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, {400, 200});
    auto& card = border.GetObject().AddChild("Card").AddComponent<RectTransform>();
    card.Place({0.5f, 0.5f}, {300, -20}, {100, 50});
    World::Step();
    EXPECT_EQ(Utils::GetScreenSideX(card), ScreenSide::Right);
    EXPECT_EQ(Utils::GetScreenSideY(card), ScreenSide::Bottom);
    EXPECT_EQ(Utils::GetScreenSideX(border), ScreenSide::Left);
    EXPECT_LT(Distance(Utils::GetScreenPositionRect(card), {1260, 520}), 0.01f);
    EXPECT_EQ(Utils::GetBoundaryPositionForRect(border, card), (Vector2{150, -20}));
    EXPECT_TRUE(Utils::IsWithinScreenBounds({1920, 0}));
    EXPECT_FALSE(Utils::IsWithinScreenBounds({1921, 0}));
}

TEST_F(UtilsTest, MovesPointsAcrossThePicture) {
    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetPose({1, 2, 3}, Quaternion::Euler(10, 30, 0));
    auto& camera = eye.AddComponent<Camera>();
    const Vector3 point = eye.TransformPoint({1, 1, 20});
    const Vector3 moved = Utils::GetWorldPositionOffsetByScreenRelative(&camera, point, {0.1f, -0.2f});
    const Vector3 way = camera.WorldToViewport(moved) - camera.WorldToViewport(point);
    EXPECT_NEAR(way.x, 0.1f, 1e-4f);
    EXPECT_NEAR(way.y, -0.2f, 1e-4f);
    EXPECT_NEAR(way.z, 0.0f, 1e-3f);
    const Vector3 behind = eye.TransformPoint({0, 0, -5});
    EXPECT_EQ(Utils::GetWorldPositionOffsetByScreenRelative(&camera, behind, {1, 1}), behind);
}

TEST_F(UtilsTest, KnowsWhatShadersCallTheirLook) {
    using foundation::ZelCommonFunctions;
    const std::shared_ptr<Material> lit = Material::Create("lit");
    const std::shared_ptr<Material> flat = Material::Create("unlit");
    EXPECT_EQ(ZelCommonFunctions::GetColorKeywordName(flat), "_Color");
    EXPECT_EQ(ZelCommonFunctions::GetSmoothnessKeywordName(lit), "_Smoothness");
    EXPECT_EQ(ZelCommonFunctions::GetSmoothnessKeywordName(flat), "");
    LogRecorder log;
    EXPECT_EQ(ZelCommonFunctions::GetMetallicKeywordName(nullptr), "");
    EXPECT_TRUE(log.Contains("[ZelCommonFunctions/GetMetallicKeyword]: material is null"));
}

TEST_F(UtilsTest, DrawsFromAListWithoutEndlessTries) {
    const std::vector<int> list{1, 2, 3, 4};
    EXPECT_THAT(Utils::GetRandomItemsInList(list, 3, {2}, false), UnorderedElementsAre(1, 3, 4));
    EXPECT_THAT(Utils::GetRandomItemsInList(list, 4, {1, 2}, false), UnorderedElementsAre(3, 4));
    EXPECT_THAT(Utils::GetRandomItemsInList(list, 3, {1, 2, 3}, true), ElementsAre(4, 4, 4));
    LogRecorder log;
    EXPECT_TRUE(Utils::GetRandomItemsInList(list, 5, {}, true).empty());
    EXPECT_TRUE(log.Contains("List Count Less then _maxCount"));
}

TEST_F(UtilsTest, ScalesOneAfterTheOther) {
    std::vector<Ref<SceneObject>> cards;
    for (int i = 0; i < 4; ++i) {
        cards.emplace_back(&SceneObject::Create("Card"));
    }
    cards[2] = nullptr;
    double completedAt = 0.0;
    Utils::Scale(cards, 1.0f, Vector3::Zero(), [&] { completedAt = Time::GetNow(); });
    const auto hasBegun = [&](int i) { return cards[i]->GetLocalScale().x < 0.999f; };
    World::StepFor(0.3);
    EXPECT_TRUE(hasBegun(0) && !hasBegun(1));
    World::StepFor(0.5);
    EXPECT_TRUE(hasBegun(1) && !hasBegun(3));
    World::StepFor(0.25);
    EXPECT_EQ(cards[3]->GetLocalScale(), Vector3::Zero());
    EXPECT_NEAR(completedAt, 1.0, 0.03);
}

} // namespace utils_tests
