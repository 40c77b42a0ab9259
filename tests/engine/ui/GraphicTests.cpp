/*
 * Checks the mesh that the canvas painter makes of images, labels and masks, without drawing a
 * pixel. The tests add graphics under one canvas and read the result through Paint(), which
 * rebuilds the canvas first and then hands out its picture. Two things in that picture are judged:
 * its number, which tells one painting from the next, and its vertices, whose quads are summed
 * into an area. The last two tests look at the sizes that layouts give to labels instead.
 */
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"
#include "tests/engine/ui/Screen.h"

namespace engine {
namespace {

class Graphics : public Screen {
protected:
    // The rectangle is placed before T is added, so T finds it there from the start. The position
    // counts from the middle of the parent.
    template <class T>
    T& Add(SceneObject& parent, Vector2 position, Vector2 size) {
        SceneObject& object = parent.AddChild("Graphic");
        object.AddComponent<RectTransform>().Place({0.5f, 0.5f}, position, size);
        return object.AddComponent<T>();
    }

    const CanvasRenderer::Picture& Paint() {
        // Brings places and sizes up to date within the call, so a test can change something and
        // look at once.
        Canvas::RebuildAll();
        return CanvasRenderer::Paint(*canvas->GetComponent<Canvas>());
    }

    // Square units under all that is painted.
    float GetPaintedArea() {
        const std::vector<CanvasVertex>& vertices = Paint().mesh.vertices;
        float area = 0.0f;
        // Four vertices in a row make one quad, with its corners in order round the edge.
        for (std::size_t i = 0; i < vertices.size(); i += 4) {
            float quad = 0.0f;
            for (std::size_t side = 0; side < 4; ++side) {
                const Vector2 a = vertices[i + side].position;
                const Vector2 b = vertices[i + (side + 1) % 4].position;
                // Half the cross product of each side's ends, summed round the quad, is its area:
                // a unit square at 0, 0 gives 0 + 0.5 + 0.5 + 0 = 1.
                quad += (a.x * b.y - b.x * a.y) / 2;
            }
            // The sign depends on the way round, so it is dropped quad by quad; otherwise mirrored
            // quads would take area away.
            area += std::abs(quad);
        }
        return area;
    }
};

} // namespace

TEST_F(Graphics, KeepTheirTrianglesUntilTheyChange) {
    Image& image = Add<Image>(*canvas, {-200, 0}, {100, 100});
    Label& label = Add<Label>(*canvas, {200, 0}, {300, 60});
    label.SetText("Next stop <sprite=0>");
    CanvasGroup& group = canvas->AddComponent<CanvasGroup>();
    std::uint64_t number = Paint().number;
    const auto hasChanged = [&] { return std::exchange(number, Paint().number) != number; };
    EXPECT_EQ(Paint().mesh.batches.size(), 1u) << "boxes and texts are drawn together";
    EXPECT_FALSE(hasChanged());

    const std::vector<std::pair<const char*, std::function<void()>>> changes{
        {"colour", [&] { image.SetColor(Color::FromHex(0xFF8040)); }},
        {"tint", [&] { image.SetTint({0.5f, 0.5f, 0.5f, 1.0f}); }},
        {"text", [&] { label.SetText("Last stop"); }},
        {"characters", [&] { label.SetVisibleCharacters(3); }},
        {"place", [&] { label.GetObject().SetLocalPosition({0, 10, 0}); }},
        {"size", [&] { image.GetComponent<RectTransform>()->SetSize({50, 50}); }},
        {"group", [&] { group.alpha = 0.5f; }},
        {"hidden", [&] { image.GetObject().SetActive(false); }},
        {"mask", [&] { canvas->AddComponent<Mask>().padding = {0, 0, 1000, 0}; }}};
    for (const auto& [name, change] : changes) {
        // Nothing is undone between the changes, so their order matters: the image is already
        // hidden when the mask comes.
        change();
        EXPECT_TRUE(hasChanged()) << name;
        EXPECT_FALSE(hasChanged()) << name;
    }
    group.Show(false);
    EXPECT_TRUE(Paint().mesh.vertices.empty());
}

// Seen through a mask of its own size, a filled image covers as much as its amount says.
TEST_F(Graphics, AreFilledAndMasked) {
    Mask& mask = Add<Mask>(*canvas, {0, 0}, {200, 100});
    mask.GetObject().SetLocalEulerAngles({0, 0, 30});
    Image& image = Add<Image>(mask.GetObject(), {0, 0}, {200, 100});
    // The area is taken from the vertices, so the mask has to cut the mesh itself. Turned by 30
    // degrees, its edges don't run along the axes.
    EXPECT_NEAR(GetPaintedArea(), 20000.0f, 5.0f);

    image.kind = ImageKind::Filled;
    for (const auto [method, amount, share] :
         {std::tuple(FillMethod::Radial, 0.25f, 0.25f), std::tuple(FillMethod::Radial, 0.5f, 0.5f),
          std::tuple(FillMethod::Radial, 0.75f, 0.75f), std::tuple(FillMethod::Horizontal, 0.0f, 0.0f)}) {
        image.fillMethod = method;
        image.SetFillAmount(amount);
        // kind and fillMethod are plain fields, so writing them tells nobody.
        image.NoticeChanged();
        EXPECT_NEAR(GetPaintedArea(), 20000.0f * share, 5.0f) << amount;
    }

    // Only what lies outside: half of the image is behind the mask.
    image.kind = ImageKind::Simple;
    image.NoticeChanged();
    // 100 of the 200 units in width are cut off, which leaves 100 x 100 = 10000.
    mask.padding = {0, 0, 100, 0};
    const float inside = GetPaintedArea();
    mask.isInverted = true;
    const float outside = GetPaintedArea();
    mask.Destroy();
    // Destroy() only dooms the mask; the step takes it away before the whole image is measured.
    World::Step();
    EXPECT_NEAR(inside, 10000.0f, 5.0f);
    EXPECT_NEAR(inside + outside, GetPaintedArea(), 5.0f);
}

TEST_F(Graphics, LabelsTellLayoutGroupsTheirSize) {
    LinearLayout& column = Add<LinearLayout>(*canvas, {0, 0}, {300, 500});
    Label& first = Add<Label>(column.GetObject(), {}, {10, 10});
    Label& second = Add<Label>(column.GetObject(), {}, {10, 10});
    first.SetText("Short");
    second.SetText("Below");
    const auto getTop = [&](const Label& label) {
        Canvas::RebuildAll();
        return label.GetComponent<RectTransform>()->GetWorldCorners()[1].y;
    };
    // With no spacing in the column, the distance between the two tops is the height of the first
    // label.
    const float lineHeight = getTop(first) - getTop(second);
    EXPECT_NEAR(lineHeight, first.GetPreferredSize().y, 0.1f);
    first.SetText("Two lines in this column");
    EXPECT_NEAR(getTop(first) - getTop(second), lineHeight * 2, 0.1f);
}

// What can shrink gives way before a word is taken apart.
TEST_F(Graphics, WordsStayWholeInNarrowRows) {
    LinearLayout& row = Add<LinearLayout>(*canvas, {0, 0}, {300, 60});
    row.isVertical = false;
    Label& label = Add<Label>(row.GetObject(), {}, {10, 10});
    label.SetText("Left-hand driving");
    Image& slider = Add<Image>(row.GetObject(), {}, {250, 40});
    // The slider asks for 250 of the row's 300 units but may go down to 50, which leaves up to 250
    // for the label.
    slider.GetObject().AddComponent<LayoutElement>().smallestSize.x = 50;
    Canvas::RebuildAll();
    EXPECT_GE(label.GetRect().GetSize().x, label.GetLayout().longestWord);
    EXPECT_LT(slider.GetRect().GetSize().x, 250.0f);
    for (const PlacedLine& line : label.GetLayout().lines) {
        // endCluster is one past the end of the line and serves as an index because the text is
        // plain ASCII. The only 'g' is the last letter of the text, so a line may end there or
        // after a space.
        const char last = label.GetText()[static_cast<std::size_t>(line.endCluster) - 1];
        EXPECT_TRUE(last == ' ' || last == 'g') << "within a word";
    }
}

} // namespace engine
