#include "game/people/figures/Figures.h"

#include "engine/core/Guarded.h"
#include "engine/core/Workers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ShadowShapes.h"
#include "game/people/crowd/LivePoses.h"
#include "game/people/figures/DriverFigure.h"
#include "game/people/figures/FacePaintings.h"
#include "game/people/figures/FigureBuilder.h"
#include "game/people/figures/FigureTable.h"
#include "game/people/figures/Gait.h"
#include "game/people/figures/MotionBaker.h"
#include "game/people/figures/Motions.h"
#include "game/people/figures/PeopleController.h"
#include "game/people/figures/Sculptor.h"
#include "game/people/figures/Wardrobe.h"
#include "game/ui/painting/Portraits.h"
#include "game/world/builders/ContactShade.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <functional>
#include <mutex>
#include <thread>

namespace people {

using engine::Ref;
using engine::Texture;

namespace {

// Metres at which the levels of detail end. What is near changes with every picture.
const std::vector<float> detailEnds{10, 32};
const std::vector<int> updateRates{240, 60, 20};

// What all figures share. The meshes and textures are there from the start, and filled later.
struct Workshop {
    std::array<std::array<std::shared_ptr<engine::Mesh>, detailLevels>, figureCount> meshes;
    std::array<FigurePlan, figureCount> plans;
    std::array<Ref<GPUAnimationData>, bodyKindCount> data;
    std::shared_ptr<Texture> clips;
    std::shared_ptr<Texture> faces;
    engine::Picture dyes;
    std::shared_ptr<Texture> looks; // shows them
    std::shared_ptr<engine::Material> material;

    // Finished pieces wait here for the main thread.
    std::mutex mutex;
    std::vector<std::function<void()>> finished;
    std::atomic<int> openPieces{0};
    bool isBegun = false;

    void TakeOver() {
        std::vector<std::function<void()>> pieces;
        {
            const std::scoped_lock lock(mutex);
            pieces.swap(finished);
        }
        for (const std::function<void()>& piece : pieces) {
            if (piece) {
                engine::Guarded("a piece of a figure", piece);
            }
            --openPieces;
        }
    }

    // `make` runs on another thread, and what it returns on the main one.
    void MakePiece(std::function<std::function<void()>()> make) {
        ++openPieces;
        engine::RunInBackground([this, make = std::move(make)] {
            std::function<void()> piece; // none when it can't be made: it counts as done all the same
            engine::Guarded("making a piece of a figure", [&] { piece = make(); });
            {
                const std::scoped_lock lock(mutex);
                finished.push_back(std::move(piece));
            }
            engine::MainThread::Post([this] { TakeOver(); });
        });
    }
};

Workshop& OpenWorkshop() {
    auto& shop = *new Workshop; // never destroyed: pieces may come in while the program ends
    int row = 0;
    for (BodyKind kind : engine::EnumValues<BodyKind>()) {
        auto& data = engine::CreateAsset<GPUAnimationData>("People/" + std::string(engine::ToText(kind)));
        data.body = &GetBody(kind);
        data.boneCount = Bone::count;
        data.enumToClipIndex = {static_cast<int>(Motion::Stand), static_cast<int>(Motion::StandBored),
                                static_cast<int>(Motion::StandBored), static_cast<int>(Motion::Talk)};
        row = LayOutClips(data, GetBody(kind), row);
        shop.data[static_cast<std::size_t>(kind)] = &data;
    }
    const int rowCount = row + LivePoses::rowCount;
    shop.clips = Texture::Create(Bone::count * 3, rowCount,
                                 {.format = engine::TextureFormat::Rgba16F,
                                  .isSrgb = false,
                                  .hasMips = false,
                                  .filter = engine::TextureFilter::Linear,
                                  .wrap = engine::TextureWrap::Clamp});
    LivePoses::Open(shop.clips, row);
    for (const Ref<GPUAnimationData>& data : shop.data) {
        data->boneTexture = shop.clips;
        data->totalFrameCount = rowCount;
    }
    shop.faces =
        Texture::Create(faceSize, faceSize, {.layers = faceCount, .isSrgb = false, .wrap = engine::TextureWrap::Clamp});
    shop.material = engine::Material::Create("people", "People");
    shop.material->values.SetTexture("_BoneTex", shop.clips);
    shop.material->values.SetTexture("_Faces", shop.faces);
    shop.dyes = DyeLooks();
    shop.looks = Texture::FromPicture(
        shop.dyes, {.hasMips = false, .filter = engine::TextureFilter::Nearest, .wrap = engine::TextureWrap::Clamp});
    shop.material->values.SetTexture("_Looks", shop.looks);
    shop.material->values.SetFloat("_SeenThrough", 0.0f);
    for (Figure figure : engine::EnumValues<Figure>()) {
        shop.plans[static_cast<std::size_t>(figure)] = GetPlan(figure);
        auto& levels = shop.meshes[static_cast<std::size_t>(figure)];
        for (std::shared_ptr<engine::Mesh>& mesh : levels) {
            mesh = engine::Mesh::Create({}, std::string(engine::ToText(figure)));
        }
        engine::ShadowShapes::Set(*levels[Detail::near], *levels[Detail::middle]);
    }
    return shop;
}

Workshop& GetWorkshop() {
    static Workshop& shop = OpenWorkshop();
    return shop;
}

void BakeBody(Workshop& shop, BodyKind kind) {
    shop.MakePiece([&shop, kind]() -> std::function<void()> {
        const Body& body = GetBody(kind);
        return [&shop, kind, texels = BakeTexels(body), sockets = BakeSockets(body)]() mutable {
            GPUAnimationData& data = *shop.data[static_cast<std::size_t>(kind)];
            shop.clips->UploadRaw(std::as_bytes(std::span(texels)), 0, data.clips.front().startFrame);
            data.sockets = std::move(sockets);
        };
    });
}

void MakeFigure(Workshop& shop, Figure figure) {
    const FigurePlan& newest = shop.plans[static_cast<std::size_t>(figure)];
    shop.MakePiece([&shop, &newest, figure, plan = newest]() -> std::function<void()> {
        return [&shop, &newest, figure, plan, levels = BuildFigure(plan)]() mutable {
            if (plan != newest) {
                return; // the driver has chosen another portrait meanwhile
            }
            for (std::size_t i = 0; i < levels.size(); ++i) {
                engine::Mesh& mesh = *shop.meshes[static_cast<std::size_t>(figure)][i];
                mesh.SetData(std::move(levels[i]));
                mesh.Release();
            }
        };
    });
}

std::uint32_t GetLookRow(Figure figure, int look) {
    const int wrapped = (look % Figures::looksEach + Figures::looksEach) % Figures::looksEach;
    return static_cast<std::uint32_t>(static_cast<int>(figure) * Figures::looksEach + wrapped);
}

FigureInfo Describe(Figure figure) {
    const FigurePlan& plan = GetPlan(figure);
    const Body& body = GetBody(plan.body);
    const bool isOld = plan.body == BodyKind::OldMan || plan.body == BodyKind::OldWoman;
    const bool isChild = plan.body == BodyKind::Boy || plan.body == BodyKind::Girl;
    return {.age = isChild ? AgeGroup::Child
                   : isOld ? AgeGroup::Old
                           : AgeGroup::Adult,
            .isWoman = plan.isWoman,
            .isAtWork = plan.isAtWork,
            .fitsOnSeats = !plan.hasBackpack && !body.hasStick,
            .height = body.GetHeight(),
            .walkSpeed = walking.GetSpeed(body),
            .runSpeed = running.GetSpeed(body)};
}

} // namespace

const FigureInfo& Figures::GetInfo(Figure figure) {
    static const std::vector<FigureInfo> infos = [] {
        std::vector<FigureInfo> all;
        for (Figure each : engine::EnumValues<Figure>()) {
            all.push_back(Describe(each));
        }
        return all;
    }();
    return infos[static_cast<std::size_t>(figure)];
}

GPUAnimator& Figures::Add(engine::SceneObject& object, Figure figure, int look) {
    BuildInBackground();
    const Workshop& shop = GetWorkshop();
    const auto& meshes = shop.meshes[static_cast<std::size_t>(figure)];
    auto& renderer = object.AddComponent<engine::MeshRenderer>();
    renderer.SetMesh(meshes[0], shop.material);
    renderer.userValue = GetLookRow(figure, look);
    world::AddContactShade(object, {0.34f, 0.30f});

    // Its first callback reads what is played, so the object sleeps until all is set.
    const bool wasActive = object.IsActiveSelf();
    object.SetActive(false);
    auto& instance = object.AddComponent<GPUAnimatorInstance>();
    instance.animationData = GetAnimationData(figure);
    instance.lodMeshes.assign(meshes.begin(), meshes.end());
    instance.lodDistances = detailEnds;
    instance.lodUpdateRates = updateRates;
    auto& animator = object.AddComponent<GPUAnimator>();
    animator.controller = GetController();
    object.SetActive(wasActive);
    return animator;
}

void Figures::ChangeClothes(engine::SceneObject& object, Figure figure) {
    static std::array<int, figureCount> worn{};
    object.GetComponent<engine::MeshRenderer>()->userValue =
        GetLookRow(figure, worn[static_cast<std::size_t>(figure)]++);
}

Figure Figures::PortrayDriver(const ui::Sitter& portrait) {
    Workshop& shop = GetWorkshop();
    const Figure driver = GetDriver(portrait);
    const int row = static_cast<int>(GetLookRow(driver, 0));
    const auto dye = [&](Stuff stuff, engine::Color color) {
        shop.dyes.SetPixel(static_cast<int>(stuff), row, color.WithAlpha(0.0f));
    };
    constexpr float pale = 0.35f; // in the sun a painted skin would be orange
    dye(Stuff::Skin, Lerp(engine::Color::FromHex(portrait.skin), engine::Color::FromHex(0x7A7876), pale));
    dye(Stuff::Hair, engine::Color::FromHex(portrait.hairColor));
    dye(Stuff::Headwear, engine::Color::FromHex(portrait.wear));
    shop.looks->Upload(shop.dyes);
    const FigurePlan plan = PlanDriver(portrait);
    if (std::exchange(shop.plans[static_cast<std::size_t>(driver)], plan) != plan && shop.isBegun) {
        MakeFigure(shop, driver);
    }
    return driver;
}

void Figures::SetSeenThrough(float metres) { GetWorkshop().material->values.SetFloat("_SeenThrough", metres); }

void Figures::BuildInBackground() {
    Workshop& shop = GetWorkshop();
    if (std::exchange(shop.isBegun, true)) {
        return;
    }
    for (BodyKind kind : engine::EnumValues<BodyKind>()) {
        BakeBody(shop, kind);
    }
    for (Figure figure : engine::EnumValues<Figure>()) {
        MakeFigure(shop, figure);
    }
    for (int face = 0; face < faceCount; ++face) {
        shop.MakePiece([&shop, face]() -> std::function<void()> {
            return [&shop, face, picture = PaintFace(face)] { shop.faces->Upload(picture, face); };
        });
    }
}

bool Figures::AreReady() { return GetWorkshop().isBegun && GetWorkshop().openPieces == 0; }

void Figures::Finish() {
    BuildInBackground();
    while (!AreReady()) {
        GetWorkshop().TakeOver();
        std::this_thread::yield();
    }
}

Ref<GPUAnimationData> Figures::GetAnimationData(Figure figure) {
    return GetWorkshop().data[static_cast<std::size_t>(GetPlan(figure).body)];
}

Ref<GPUAnimatorController> Figures::GetController() { return GetPeopleController(); }

} // namespace people
