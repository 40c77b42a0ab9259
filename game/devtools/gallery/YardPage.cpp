/*
 * Shows a company yard in 3D behind a page, with a button floating over each of three posts that
 * highlights its post when tapped. BuildYardPage registers the yard as a scene and makes the pins,
 * switched off. Enabling the page hides the backdrop and loads the yard; once that is done,
 * Connect ties the pins to the posts. Disabling it brings the backdrop back and unloads the yard.
 */
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/devtools/gallery/GalleryPages.h"
#include "game/ui/buttons/CanvasScreenIdButton.h"
#include "game/ui/motions/Motions.h"
#include "game/ui/widgets/LayoutHelpers.h"
#include "game/world/builders/BusAssembly.h"
#include "game/world/yard/CompanyYard.h"

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

constexpr std::string_view yardScene = "gallery yard";

// --- The yard, with posts that can be chosen ---

struct Post {
    const char* name;
    Vector3 place;
};

// The order must match the icons in BuildYardPage, as pins and posts are paired by index. Connect
// also finds the posts by these names, so a name has to be the same in both uses and unique among
// the loaded objects.
const std::vector<Post> posts = {
    {"Wash post", {-4.9f, 0, -1}}, {"Fuel post", {-2.6f, 0, -4.5f}}, {"Repair post", {6.8f, 0, -3}}};

void AddPart(SceneObject& parent, const char* name, MeshData mesh, std::shared_ptr<Material> material) {
    // The callers only add shapes, so the normals are worked out here, before the mesh data is
    // moved away.
    mesh.RecalculateNormals();
    parent.AddChild(name).AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), name), material);
}

void BuildYard(Scene& scene) {
    world::AddBus(world::BuildCompanyYard(scene), "Bus");
    const std::shared_ptr<Material> paint = Material::Create("lit", "Post");
    const std::shared_ptr<Material> glass = Material::Create("lamp", "Post lamp");
    glass->SetKeyword("_EMISSION", true);
    glass->values.SetColor("_Color", colors::berry);
    glass->values.SetColor("_EmissionColor", colors::berry);
    glass->values.SetFloat("_EmissionStrength", 1.2f);
    for (const Post& post : posts) {
        SceneObject& object = scene.AddObject(post.name);
        object.SetPosition(post.place);
        MeshData body;
        body.AddCylinder({}, 0.22f, 0.18f, 1.3f, 24);
        // The body has to be the first child: the highlighter is put on child 0 here, and Choose
        // looks for it there. The lamp follows as child 1.
        AddPart(object, "Body", std::move(body), paint);
        object.GetChild(0).AddComponent<CanvasScreenIdButtonHighlighter>();
        MeshData lamp;
        // Starts at 1.3, the height of the body, so the lamp sits on top of it and ends at 1.54.
        lamp.AddCylinder({0, 1.3f, 0}, 0.16f, 0.05f, 0.24f, 24);
        AddPart(object, "Lamp", std::move(lamp), glass);
        object.GetChild(1).AddComponent<Blink>().blinkInterval = 0.5f;
    }
}

// --- The page: pins over the posts ---

// The yard is there only while the page is looked at.
class YardView : public Component {
    COMPONENT(YardView, Component)

public:
    std::vector<Ref<AttachToWorldButton>> pins; // one for each post
    FIELDS(pins)

private:
    void WhenEnabled() {
        ShowBackdrop(false);
        // Additive loading keeps the scene with this page alive. The posts can be looked up only
        // once the yard is there, so Connect waits for the completion event.
        _load = Scenes::Load(yardScene, SceneLoadMode::Additive);
        _load->OnCompleted.Add(this, [this](Ref<Scene>) { Connect(); });
    }

    void WhenDisabled() {
        ShowBackdrop(true);
        if (_load->scene) {
            Scenes::Unload(*_load->scene);
        }
    }

    void ShowBackdrop(bool isShown) const {
        if (SceneObject* backdrop = GetObject().GetRoot().FindChild("Backdrop")) {
            backdrop->SetActive(isShown);
        }
    }

    void Connect() {
        for (std::size_t i = 0; i < pins.size(); ++i) {
            pins[i]->GetObject().SetActive(true);
            // The offset of 2.3 holds the pin above the lamp, whose top is at 1.54.
            pins[i]->Initialize(Scenes::FindObject(posts[i].name), Camera::GetMain(), {0, 2.3f, 0},
                                [this, i] { Choose(i); });
        }
    }

    // Goes through all the posts, so choosing one also clears the others: for 1 the calls are
    // false, true, false. It needs a connected pin for each post.
    void Choose(std::size_t chosen) {
        for (std::size_t i = 0; i < posts.size(); ++i) {
            pins[i]->GetTargetTransform()->GetChild(0).GetComponent<CanvasScreenIdButtonHighlighter>()->Select(i ==
                                                                                                               chosen);
        }
    }

    // Kept from enabling to disabling, since it leads to the scene that has to be unloaded.
    std::shared_ptr<SceneLoad> _load;
};

COMPONENT_CODE(YardView)

} // namespace

void BuildYardPage(SceneObject& page) {
    // The page can be built more than once, but the scene is registered only the first time.
    if (!Scenes::Find(yardScene)) {
        Scenes::Register({.buildIndex = 96, .name = std::string(yardScene), .build = BuildYard});
    }
    YardView& view = page.AddComponent<YardView>();
    for (const Icon icon : {Icon::Wash, Icon::Fuel, Icon::Wrench}) {
        Button& button = AddIconButton(page, icon, ButtonKind::Primary, 84.0f);
        AttachToWorldButton& pin = button.GetObject().AddComponent<AttachToWorldButton>();
        pin._buttons = {&button};
        button.GetObject().SetActive(false); // until there is a post
        view.pins.emplace_back(&pin);
    }
    Image& hint = AddPanel(page, "Hint", PanelKind::Glass);
    hint.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 40}, {700, 84});
    Label& text = AddText(hint.GetObject(), "Tap a sign to choose its post", TextKind::Title, colors::snow);
    // The label is made just as large as its text, so centring the label centres the words in the
    // panel.
    text.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, text.GetPreferredSize());
}

} // namespace devtools
