// Canvases and signs as the graphics card draws them.

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/WorldLabel.h"
#include "tests/engine/ui/Screen.h"

namespace engine {
namespace {

constexpr Color red = Color::FromHex(0xE04040);
constexpr Color blue = Color::FromHex(0x3060C0);

class InterfacePicture : public Screen {
protected:
    InterfacePicture() {
        // Window and reference size agree, so one unit is one pixel and areas can be counted: a
        // box of 40 x 40 has 1600.
        Window::SetSize(200, 100);
        canvas->GetComponent<Canvas>()->referenceSize = {200, 100};
        eye = &SceneObject::Create("Camera");
        eye->SetPosition({0, 0, -10});
        Camera& camera = eye->AddComponent<Camera>();
        camera.clear = CameraClear::Color;
        camera.isOrthographic = true;
        // Half the height of the view: 2 m fill 100 pixels, so 1 m is 50 pixels.
        camera.orthographicSize = 1.0f;
    }

    // The window outlives the fixture, so the size is put back for the tests that follow.
    ~InterfacePicture() override { Window::SetSize(1920, 1080); }

    static Picture Look() {
        // Changes made by a test reach the picture through this step, as does the removal of
        // destroyed objects.
        World::Step();
        return Renderer::TakePicture(200, 100);
    }

    // How many pixels have a colour, to a small difference.
    static int Count(const Picture& picture, Color color) {
        int count = 0;
        for (int y = 0; y < picture.height; ++y) {
            for (int x = 0; x < picture.width; ++x) {
                const Color pixel = picture.GetPixel(x, y);
                // The differences of red, green and blue are added up; alpha doesn't count. Below
                // 0.05 means about 12 steps of 255 in all, so blended edge pixels mostly fall out.
                const float away =
                    std::abs(pixel.r - color.r) + std::abs(pixel.g - color.g) + std::abs(pixel.b - color.b);
                count += away < 0.05f;
            }
        }
        return count;
    }

    // Belongs to the world, not to the fixture.
    SceneObject* eye;
};

} // namespace

TEST_F(InterfacePicture, HiddenGroupsHideAllButWhatGoesItsOwnWay) {
    CanvasGroup& hidden = canvas->AddChild("Hidden").AddComponent<CanvasGroup>();
    hidden.GetObject().AddComponent<RectTransform>().Place({0, 0}, {0, 0}, {200, 100});
    hidden.alpha = 0.0f;
    // Gives back the part's own group, so that a test can set it apart from the hidden parent.
    const auto add = [&](Vector2 position, Color color) -> CanvasGroup& {
        SceneObject& object = hidden.GetObject().AddChild("Part");
        object.AddComponent<RectTransform>().Place({0, 0}, position, {40, 40});
        object.AddComponent<Image>().SetColor(color);
        return object.AddComponent<CanvasGroup>();
    };
    add({10, 10}, red);
    CanvasGroup& independent = add({60, 10}, blue);
    EXPECT_EQ(Count(Look(), blue), 0);
    // Its own alpha was never changed, so without the parent's 0 it shows in full: 40 x 40 = 1600.
    independent.ignoresParentGroups = true;
    const Picture picture = Look();
    EXPECT_EQ(Count(picture, red), 0);
    EXPECT_EQ(Count(picture, blue), 1600);
}

// Boxes, pictures and texts share a draw, and colours are shown as they were given.
TEST_F(InterfacePicture, HasBoxesPicturesAndTexts) {
    const auto add = [this](Vector2 position, Vector2 size) -> SceneObject& {
        SceneObject& object = canvas->AddChild("Part");
        object.AddComponent<RectTransform>().Place({0, 0}, position, size);
        return object;
    };
    Image& box = add({10, 10}, {40, 40}).AddComponent<Image>();
    box.SetColor(red);
    Image& picture = add({60, 10}, {40, 40}).AddComponent<Image>();
    // Four by four pixels of one colour, so stretching them to 40 x 40 brings in no other.
    picture.SetOwnSprite(std::make_shared<Sprite>("Blue", Texture::FromPicture(Picture::Filled(4, 4, blue))));
    EXPECT_EQ(Count(Look(), red), 1600);
    EXPECT_EQ(Count(Look(), blue), 1600);

    box.box.radius = 20.0f;
    // The radius is a plain field, so the image has to be told.
    box.NoticeChanged();
    picture.box.radius = 20.0f;
    picture.NoticeChanged();
    // A disc of radius 20 has 3.1416 x 400 = 1257 pixels. Its smoothed edge doesn't match the
    // colour, so from 1137 to 1257 are accepted.
    EXPECT_NEAR(Count(Look(), red), 1257 - 60, 60) << "a disc, without its edge";
    EXPECT_NEAR(Count(Look(), blue), 1257 - 60, 60);

    // The box must go, or its red would be counted with that of the label.
    box.SetColor(Color::Clear());
    Label& label = add({10, 50}, {180, 50}).AddComponent<Label>();
    label.SetColor(red);
    label.SetText("बस ███"); // blocks fill their part of the line
    EXPECT_GT(Count(Look(), red), 600);
}

TEST_F(InterfacePicture, StandsInTheWorld) {
    SceneObject& sign = SceneObject::Create("Sign");
    WorldLabel& label = sign.AddComponent<WorldLabel>();
    label.SetGlow(1.0f);
    label.SetText("█");
    // A copy of the style is changed and then handed back whole.
    TextStyle style = label.GetStyle();
    style.size = 1.0f;
    style.horizontal = HorizontalAlignment::Center;
    style.vertical = VerticalAlignment::Middle;
    label.SetStyle(style);
    // The pixels that stay black. The glowing block must cover more than 1000 of the 20000.
    const int background = Count(Look(), Color::Black());
    EXPECT_LT(background, 20000 - 1000);
    WorldLabel& copy = Instantiate(label);
    // If the two labels shared text or glow, the original would change with this and the count of
    // black pixels too.
    copy.SetGlow(0.0f);
    copy.SetText("");
    EXPECT_EQ(Count(Look(), Color::Black()), background) << "what is done to a copy leaves the original alone";
    // On the far side and turned about, so the sign is in view again but seen from its back.
    eye->SetPosition({0, 0, 10});
    eye->SetEulerAngles({0, 180, 0});
    EXPECT_EQ(Count(Look(), Color::Black()), 20000) << "it can't be read from behind";

    // A canvas in the world is hidden by what stands before it.
    eye->SetPosition({0, 0, -10});
    eye->SetEulerAngles({});
    sign.Destroy();
    SceneObject& board = SceneObject::Create("Board");
    board.AddComponent<Canvas>().kind = CanvasKind::World;
    board.GetComponent<RectTransform>()->SetSize({100, 100});
    board.SetPosition({});
    // 100 units become 1 m, which is 50 pixels: 50 x 50 = 2500.
    board.SetLocalScale({0.01f, 0.01f, 0.01f});
    board.AddComponent<Image>().SetColor(red);
    EXPECT_EQ(Count(Look(), red), 2500);
    MeshData wall;
    // Centre and full size: from 0 to 0.5 m across, which is the right half of the board. 2500 / 2
    // = 1250 stay in sight.
    wall.AddBox({0.25f, 0, 0}, {0.5f, 1, 0.1f});
    SceneObject& before = SceneObject::Create("Wall");
    // Between the eye at -10 and the board at 0.
    before.SetPosition({0, 0, -1});
    before.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(wall)), Material::Create("unlit"));
    EXPECT_EQ(Count(Look(), red), 1250);
}

} // namespace engine
