#include "engine/render/ShaderRehearsal.h"

#include "engine/core/Guarded.h"
#include "engine/core/OwnThreads.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/device/Window.h"
#include "engine/render/MeshFormat.h"
#include "engine/render/RenderTargets.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/SunShadow.h"
#include "engine/render/UploadTimer.h"

#include <epoxy/gl.h>

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <bit>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

// Besides program, textures and targets: all of the game's settings that drivers compile for.
struct DrawState {
    bool hasMesh;
    bool isBlended;
    std::array<GLint, 3> blending; // equation, source, target
    std::array<GLboolean, 4> writesColor;
    bool testsDepth;
    GLboolean writesDepth;

    static DrawState Read() {
        DrawState state{};
        GLint hasMesh = 0;
        glGetVertexAttribiv(0, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &hasMesh);
        state.hasMesh = hasMesh != 0;
        state.isBlended = glIsEnabled(GL_BLEND);
        glGetIntegerv(GL_BLEND_EQUATION_RGB, &state.blending[0]);
        glGetIntegerv(GL_BLEND_SRC_RGB, &state.blending[1]);
        glGetIntegerv(GL_BLEND_DST_RGB, &state.blending[2]);
        glGetBooleanv(GL_COLOR_WRITEMASK, state.writesColor.data());
        state.testsDepth = glIsEnabled(GL_DEPTH_TEST);
        glGetBooleanv(GL_DEPTH_WRITEMASK, &state.writesDepth);
        return state;
    }

    void Set() const {
        const auto enable = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
        enable(GL_BLEND, isBlended);
        glBlendEquation(static_cast<GLenum>(blending[0]));
        glBlendFunc(static_cast<GLenum>(blending[1]), static_cast<GLenum>(blending[2]));
        glColorMask(writesColor[0], writesColor[1], writesColor[2], writesColor[3]);
        enable(GL_DEPTH_TEST, testsDepth);
        glDepthFunc(GL_LEQUAL);
        glDepthMask(writesDepth);
    }
};

// All that a driver compiles a program for, as a number.
std::uint64_t GetDraw(std::uint64_t textureKinds, DrawStyle style) {
    return (textureKinds * 8 + static_cast<std::uint64_t>(style)) * 4096 +
           static_cast<std::uint64_t>(RenderTargets::GetBound().kind);
}

// What one program is drawn with for the first time: small textures of the same kinds do.
struct Rehearsal {
    std::shared_ptr<Shader> shader;
    std::string definitions;
    DrawStyle style;
    std::uint64_t draw; // 0 while nobody knows: there was no program
    DrawState state;
    std::shared_ptr<Texture> color;
    std::shared_ptr<Texture> depth;
    ShaderValues textures;
    std::int64_t lastFrame; // that lacked it

    void Run();
};

unsigned GetZeros() {
    thread_local const unsigned zeros = [] {
        const std::array<std::byte, 4096> nothing{};
        unsigned made = 0;
        glGenBuffers(1, &made);
        glBindBuffer(GL_ARRAY_BUFFER, made);
        glBufferData(GL_ARRAY_BUFFER, nothing.size(), nothing.data(), GL_STATIC_DRAW);
        return made;
    }();
    return zeros;
}

void BindEmptyMesh() {
    const unsigned zeros = GetZeros();
    BindMeshFormat();
    glBindVertexBuffer(0, zeros, 0, sizeof(PackedVertex));
    glBindVertexBuffer(1, zeros, 0, sizeof(Instance));
    // Drivers read corners in another way once their buffers have often changed, as they do in a picture.
    thread_local GLintptr changes = 0;
    for (; changes < 8; ++changes) {
        glBindVertexBuffer(0, zeros, changes * 4, sizeof(PackedVertex));
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
}

// One triangle without a size.
void Rehearsal::Run() {
    std::string error;
    const std::unique_ptr<ShaderProgram> program = shader->Compile(definitions, error);
    if (!program) {
        return; // whoever draws with it says why
    }
    RenderTargets::Bind(color.get(), depth.get());
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, GetZeros()); // FrameValues: else cards may read any number of lamps
    state.Set();
    const std::uint64_t drawn = GetDraw(program->Use({&textures}), style);
    draw = draw == 0 ? drawn : draw;
    state.hasMesh ? BindEmptyMesh() : BindNoMesh();
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glFinish();
}

class Stage {
public:
    Stage() {
        constexpr int mostThreads = 6;
        for (int i = 0; i < std::min(GetWorkerCount(), mostThreads); ++i) {
            if (const Window::SideContext context = Window::OpenSideContext()) {
                ++_threadCount;
                RunOnOwnThread([this, context] { Work(context); }); // a driver can't be told to give up
            }
        }
    }

    bool HasThreads() const { return _threadCount > 0; }

    void Ask(Rehearsal rehearsal) {
        {
            const std::scoped_lock lock(_mutex);
            _asked.push_back(std::move(rehearsal));
        }
        _changed.notify_one();
    }

    // Another frame lacks it.
    void AskAgain(const Shader& shader, const std::string& definitions, std::uint64_t draw) {
        const std::scoped_lock lock(_mutex);
        const auto asked = std::ranges::find_if(_asked, [&](const Rehearsal& one) {
            return one.shader.get() == &shader && one.draw == draw && one.definitions == definitions;
        });
        if (asked != _asked.end()) { // else a thread has it
            asked->lastFrame = Time::GetFrameCount();
        }
    }

    bool TakeDone(Rehearsal& rehearsal) {
        const std::scoped_lock lock(_mutex);
        if (_done.empty()) {
            return false;
        }
        rehearsal = std::move(_done.front());
        _done.pop_front();
        return true;
    }

private:
    void Work(const Window::SideContext& context) {
        constexpr int politeness = 10; // whoever draws or builds the world comes first
        setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), politeness);
        if (!context.Use()) {
            --_threadCount; // without any, the window makes all programs itself
            return;
        }
        while (!IsEnding()) {
            std::unique_lock lock(_mutex);
            if (!_changed.wait_for(lock, std::chrono::milliseconds(100), [this] { return !_asked.empty(); })) {
                continue;
            }
            // The first one that the latest frame lacks: light may have changed since others were asked for.
            const auto wanted = std::ranges::max_element(_asked, {}, &Rehearsal::lastFrame);
            Rehearsal next = std::move(*wanted);
            _asked.erase(wanted);
            lock.unlock();
            Guarded("rehearsing a shader", [&next] { next.Run(); });
            lock.lock();
            _done.push_back(std::move(next));
        }
    }

    std::atomic<int> _threadCount = 0; // that can draw
    std::mutex _mutex;                 // of all below
    std::condition_variable _changed;
    std::vector<Rehearsal> _asked;
    std::deque<Rehearsal> _done;
};

Stage& GetStage() {
    static Stage* stage = new Stage; // its threads may still be there when the program ends
    return *stage;
}

bool isWaiting = true;
int leftOut = 0; // draws

// --- Textures of the same kinds ---

std::shared_ptr<Texture> MakeAlike(const Texture& texture) {
    TextureSettings settings = texture.GetSettings();
    settings.hasMips = texture.GetMipCount() > 1;
    settings.layers = std::min(settings.layers, 2);
    // Drivers compile other programs for sizes that are no powers of two.
    const auto shrink = [](int size) { return std::has_single_bit(static_cast<unsigned>(size)) ? 4 : 3; };
    return Texture::Create(shrink(texture.GetWidth()), shrink(texture.GetHeight()), settings);
}

std::shared_ptr<Texture> GetAlike(const Texture& texture, bool isShadow) {
    static std::map<std::pair<unsigned, bool>, std::shared_ptr<Texture>> made;
    std::shared_ptr<Texture>& alike = made[{texture.GetKind(), isShadow}];
    if (!alike) {
        alike = isShadow ? TakeShadowMap(4, 4) : MakeAlike(texture);
        alike->GetHandle(); // other threads only read it
    }
    return alike;
}

ShaderValues GetTexturesAlike(const Shader& shader, const ShaderSources& values) {
    ShaderValues alike;
    for (const ShaderProperty& property : shader.GetProperties()) {
        if (!property.type.starts_with("sampler")) {
            continue;
        }
        const ShaderValue* value = ShaderProgram::FindValue(values, ShaderName(property.name));
        value = value ? value : &property.defaultValue;
        const auto* const texture = std::get_if<std::shared_ptr<Texture>>(value);
        if (texture && *texture) {
            alike.SetTexture(property.name, GetAlike(**texture, property.type == "sampler2DShadow"));
        }
    }
    return alike;
}

// Each thread draws into one of its own.
std::shared_ptr<Texture> MakeTargetAlike(const Texture* bound) {
    const std::shared_ptr<Texture> target = bound ? MakeAlike(*bound) : nullptr;
    if (target) {
        target->GetHandle();
    }
    return target;
}

} // namespace

ShaderRehearsal::Patience::Patience(bool waits) : _didWait(std::exchange(isWaiting, waits)), _leftOutBefore(leftOut) {}
ShaderRehearsal::Patience::~Patience() { isWaiting = _didWait; }
bool ShaderRehearsal::Patience::HasLeftOut() const { return leftOut != _leftOutBefore; }
bool ShaderRehearsal::IsWaiting() { return isWaiting; }

void ShaderRehearsal::TakeOver() {
    UploadTimer::BeginPicture();
    constexpr std::chrono::milliseconds most(10);
    const Clock::time_point begin = Clock::now();
    Rehearsal done;
    while (Clock::now() - begin < most && GetStage().TakeDone(done)) {
        ShaderVariant& variant = done.shader->FindVariant(done.definitions);
        done.shader->Make(variant);
        variant.rehearsed.push_back(done.draw);
    }
}

bool ShaderRehearsal::LeavesOutNew() {
    constexpr std::chrono::milliseconds most(60);
    if (isWaiting || UploadTimer::GetSpent() < most) {
        return false;
    }
    ++leftOut;
    return true;
}

bool ShaderRehearsal::UseUntilReplaced(const ShaderVariant& variant, const ShaderSources& values, DrawStyle style) {
    return variant.program && std::ranges::find(variant.rehearsed, GetDraw(variant.program->Use(values), style)) !=
                                  variant.rehearsed.end();
}

bool ShaderRehearsal::Use(const std::shared_ptr<Shader>& shader, ShaderVariant& variant, const ShaderSources& values,
                          DrawStyle style) {
    const bool canWait = isWaiting || !GetStage().HasThreads();
    if (canWait) {
        shader->Make(variant);
    }
    const std::uint64_t draw = variant.program ? GetDraw(variant.program->Use(values), style) : 0;
    if (std::ranges::find(variant.rehearsed, draw) != variant.rehearsed.end()) {
        return true;
    }
    if (canWait) {
        variant.rehearsed.push_back(draw);
        return true;
    }
    ++leftOut;
    if (std::ranges::find(variant.asked, draw) != variant.asked.end()) {
        GetStage().AskAgain(*shader, variant.definitions, draw);
        return false;
    }
    variant.asked.push_back(draw);
    const RenderTargets::Bound& bound = RenderTargets::GetBound();
    GetStage().Ask({shader, variant.definitions, style, draw, DrawState::Read(), MakeTargetAlike(bound.color),
                    MakeTargetAlike(bound.depth), GetTexturesAlike(*shader, values), Time::GetFrameCount()});
    return false;
}

} // namespace engine
