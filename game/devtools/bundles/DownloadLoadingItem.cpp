/*
 * Builds the download panel from top to bottom: a row with icon, name, type and two lamps, then
 * the progress bar, then a row with count and size. The texts start empty and the panel invisible;
 * Add only stores references to the parts, through which others fill and show it.
 */
#include "game/devtools/bundles/DownloadLoadingItem.h"

#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(DownloadLoadingItem)

DownloadLoadingItem& DownloadLoadingItem::Add(SceneObject& screen, bool isWide) {
    SceneObject& paper = AddPanel(screen, isWide ? "Download Bar" : "Download Card", PanelKind::Card).GetObject();
    RectTransform& rect = *paper.GetComponent<RectTransform>();
    // The first pair is the corner of the screen, the second the offset from it: 60 inwards from
    // the right edge, and 40 up from the lower or down from the upper one.
    isWide ? rect.Place({1, 0}, {-60, 40}, {1180, 190}) : rect.Place({1, 1}, {-60, -40}, {760, 190});
    auto& panel = paper.AddComponent<DownloadLoadingItem>();
    panel.detailCanvasGroup = &paper.AddComponent<CanvasGroup>();
    panel.detailCanvasGroup->alpha = 0.0f;
    LinearLayout& lines = paper.AddComponent<LinearLayout>();
    lines.padding = {gap, gap, gap, gap};
    lines.spacing = smallGap;
    lines.expandsWidth = true;
    SceneObject& top = AddRow(paper).GetObject();
    panel.currentDownloadIcon = &AddIcon(top, Icon::Bus, 56, colors::sky);
    panel.currentDownloadObjName = &AddText(top, "", TextKind::Title);
    AddSpace(top);
    panel.downloadType = &AddText(top, "", TextKind::Small, colors::softInk);
    // By reference, so that each new image lands in the panel's own array.
    for (Ref<Image>& lamp : panel.Indication) {
        lamp = &top.AddChild("Lamp").AddComponent<Image>();
        // A radius of 10 on a square of 20 makes the lamp round.
        lamp->box = {.radius = 10};
        lamp->GetComponent<RectTransform>()->SetSize({20, 20});
    }
    panel.ProgressBar = &AddProgressBar(paper);
    SceneObject& foot = AddRow(paper).GetObject();
    panel.overallDownloadCount = &AddText(foot, "", TextKind::Small);
    AddSpace(foot);
    panel.currentDownloadingObjSize = &AddText(foot, "", TextKind::Small);
    return panel;
}

} // namespace devtools
