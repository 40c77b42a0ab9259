#include "engine/render/Renderer.h"

#include "engine/core/Guarded.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/device/Window.h"
#include "engine/maths/Noise.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPicture.h"
#include "engine/render/FrameCounters.h"
#include "engine/render/FullScreen.h"
#include "engine/render/GraphicsCard.h"
#include "engine/render/InterfaceDrawing.h"
#include "engine/render/PictureTimer.h"
#include "engine/render/RenderTargets.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderRehearsal.h"
#include "engine/render/Stills.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

AskedDraws askedDraws;
RenderCounters shownCounters;
bool isWhole = true;

Picture PaintNoise() {
    constexpr int size = 256;
    constexpr int hills = 8;
    Picture picture = Picture::Filled(size, size, Color::White());
    ParallelFor(size, 16, [&](std::size_t first, std::size_t end) {
        for (int y = static_cast<int>(first); y < static_cast<int>(end); ++y) {
            for (int x = 0; x < size; ++x) {
                const Vector2 place{static_cast<float>(x) * hills / size, static_cast<float>(y) * hills / size};
                const float height = Clamp01(FractalNoise(place, 5, 3, hills) * 1.5f - 0.25f); // uses the whole range
                picture.SetPixel(x, y, {height, height, height, 1.0f});
            }
        }
    });
    return picture;
}

// Of four bytes a texel, though all say the same: without a graphics card single ones take twice as long to read.
std::shared_ptr<Texture> MakeNoise(const Picture& picture, bool hasMips) {
    std::shared_ptr<Texture> texture =
        Texture::Create(picture.width, picture.height, {.isSrgb = false, .hasMips = hasMips});
    texture->Upload(picture);
    return texture;
}

// What every shader may read, whoever cleared the globals.
void SetGlobals() {
    static const auto [noise, coarseNoise] = [] {
        const Picture painted = PaintNoise();
        return std::pair(MakeNoise(painted, true), MakeNoise(painted.Shrunk(8), false));
    }();
    ShaderGlobals::Get().SetTexture("_NoiseTex", noise);
    ShaderGlobals::Get().SetTexture("_CoarseNoiseTex", coarseNoise);
    ShaderGlobals::Get().SetTexture("_ReflectionCube", SceneLighting::Get().reflection);
}

// Around all that is drawn at once. A camera may be drawn on demand while another one's picture is only prepared.
class PictureSession {
public:
    PictureSession() {
        if (depth == 0) {
            GraphicsCard::Need();
            GraphicsCard::DeleteDropped();
            ShaderProgram::ForgetBound();
            ForgetUnpainted();
            ShaderProgram::changeCount = 0;
            frameCounters = {};
            SetGlobals();
        }
        ++depth; // last: without a graphics card it has thrown by now
    }

    ~PictureSession() {
        if (--depth > 0) {
            return;
        }
        RenderTargets::EndPicture();
        frameCounters.materialChanges = ShaderProgram::changeCount;
        frameCounters.textureMemory = Texture::GetTotalMemory();
        frameCounters.meshMemory = Mesh::GetTotalMemory();
        frameCounters.frame = Time::GetFrameCount();
        shownCounters = frameCounters;
    }

    static bool IsOpen() { return depth > 0; }

private:
    static inline int depth = 0;
};

void DrawCamera(Camera& camera, const std::shared_ptr<Texture>& target) {
    const Ref<Camera> ref(&camera);
    Guarded("drawing a camera", [&] {
        Camera::OnBeforeAny.Raise(camera);
        if (ref) {
            CameraPicture::Draw(camera, target, askedDraws);
            Camera::OnAfterAny.Raise(camera);
        }
    });
    askedDraws.Clear();
}

void DrawScreenInterface(InterfaceDrawing& drawing, const Texture& screen) {
    RenderTargets::Bind(&screen, nullptr);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    Guarded("drawing the interface", [&drawing] { InterfaceDrawing::OnScreen.Raise(drawing); });
    glDisable(GL_BLEND);
}

Matrix4x4 PixelsToClip(Vector2 size) {
    Matrix4x4 matrix;
    matrix.At(0, 0) = 2.0f / size.x;
    matrix.At(1, 1) = 2.0f / size.y;
    matrix.At(0, 3) = -1.0f;
    matrix.At(1, 3) = -1.0f;
    return matrix;
}

} // namespace

// --- What hooks work with ---

std::shared_ptr<Texture> RenderContext::CopyColor() const {
    std::shared_ptr<Texture> copy = RenderTargets::Take(color->GetWidth(), color->GetHeight(), color->GetSettings());
    RenderTargets::Copy(*color, copy.get());
    return copy;
}

std::shared_ptr<Texture> RenderContext::GetTemporary(int width, int height, const TextureSettings& settings) const {
    return RenderTargets::Take(width, height, settings);
}

bool RenderContext::DrawFullScreen(const Material& material, const std::shared_ptr<Texture>& target,
                                   Blending blending) const {
    RenderTargets::Bind(target ? target.get() : color.get(), nullptr);
    glDisable(GL_DEPTH_TEST);
    const bool isDrawn = DrawOverTarget(material, nullptr, 3, blending);
    glEnable(GL_DEPTH_TEST);
    return isDrawn;
}

void RenderContext::DrawSpots(const Material& material, int count) const {
    RenderTargets::Bind(color.get(), nullptr);
    glDisable(GL_DEPTH_TEST);
    DrawOverTarget(material, nullptr, 6 * count);
    glEnable(GL_DEPTH_TEST);
}

// --- What is drawn ---

void Renderer::Draw(const InstancedDraw& draw) {
    if (!draw.mesh || !draw.material || draw.submesh < 0 || draw.submesh >= draw.mesh->GetSubmeshCount()) {
        throw std::invalid_argument("an instanced draw needs a mesh with that submesh, and a material");
    }
    if (!draw.tints.empty() && draw.tints.size() != draw.places.size()) {
        throw std::invalid_argument("an instanced draw needs a tint for each place, or none");
    }
    AskedDraws::Draw& asked = askedDraws.draws.emplace_back(draw, askedDraws.instances.size(), draw.places.size());
    asked.draw.places = {}; // only lent
    asked.draw.tints = {};
    for (std::size_t i = 0; i < draw.places.size(); ++i) {
        Instance& instance = askedDraws.instances.emplace_back();
        const Matrix4x4& place = draw.places[i];
        for (int row = 0; row < 3; ++row) {
            instance.rows[row] = {place.At(row, 0), place.At(row, 1), place.At(row, 2), place.At(row, 3)};
        }
        instance.tint = draw.tints.empty() ? instance.tint : draw.tints[i];
        instance.renderingLayers = draw.renderingLayers;
    }
}

std::shared_ptr<Texture> Renderer::DrawScreen(int width, int height) {
    const PictureSession session;
    const std::shared_ptr<Texture> screen =
        RenderTargets::Take(width, height, {.isSrgb = false, .hasMips = false, .isTarget = true});
    RenderTargets::Bind(screen.get(), nullptr);
    glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT);
    Guarded("preparing the interface", [] { InterfaceDrawing::BeforeCameras.Raise(); });
    std::vector<Ref<Camera>> cameras = Camera::GetAll();
    std::ranges::stable_sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->order; });
    for (const Ref<Camera>& camera : cameras) {
        if (camera && camera->IsActiveAndEnabled()) { // an earlier one's listeners may have changed that
            DrawCamera(*camera, camera->target ? camera->target : screen);
        }
    }
    const Vector2 size = Window::GetSize();
    InterfaceDrawing drawing(PixelsToClip(size), Vector3::Zero(), size, *screen);
    DrawScreenInterface(drawing, *screen);
    return screen;
}

void Renderer::DrawFrame() {
    Window::ShowFinished();
    Stills::TakeAsked();
    if (!Window::IsOpen() || Window::IsHeadless()) {
        return;
    }
    Stills::SaveWhenAsked();
    const PictureSession session;
    const ShaderRehearsal::Patience leavesOut(false);
    ShaderRehearsal::TakeOver();
    const PictureTimer timer;
    const Vector2 size = Window::GetSize();
    const int width = static_cast<int>(size.x);
    const int height = static_cast<int>(size.y);
    const std::shared_ptr<Texture> screen = DrawScreen(width, height);
    RenderTargets::Copy(*screen, nullptr);
    isWhole = !leavesOut.HasLeftOut();
}

bool Renderer::IsWhole() { return isWhole; }

void Renderer::DrawNow(Camera& camera) {
    if (!camera.target) {
        Log::Warning(camera.Describe() + " was asked for a picture, but has no texture to draw it into.");
        return;
    }
    const bool isWithinAnother = PictureSession::IsOpen();
    const PictureSession session;
    AskedDraws forOuterPicture;
    if (isWithinAnother) {
        std::swap(forOuterPicture, askedDraws);
    }
    DrawCamera(camera, camera.target);
    std::swap(forOuterPicture, askedDraws);
}

Picture Renderer::TakePicture(int width, int height, int supersampling) {
    if (width <= 0 || height <= 0 || supersampling <= 0) {
        throw std::invalid_argument("a picture needs at least one pixel");
    }
    GraphicsCard::Need();
    const auto refuse = [=] {
        throw std::runtime_error("a picture of " + std::to_string(width * supersampling) + "x" +
                                 std::to_string(height * supersampling) +
                                 " pixels is too large for this graphics card");
    };
    if (std::max(width, height) * supersampling > GraphicsCard::GetLargestPicture()) {
        refuse();
    }
    struct Pretence { // ends also when something is thrown
        bool smoothedEdges = smoothsEdges;
        float usualScale = renderScale;

        explicit Pretence(Vector2 size) {
            _isStill = true;
            Window::PretendSize(size);
            OnBeforeStill.Raise();
        }

        ~Pretence() {
            smoothsEdges = smoothedEdges;
            renderScale = usualScale;
            _isStill = false;
            Window::PretendSize({});
            OnAfterStill.Raise();
        }
    };

    const Pretence pretence({static_cast<float>(width), static_cast<float>(height)});
    GraphicsCard::HasRunOutOfMemory();
    smoothsEdges &= supersampling == 1;
    renderScale = supersampling == 1 ? renderScale : 1.0f;
    Picture picture = DrawScreen(width * supersampling, height * supersampling)->Read();
    if (GraphicsCard::HasRunOutOfMemory()) {
        refuse();
    }
    return supersampling == 1 ? std::move(picture) : picture.Shrunk(supersampling);
}

bool Renderer::DrawInto(const std::shared_ptr<Texture>& target, const Material& material, int layer) {
    GraphicsCard::Need();
    if (target->GetSettings().hasMips) { // most others are drawn into for each picture, which would wait each time
        GraphicsCard::FinishBeforeBaking();
    }
    RenderTargets::Bind(target.get(), nullptr, layer);
    const bool isDrawn = DrawOverTarget(material);
    if (isDrawn) {
        target->GenerateMips();
    }
    return isDrawn;
}

bool Renderer::DrawSpotsInto(const std::shared_ptr<Texture>& target, const Material& material, int count) {
    GraphicsCard::Need();
    RenderTargets::Bind(target.get(), nullptr);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    return count == 0 || DrawOverTarget(material, nullptr, 6 * count);
}

const RenderCounters& Renderer::GetCounters() { return shownCounters; }

} // namespace engine
