#include "engine/render/FullScreen.h"

#include "engine/render/FrameCounters.h"
#include "engine/render/MeshFormat.h"
#include "engine/render/RenderTargets.h"
#include "engine/render/ShaderProgram.h"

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

// Targets that nothing was drawn over in this picture, as a shader is still on its way. What would read them is left
// out, too: so an effect of several passes appears once all of them are there.
static std::set<ObjectId> unpainted;

void ForgetUnpainted() { unpainted.clear(); }

static bool ReadsUnpainted(const Shader& shader, const ShaderSources& sources) {
    return !unpainted.empty() && std::ranges::any_of(shader.GetProperties(), [&](const ShaderProperty& property) {
        const ShaderValue* const value = ShaderProgram::FindValue(sources, ShaderName(property.name));
        const auto* const texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
        return texture && *texture && unpainted.contains((*texture)->GetId());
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
    const bool isThere = material.Use(ShaderPass::Color, values, GetStyle(isBlended, blending)) &&
                         !ReadsUnpainted(*material.GetShader(), values);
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
