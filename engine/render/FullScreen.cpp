#include "engine/render/FullScreen.h"

#include "engine/render/FrameCounters.h"
#include "engine/render/ShaderProgram.h"

#include <epoxy/gl.h>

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

void DrawOverTarget(const Material& material, const ShaderValues* more, int vertexCount, Blending blending) {
    static const unsigned withoutVertices = [] {
        unsigned made = 0;
        glGenVertexArrays(1, &made);
        return made;
    }();
    material.GetProgram(ShaderPass::Color).Use({more, &material.values, &ShaderGlobals::Get(), nullptr});
    const bool isBlended = material.renderQueue > RenderQueue::lastOpaque;
    if (isBlended) {
        BeginBlending(blending);
    }
    glDisable(GL_CULL_FACE);
    glBindVertexArray(withoutVertices);
    glDrawArrays(GL_TRIANGLES, 0, vertexCount);
    if (isBlended) {
        EndBlending();
    }
    ++frameCounters.draws;
    ++frameCounters.singles;
}

} // namespace engine
