#include "engine/render/PictureTimer.h"

#include "engine/core/FrameTimer.h"
#include "engine/render/GraphicsCard.h"

#include <epoxy/gl.h>

#include <array>
#include <cstddef>

namespace engine {

namespace {

// Questions that the card hasn't answered yet, in a ring.
std::array<GLuint, 4> queries{};
std::size_t asked = 0;
std::size_t answered = 0;

bool CanAsk() {
    static const bool can = GraphicsCard::IsDesktop() && epoxy_gl_version() >= 33;
    return can;
}

void TakeAnswers() {
    while (answered < asked) {
        const GLuint query = queries[answered % queries.size()];
        GLint isThere = 0;
        glGetQueryObjectiv(query, GL_QUERY_RESULT_AVAILABLE, &isThere);
        if (!isThere) {
            return;
        }
        GLuint64 nanoseconds = 0;
        glGetQueryObjectui64v(query, GL_QUERY_RESULT, &nanoseconds);
        FrameTimer::SetGraphicsCardTime(static_cast<double>(nanoseconds) * 1e-6);
        ++answered;
    }
}

} // namespace

PictureTimer::PictureTimer() {
    if (!CanAsk()) {
        return;
    }
    if (queries[0] == 0) {
        glGenQueries(static_cast<GLsizei>(queries.size()), queries.data());
    }
    TakeAnswers();
    if (asked - answered < queries.size()) {
        glBeginQuery(GL_TIME_ELAPSED, queries[asked % queries.size()]);
        ++asked;
        _isAsking = true;
    }
}

PictureTimer::~PictureTimer() {
    if (_isAsking) {
        glEndQuery(GL_TIME_ELAPSED);
    }
}

} // namespace engine
