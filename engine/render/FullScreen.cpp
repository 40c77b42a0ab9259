#include "engine/render/FullScreen.h"

#include "engine/render/FrameCounters.h"
#include "engine/render/ShaderProgram.h"

#include <epoxy/gl.h>

namespace engine {

void DrawOverTarget(const Material& material, const ShaderValues* more, int vertexCount) {
    static const unsigned withoutVertices = [] {
        unsigned made = 0;
        glGenVertexArrays(1, &made);
        return made;
    }();
    material.GetProgram(ShaderPass::Color).Use({more, &material.values, &ShaderGlobals::Get(), nullptr});
    const bool isBlended = material.renderQueue > RenderQueue::lastOpaque;
    if (isBlended) {
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    glDisable(GL_CULL_FACE);
    glBindVertexArray(withoutVertices);
    glDrawArrays(GL_TRIANGLES, 0, vertexCount);
    if (isBlended) {
        glDisable(GL_BLEND);
    }
    ++frameCounters.draws;
    ++frameCounters.singles;
}

} // namespace engine
