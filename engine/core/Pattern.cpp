/*
 * Compiles an expression with PCRE2 once and searches texts with it, giving the first group or
 * else the whole match. An expression that doesn't compile leaves _code null and finds nothing.
 */
#include "engine/core/Pattern.h"

// pcre2.h needs this before it is included.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <cstdint>

namespace engine {

static const pcre2_code* GetCode(const std::shared_ptr<void>& code) {
    return static_cast<const pcre2_code*>(code.get());
}

Pattern::Pattern(std::string_view expression, bool ignoresCase) {
    int error = 0;
    PCRE2_SIZE place = 0;
    pcre2_code* code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
                                     ignoresCase ? PCRE2_CASELESS : 0u, &error, &place, nullptr);
    _code = {code, [](void* old) { pcre2_code_free(static_cast<pcre2_code*>(old)); }};
}

std::optional<std::string> Pattern::FindGroup(std::string_view text) const {
    if (!_code) {
        return {};
    }
    struct Search {
        pcre2_match_context* limits = pcre2_match_context_create(nullptr);
        pcre2_match_data* found;
        explicit Search(const pcre2_code* code) : found(pcre2_match_data_create_from_pattern(code, nullptr)) {
            // Bounds the backtracking. A search that exceeds it gets a negative result and counts
            // as not found.
            constexpr std::uint32_t mostSteps = 100'000;
            pcre2_set_match_limit(limits, mostSteps);
        }
        ~Search() {
            pcre2_match_data_free(found);
            pcre2_match_context_free(limits);
        }
    };
    const Search search(GetCode(_code));
    const int groups = pcre2_match(GetCode(_code), reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), 0, 0,
                                   search.found, search.limits);
    if (groups < 1) {
        return {};
    }
    const PCRE2_SIZE* ends = pcre2_get_ovector_pointer(search.found);
    // ends holds start and end in pairs, group 0 being the whole match. "v(\d+)" in "v12" gives 0,
    // 3, 1, 3 and so "12"; "(a)|(b)" in "b" leaves group 1 unset and gives the whole "b".
    const int group = groups > 1 && ends[2] != PCRE2_UNSET ? 1 : 0;
    return std::string(text.substr(ends[2 * group], ends[2 * group + 1] - ends[2 * group]));
}

} // namespace engine
