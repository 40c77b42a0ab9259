#pragma once
// ShaderWarmUp: makes shader programs while nobody looks on. Light and weather switch keywords for all shaders at once,
// and each set of them needs programs of its own, also for what comes into view later.
//
//   while (!ShaderWarmUp::MakeSome(lightKeywords, 0.1)) { co_await NextFrame(); }

#include "engine/render/Shader.h"

#include <memory>
#include <span>
#include <string_view>

namespace engine {

class ShaderWarmUp {
public:
    // For materials: this is what they draw with.
    static void Expect(const std::shared_ptr<Shader>& shader, const KeywordSet& materialKeywords);

    // Goes on for so many seconds. True when all materials so far have their programs, whichever of these global
    // keywords are on.
    static bool MakeSome(std::span<const std::string_view> globalKeywords, double seconds);
};

} // namespace engine
