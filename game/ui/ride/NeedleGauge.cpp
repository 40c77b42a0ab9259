#include "game/ui/ride/NeedleGauge.h"

#include "engine/maths/Maths.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(NeedleGauge)

constexpr float scaleTurn = 240.0f; // degrees from empty to full, with the middle at the top

static Quaternion GetTurn(float share) { return Quaternion::Euler(0, 0, scaleTurn * (0.5f - share)); }

void NeedleGauge::SetShares(float share, float nextShare) {
    _share = Clamp01(share);
    needle->SetLocalRotation(GetTurn(_share));
    band->SetFillAmount(_share * scaleTurn / 360.0f);
    nextBand->SetFillAmount(std::max(_share, Clamp01(nextShare)) * scaleTurn / 360.0f);
}

namespace {

Image& AddPart(SceneObject& parent, Vector2 place, Vector2 size, const BoxStyle& box, Color color) {
    Image& image = parent.AddChild("Part").AddComponent<Image>();
    image.takesPointers = false;
    image.box = box;
    image.SetColor(color);
    image.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, place, size).SetPivot({0.5f, 0.5f});
    return image;
}

// From empty on.
Image& AddBand(SceneObject& dial, float radius, float width, Color color, float share) {
    Image& ring = AddPart(dial, {}, Vector2{radius, radius} * 2.0f, {.radius = radius, .ring = width}, color);
    ring.kind = ImageKind::Filled;
    ring.fillMethod = FillMethod::Radial;
    ring.SetFillAmount(share * scaleTurn / 360.0f);
    ring.GetObject().SetLocalRotation(GetTurn(0.0f));
    return ring;
}

void AddMarks(SceneObject& dial, float radius) {
    constexpr int marks = 8;
    for (int i = 0; i <= marks; ++i) {
        SceneObject& arm = dial.AddChild("Mark");
        arm.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, {1, 1}).SetPivot({0.5f, 0.5f});
        const bool isLong = i % 4 == 0;
        const float length = radius * (isLong ? 0.16f : 0.09f);
        AddPart(arm, {0, radius * 0.78f - length * 0.5f}, {isLong ? 5.0f : 3.0f, length}, {.radius = 1.5f},
                colors::snow.WithAlpha(isLong ? 0.95f : 0.6f));
        arm.SetLocalRotation(GetTurn(static_cast<float>(i) / marks));
    }
}

} // namespace

NeedleGauge& AddNeedleGauge(SceneObject& parent, Icon icon, float size, float little) {
    const float radius = size * 0.5f;
    Image& dial = parent.AddChild("Needle Gauge").AddComponent<Image>();
    dial.takesPointers = false;
    dial.box = {.top = Shade(colors::night, 1.35f),
                .bottom = colors::night,
                .radius = radius,
                .border = 6.0f,
                .borderTop = colors::lightNight,
                .borderBottom = Shade(colors::lightNight, 0.7f),
                .shadowSize = 14.0f,
                .shadowOffset = {0, -6}};
    FixSize(dial, {size, size});
    SceneObject& face = dial.GetObject();
    auto& gauge = face.AddComponent<NeedleGauge>();
    const float outer = radius * 0.9f, width = radius * 0.09f;
    AddBand(face, outer, width, colors::snow.WithAlpha(0.16f), 1.0f);
    AddBand(face, outer, width, colors::berry.WithAlpha(0.75f), little);
    gauge.nextBand = &AddBand(face, outer, width, colors::leaf.WithAlpha(0.45f), 0.0f);
    gauge.band = &AddBand(face, outer, width, colors::sun, 0.0f);
    AddMarks(face, radius);
    const auto write = [&](const char* text, float side) {
        Label& letter = AddLine(face, text, radius * 0.2f, colors::snow, true, HorizontalAlignment::Center);
        letter.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {side * radius * 0.38f, -radius * 0.36f}, {60, 40});
    };
    write("E", -1.0f);
    write("F", 1.0f);
    AddIcon(face, icon, radius * 0.3f, colors::softSnow)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0.5f}, {0, radius * 0.38f}, Vector2{0.3f, 0.3f} * radius);

    SceneObject& arm = face.AddChild("Needle");
    arm.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, {1, 1}).SetPivot({0.5f, 0.5f});
    AddPart(arm, {0, radius * 0.3f}, {7.0f, radius * 0.86f}, {.radius = 3.5f}, colors::berry);
    AddPart(face, {}, Vector2{0.2f, 0.2f} * radius, {.radius = radius * 0.1f}, colors::snow);
    gauge.needle = &arm;
    gauge.SetShares(0.0f, 0.0f);
    return gauge;
}

} // namespace ui
