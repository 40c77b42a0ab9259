#pragma once
// CanvasScreenCustomData: a way to a screen as data, with what is handed to it: where a task sends the player.

#include "game/ui/screens/CanvasScreenIdSO.h"
#include "game/ui/screens/ScreenParameter.h"

#include <optional>

namespace ui {

GAME_ENUM(CustomDataType, int, None, String, Int, Float, Bool, Object)

class CanvasScreenCustomData : public engine::DataAsset {
    DATA_ASSET(CanvasScreenCustomData, DataAsset)

public:
    engine::Ref<CanvasScreenIdSO> screen;
    ScreenParameter screenParameter;
    engine::Ref<engine::Object> customObject;
    CustomDataType customDataType = CustomDataType::None;
    std::string customData;

    FIELDS(screen, screenParameter, customObject, customDataType, customData)
};

// `parameter` with data of this type: the object, or what the text says. None when the text says no such thing.
std::optional<ScreenParameter> WithCustomData(ScreenParameter parameter, CustomDataType type, const std::string& text,
                                              engine::Ref<engine::Object> object);

} // namespace ui
