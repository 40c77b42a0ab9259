// A page with small parts that any scene can have: a picture that glides, another paint for a while, a view that fits
// the screen, and sounds that come now and then.

#include "engine/audio/SoundRecipes.h"
#include "engine/core/Format.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/foundation/scene/AdjustOrthographicCamera.h"
#include "game/foundation/scene/MaterialChanges.h"
#include "game/foundation/scene/RandomAudioPlayer.h"

using namespace engine;

namespace devtools {

namespace {

// Builds its parts once, when it starts. The view and the paint report or are worked through the
// panel, while the belt and the birds need no buttons. It also owns the sounds that the birds
// play.
class ScenePartTester : public Component {
    COMPONENT(ScenePartTester, Component)

private:
    void WhenStarted() {
        // The panel is made first because the view and the paint put their lines and buttons on
        // it.
        TesterPanel& panel = TesterPanel::Add(GetObject());
        AddView(panel);
        AddPaint(panel);
        AddBelt();
        AddBirds();
    }

    // It measures the screen when it begins: "--size 2400x1080" has a wide one.
    void AddView(TesterPanel& panel) {
        // The ride's own camera is switched off so that it does not compete with the one made
        // here. The object has to exist under this name.
        Scenes::FindObject("Ride Camera")->SetActive(false);
        SceneObject& eye = GetObject().AddChild("Camera");
        // The object stays off while it is put together, so that the fitting component does not
        // begin, and measure, before its limits of 40 and 60 degrees are set. It is switched on
        // only after that.
        eye.SetActive(false);
        eye.SetTag("MainCamera");
        eye.SetPosition({-9, 3.5f, 15});
        eye.LookAt({-1, 1.2f, 2});
        const Ref<Camera> camera = &eye.AddComponent<Camera>();
        auto& view = eye.AddComponent<foundation::AdjustOrthographicCamera>();
        view.minFOV = 40.0f;
        view.maxFOV = 60.0f;
        eye.SetActive(true);
        // The camera reference is captured by value, since the function is kept by the panel after
        // AddView has returned.
        panel.Say([camera] { return Format("The view is {0:0} degrees high", camera->fieldOfView); });
    }

    // On all of the bus but its glass, and the shade below it.
    void AddPaint(TesterPanel& panel) {
        auto parts = VehicleController::GetActive()->GetObject().GetComponentsInChildren<MeshRenderer>();
        // A part is dropped when its first material casts no shadow, which is how glass and shade
        // are told from the body. Further materials of a part are not looked at, and each part
        // must have at least one.
        std::erase_if(parts, [](const Ref<MeshRenderer>& part) { return !part->materials.front()->castsShadow; });
        auto& paint = GetObject().AddComponent<foundation::MultiObjectMaterialApplicator>();
        paint.materialToApply = Material::Create("lit", "Primer");
        paint.materialToApply->values.SetColor("_Color", Color::FromHex(0xC8573A));
        // The list is moved into the component, so it must not be used here afterwards. The
        // material to apply is already set by now.
        paint.Initialize(std::move(parts));
        panel.AddButton("Paint the bus", &paint, &foundation::MultiObjectMaterialApplicator::ApplyMaterial);
        panel.AddButton("As it was", &paint, &foundation::MultiObjectMaterialApplicator::ResetToOriginalMaterials);
    }

    // Beside the bus, with stripes that run along it.
    void AddBelt() {
        constexpr int length = 8;
        // One pixel wide and eight high: rows 0 to 3 become yellow and rows 4 to 7 keep the dark
        // filling, so one repeat holds one stripe of each colour.
        Picture stripes = Picture::Filled(1, length, Color::FromHex(0x2A2C30));
        for (int y = 0; y < length / 2; ++y) {
            stripes.SetPixel(0, y, Color::FromHex(0xF2B632));
        }
        SceneObject& belt = GetObject().AddChild("Belt");
        belt.SetPosition({-4, 0.3f, 4});
        MeshData mesh;
        mesh.AddBox({}, {1.2f, 0.6f, 12});
        auto& gliding = belt.AddComponent<foundation::MaterialOffsetInUpdate>();
        // The same material goes to the gliding component and to the renderer below, so that the
        // offset moved by the one shows on the mesh drawn by the other.
        gliding.material = Material::Create("lit", "Belt");
        gliding.material->values.SetTexture("_MainTex", Texture::FromPicture(std::move(stripes)));
        // The first two numbers are the tiling: the picture is laid once across and twelve times
        // in its second direction. The last two are the starting offset.
        gliding.material->values.SetVector("_MainTex_ST", {1, 12, 0, 0});
        // Only the second coordinate moves, the one in which the stripes change. The picture is a
        // single pixel wide, so a shift in the first would show nothing.
        gliding.offsetSpeed = {0, 0.8f};
        belt.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Belt"), gliding.material);
    }

    void AddBirds() {
        _songs.push_back(MakeChime({3100, 3500, 3100, 3900}, 0.09f));
        _songs.push_back(MakeChime({2600, 2300}, 0.2f));
        auto& birds = GetObject().AddComponent<foundation::RandomAudioPlayer>();
        birds.minInterval = 1.0f;
        birds.maxInterval = 4.0f;
        // The player gets plain pointers, and ownership stays with _songs. The clips live on the
        // heap, so their addresses hold even if the vector grows.
        for (const std::unique_ptr<AudioClip>& song : _songs) {
            birds.audioClips.emplace_back(song.get());
        }
    }

    // Owns the clips that the audio player refers to, so they must stay here for as long as it may
    // play them.
    std::vector<std::unique_ptr<AudioClip>> _songs;
};

COMPONENT_CODE(ScenePartTester)

const TestPages pages = {
    {"scene parts", TestBase::Proving, "a gliding belt, another paint, a view that fits the screen, and birds",
     &AddTester<ScenePartTester>},
};

} // namespace

} // namespace devtools
