#pragma once
// DownloadLoadingItem: the panel that shows what is being downloaded, and how far it is. Nobody sees it before.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <array>

namespace devtools {

namespace myColors {
inline constexpr engine::Color logoGold = engine::Color::FromHex(0xEECE75);
inline constexpr engine::Color logoGoldDark = engine::Color::FromHex(0xFFBC00);
} // namespace myColors

class DownloadLoadingItem : public engine::Component {
    COMPONENT(DownloadLoadingItem, Component)

public:
    engine::Ref<engine::Image> currentDownloadIcon;
    engine::Ref<engine::Label> overallDownloadCount; // "1 OF 2 ASSETS"
    engine::Ref<engine::Label> currentDownloadObjName;
    engine::Ref<engine::Label> currentDownloadingObjSize; // "0.4/1.2 MB"
    engine::Ref<engine::Label> downloadType;
    std::array<engine::Ref<engine::Image>, 2> Indication; // take turns at being bright
    engine::Ref<engine::Image> ProgressBar;
    engine::Ref<engine::CanvasGroup> detailCanvasGroup;
    FIELDS(currentDownloadIcon, overallDownloadCount, currentDownloadObjName, currentDownloadingObjSize, downloadType,
           Indication, ProgressBar, detailCanvasGroup)

    // A wide one lies along the screen's lower edge, the other one is a card.
    static DownloadLoadingItem& Add(engine::SceneObject& screen, bool isWide);
};

} // namespace devtools
