#pragma once
// Pattern: a regular expression that is looked for anywhere in a text.
//
//   static const Pattern model("Adreno\\D*(\\d{3})");
//   if (const std::optional<std::string> number = model.FindGroup(graphicsName)) ...
//
// It may come from outside: a search that takes too long gives up and has found nothing.

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class Pattern {
public:
    explicit Pattern(std::string_view expression, bool ignoresCase = false);

    // False for an expression that makes no sense. Nothing is found with it.
    bool IsValid() const { return _code != nullptr; }
    bool IsIn(std::string_view text) const { return FindGroup(text).has_value(); }
    // What its first group has caught, or all when there is no group.
    std::optional<std::string> FindGroup(std::string_view text) const;

private:
    std::shared_ptr<void> _code;
};

} // namespace engine
