#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/render/Picture.h"
#include "engine/ui/Canvas.h"
#include "game/gameflow/loading/LoadingScreen.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;

namespace gameflow {

namespace colors = ui::colors;

namespace {

constexpr int canvasOrder = 900; // over all scenes, below pop-ups about the whole game
constexpr float barWidth = 1100.0f;
constexpr float besideBar = 190.0f; // room for the texts at both ends of the bar

// As wide and as high as the screen at least; what is too much of the picture hangs over the edges.
class ScreenFiller : public Component {
    COMPONENT(ScreenFiller, Component)

private:
    void WhenEnabled() { Fill(); }
    void EachFrame() { Fill(); }

    void Fill() {
        constexpr float aspect = 16.0f / 9.0f;
        const Vector2 screen = GetObject().GetParent()->GetComponent<RectTransform>()->GetSize();
        const float width = std::max(screen.x, screen.y * aspect);
        GetComponent<RectTransform>()->SetSize({width, width / aspect});
    }
};

COMPONENT_CODE(ScreenFiller)

Image& AddPicture(SceneObject& panel) {
    ui::AddBackdrop(panel);
    Image& picture = panel.AddChild("Picture").AddComponent<Image>();
    picture.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {1920, 1080});
    picture.GetObject().AddComponent<ScreenFiller>();
    picture.SetColor(Color::Clear());
    return picture;
}

// So that texts are read on any picture.
void AddShade(SceneObject& panel) {
    Image& foot = panel.AddChild("Foot").AddComponent<Image>();
    foot.GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0.62f}).SetOffsets({}, {});
    foot.box = {.top = colors::night.WithAlpha(0.0f), .bottom = colors::night.WithAlpha(0.97f)};
}

// Hints are as long as they are: the label keeps its width and writes in the middle.
Label& AddCentered(SceneObject& column, float size, float width, Color color, bool isBold) {
    Label& label = ui::AddLine(column, " ", size, color, isBold, HorizontalAlignment::Center);
    ui::FixSize(label, {width, size * 1.4f});
    return label;
}

} // namespace

void LoadingScreen::Build(SceneObject& root) {
    root.AddComponent<Canvas>().order = canvasOrder;
    SceneObject& panel = root.AddChild("Panel");
    panel.AddComponent<RectTransform>().Stretch();
    LoadingScreen& screen = root.AddComponent<LoadingScreen>();
    screen._loadingPanelCanvasGroup = &panel.AddComponent<CanvasGroup>();
    screen._loadingPanelCanvasGroup->Show(false);
    screen.loadingBG = &AddPicture(panel);
    screen.loadingscreens = Resources::Load<LoadingScreenSets>("UI/Loading");
    AddShade(panel);

    LinearLayout& column = ui::AddColumn(panel, 18.0f);
    column.alignment = ChildAlignment::LowerCenter;
    column.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 64}, {1700, 500});
    screen._titleText = &ui::ShowAsWritten(AddCentered(column.GetObject(), 84.0f, 1700.0f, colors::snow, true));
    screen._tipText = &AddCentered(column.GetObject(), 36.0f, 1700.0f, colors::softSnow, false);
    screen._tipText->SetColor(colors::softSnow.WithAlpha(0.0f));
    LinearLayout& way = ui::AddRow(column.GetObject(), 28.0f);
    screen._loadingText = &ui::AddLine(way.GetObject(), "Loading", 32.0f, colors::softSnow, false);
    ui::FixSize(*screen._loadingText, {besideBar, 52});
    screen._loadingBar = &ui::AddRouteLine(way.GetObject(), barWidth);
    screen._loadingPercentText = &ui::AddLine(way.GetObject(), "0%", 38.0f, colors::snow);
    ui::FixSize(*screen._loadingPercentText, {besideBar, 52});
}

void LoadingScreen::RegisterPictures() {
    for (const char* name : {"Dusk", "Hills", "Town", "Yard"}) {
        const std::string path = std::string("UI/Loading/") + name;
        Resources::Register(path, [path] {
            const Picture picture = Picture::FromFile(Files::GetContentFolder() / (path + ".jpg"));
            return std::make_unique<Sprite>(path, Texture::FromPicture(picture, {.wrap = TextureWrap::Clamp}));
        });
    }
}

} // namespace gameflow
