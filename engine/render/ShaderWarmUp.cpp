#include "engine/render/ShaderWarmUp.h"

#include "engine/render/GraphicsCard.h"

#include <chrono>
#include <set>
#include <utility>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

std::set<std::pair<std::shared_ptr<Shader>, KeywordSet>>& GetExpected() {
    static std::set<std::pair<std::shared_ptr<Shader>, KeywordSet>> expected;
    return expected;
}

bool MakeSomeForThisLight(Clock::time_point end) {
    for (const auto& [shader, keywords] : GetExpected()) {
        shader->GetProgram(keywords);
        if (shader->HasOwnShadow(keywords)) {
            shader->GetProgram(keywords, ShaderPass::Shadow);
        }
        if (Clock::now() >= end) {
            return false;
        }
    }
    return true;
}

} // namespace

void ShaderWarmUp::Expect(const std::shared_ptr<Shader>& shader, const KeywordSet& materialKeywords) {
    GetExpected().emplace(shader, materialKeywords);
}

bool ShaderWarmUp::MakeSome(std::span<const std::string_view> globalKeywords, double seconds) {
    GraphicsCard::Need();
    const Clock::time_point end =
        Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
    unsigned before = 0;
    for (std::size_t i = 0; i < globalKeywords.size(); ++i) {
        before |= ShaderGlobals::HasKeyword(globalKeywords[i]) ? 1u << i : 0u;
    }
    const auto choose = [globalKeywords](unsigned set) {
        for (std::size_t i = 0; i < globalKeywords.size(); ++i) {
            ShaderGlobals::SetKeyword(globalKeywords[i], (set >> i & 1) != 0);
        }
    };
    bool isDone = true;
    for (unsigned set = 0; isDone && set < 1u << globalKeywords.size(); ++set) {
        choose(set);
        isDone = MakeSomeForThisLight(end);
    }
    choose(before);
    return isDone;
}

} // namespace engine
