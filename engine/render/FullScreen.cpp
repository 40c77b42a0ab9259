#include "engine/render/FullScreen.h"

#include "engine/render/FrameCounters.h"
#include "engine/render/MeshFormat.h"
#include "engine/render/RenderTargets.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <set>

namespace engine {

static void BeginBlending(Blending blending) {
    glEnable(GL_BLEND);
    if (blending == Blending::OnWater) { // 1 less its alpha is below 0 there, and is taken away
        glBlendEquation(GL_FUNC_REVERSE_SUBTRACT);
        glBlendFunc(GL_ONE_MINUS_DST_ALPHA, GL_ONE);
    } else {
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
}

static void EndBlending() {
    glBlendEquation(GL_FUNC_ADD);
    glDisable(GL_BLEND);
}

// Targets that nothing was drawn over, as a shader is still on its way. What would read them is left out, too: so an
// effect of several passes appears once all of them are there.
static std::set<ObjectId> unpainted;

static bool ReadsUnpainted(const ShaderSources& sources) {
    return !unpainted.empty() && std::ranges::any_of(sources, [](const ShaderValues* values) {
        return values && std::ranges::any_of(values->GetAll(), [](const ShaderValues::Entry& entry) {
                   const auto* const texture = std::get_if<std::shared_ptr<Texture>>(&entry.value);
                   return texture && *texture && unpainted.contains((*texture)->GetId());
               });
    });
}

static DrawStyle GetStyle(bool isBlended, Blending blending) {
    if (!isBlended) {
        return DrawStyle::Whole;
    }
    return blending == Blending::OnWater ? DrawStyle::WholeOnWater : DrawStyle::BlendedWhole;
}

bool DrawOverTarget(const Material& material, const ShaderValues* more, int vertexCount, Blending blending) {
    const bool isBlended = material.renderQueue > RenderQueue::lastOpaque;
    if (isBlended) {
        BeginBlending(blending);
    }
    glDisable(GL_CULL_FACE);
    BindNoMesh();
    const ShaderSources values{more, &material.values, &ShaderGlobals::Get(), nullptr};
    const bool isThere =
        material.Use(ShaderPass::Color, values, GetStyle(isBlended, blending)) && !ReadsUnpainted(values);
    if (isThere) {
        glDrawArrays(GL_TRIANGLES, 0, vertexCount);
        ++frameCounters.draws;
        ++frameCounters.singles;
    }
    if (const Texture* const target = RenderTargets::GetBound().color; target && !isBlended) {
        isThere ? void(unpainted.erase(target->GetId())) : void(unpainted.insert(target->GetId()));
    }
    if (isBlended) {
        EndBlending();
    }
    return isThere;
}

} // namespace engine
