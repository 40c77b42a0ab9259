/*
 * Turns an authored text, or an object, into the data of a ScreenParameter. WithCustomData picks
 * the reader by type; a number or bool that can't be read leaves the data empty, which becomes
 * nullopt at the end. None, String and Object return before that check.
 */
#include "game/ui/screens/CanvasScreenCustomData.h"

#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"

using namespace engine;

namespace ui {

DATA_ASSET_CODE(CanvasScreenCustomData)

// Nothing unless the whole text is a number.
template <class Number>
static ScreenData ToNumber(std::string_view text) {
    const std::optional<Number> number = ParseNumber<Number>(Trim(text));
    return number ? ScreenData(*number) : ScreenData();
}

static ScreenData ReadBool(std::string_view text) {
    const bool isTrue = EqualsIgnoringCase(Trim(text), "true");
    // " False " gives data that holds false, while "0" or "yes" gives none.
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
        parameter.data = ToNumber<std::int32_t>(text);
        break;
    case CustomDataType::Float:
        parameter.data = ToNumber<float>(text);
        break;
    case CustomDataType::Bool:
        parameter.data = ReadBool(text);
        break;
    }
    // Asks whether there is data, not what it is: a 0 or a false passes.
    return parameter.data ? std::optional(parameter) : std::nullopt;
}

} // namespace ui
