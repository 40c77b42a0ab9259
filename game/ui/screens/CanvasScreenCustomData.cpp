#include "game/ui/screens/CanvasScreenCustomData.h"

#include "engine/core/Text.h"

#include <charconv>

using namespace engine;

namespace ui {

DATA_ASSET_CODE(CanvasScreenCustomData)

// Nothing unless the whole text is a number.
template <class Number>
static ScreenData ReadNumber(std::string_view text) {
    text = Trim(text);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? ScreenData(number) : ScreenData();
}

static ScreenData ReadBool(std::string_view text) {
    const bool isTrue = EqualsIgnoringCase(Trim(text), "true");
    return isTrue || EqualsIgnoringCase(Trim(text), "false") ? ScreenData(isTrue) : ScreenData();
}

std::optional<ScreenParameter> WithCustomData(ScreenParameter parameter, CustomDataType type, const std::string& text,
                                              Ref<Object> object) {
    switch (type) {
    case CustomDataType::None:
        return parameter;
    case CustomDataType::String:
        return parameter.SetData(text);
    case CustomDataType::Object:
        return parameter.SetData(object);
    case CustomDataType::Int:
        parameter.data = ReadNumber<std::int32_t>(text);
        break;
    case CustomDataType::Float:
        parameter.data = ReadNumber<float>(text);
        break;
    case CustomDataType::Bool:
        parameter.data = ReadBool(text);
        break;
    }
    return parameter.data ? std::optional(parameter) : std::nullopt;
}

} // namespace ui
