#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "game/ui/widgets/AnimatedBars.h"
#include "game/ui/widgets/SegmentBars.h"
#include "game/ui/widgets/Texts.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ui;

namespace {

class Bars : public testing::Test {
protected:
    Bars() {
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
    }

    ~Bars() override { World::Clear(); }

    template <class T>
    T& Add(const char* name = "Widget") {
        return canvas->AddChild(name).AddComponent<T>();
    }

    SceneObject* canvas;
};

} // namespace

TEST_F(Bars, RunToTheirNewAmount) {
    AnimatedFillBar& bar = Add<AnimatedFillBar>();
    const Image& image = *bar.GetComponent<Image>();
    bar.UpdateFillAmount(0.7f, 1.0f);
    World::StepFor(0.1);
    const float onTheWay = image.GetFillAmount();
    EXPECT_GT(onTheWay, 0.0f);
    EXPECT_FALSE(bar.IsFilled());
    World::StepFor(1.0);
    EXPECT_EQ(image.GetFillAmount(), 0.7f);
    EXPECT_TRUE(bar.IsFilled());

    bar.UpdateFillAmount(0.2f, 0.0f); // no time to get there
    World::StepFor(0.5);
    EXPECT_EQ(image.GetFillAmount(), 0.7f);
    EXPECT_FALSE(bar.IsFilled());

    AnimatedSlider& slider = Add<AnimatedSlider>();
    slider.animationDuration = 0.5f;
    slider.UpdateNormalizedUpgradeLevel(0.4f);
    AnimatedUIColoredFillBar& colored = Add<AnimatedUIColoredFillBar>();
    colored.UpdateNormalizedUpgradeLevel(1.0f);
    World::StepFor(1.1);
    EXPECT_EQ(slider.GetComponent<Slider>()->GetValue(), 0.4f);
    EXPECT_EQ(colored.GetComponent<UIColoredBar>()->GetFillAmount(), 1.0f);
}

// Each bar has a material of its own, also when it is a copy of another one.
TEST_F(Bars, TellTheirShaderHowFullTheyAre) {
    UIColoredBar& bar = Add<UIColoredBar>();
    bar.SetFillAmount(3.0f);
    UIColoredBar& copy = Instantiate(bar, canvas);
    copy.SetFillAmount(-1.0f);
    const auto getShown = [](const UIColoredBar& shown) {
        return shown.GetComponent<Image>()->material->values.GetFloat("_FillAmount");
    };
    EXPECT_FLOAT_EQ(getShown(bar), 0.87f);
    EXPECT_FLOAT_EQ(getShown(copy), 0.1f);
}

TEST_F(Bars, FillPieceByPiece) {
    MultiImageFillBar& bar = Add<MultiImageFillBar>();
    bar.SetFillAmount(0.5f); // nothing to fill yet
    Image& first = Add<Image>();
    Image& second = Add<Image>();
    bar.AddImage(&first);
    bar.AddImage(&second);
    bar.SetFillAmount(0.75f);
    EXPECT_FLOAT_EQ(first.GetFillAmount(), 1.0f);
    EXPECT_FLOAT_EQ(second.GetFillAmount(), 0.5f);
}

TEST_F(Bars, ShowOnePipForEachLevel) {
    Sprite selected("selected", std::vector<SpriteShape>());
    Sprite normal("normal", std::vector<SpriteShape>());
    LevelBarUI& levels = Add<LevelBarUI>();
    Image& sample = levels.GetObject().AddChild("Pip").AddComponent<Image>();
    levels._sampleBarImage = &sample;
    levels._selectedSprite = &selected;
    levels._normalSprite = &normal;
    levels.Initialize(3, 3);
    levels.Initialize(5, 2);
    World::Step();
    EXPECT_EQ(levels.GetObject().GetChildCount(), 6); // with the sample
    EXPECT_FALSE(sample.GetObject().IsActive());
    ASSERT_EQ(levels.GetBars().size(), 5u);
    for (std::size_t i = 0; i < 5; ++i) {
        EXPECT_EQ(levels.GetBars()[i]->GetSprite().Get(), i < 2 ? &selected : &normal) << i;
        EXPECT_TRUE(levels.GetBars()[i]->GetObject().IsActive());
    }
}

TEST_F(Bars, TextsShowTheirValue) {
    TwoDigitNumberText& number = Add<TwoDigitNumberText>();
    number._tensDigit = &Add<Label>();
    number._onesDigit = &Add<Label>();
    for (const auto& [value, tens, ones] :
         {std::tuple(7, "0", "7"), std::tuple(42, "4", "2"), std::tuple(123, "12", "3")}) {
        number.SetValue(value);
        EXPECT_EQ(number._tensDigit->GetText(), tens);
        EXPECT_EQ(number._onesDigit->GetText(), ones);
    }

    TimerText& timer = Add<TimerText>();
    for (const auto& [seconds, text] :
         {std::pair(0.4f, "0"), std::pair(59.0f, "59s"), std::pair(60.0f, "1m"), std::pair(3725.0f, "1h 2m 5s"),
          std::pair(3600.0f, "1h"), std::pair(90000.0f, "1d 1h"), std::pair(86400.0f, "1d"), std::pair(0.0f, "")}) {
        timer.UpdateTimer(seconds);
        EXPECT_EQ(timer.GetComponent<Label>()->GetText(), text);
    }
}

TEST_F(Bars, TextsPulseBetweenTheirLimits) {
    PulsateText& text = Add<Label>().GetObject().AddComponent<PulsateText>();
    const Label& label = *text.GetText();
    World::Step(); // from 1 on it can only fade
    int frames = 0;
    while (label.GetColor().a > 0.3f && frames < 200) {
        World::Step();
        ++frames;
    }
    EXPECT_NEAR(frames / 60.0, 0.7, 0.04);
    text.SetEnabled(false);
    EXPECT_EQ(label.GetColor().a, 1.0f);

    const LogRecorder log;
    const PulsateText& without = Add<PulsateText>();
    EXPECT_FALSE(without.IsEnabled());
    EXPECT_EQ(log.CountErrors(), 1);
}
