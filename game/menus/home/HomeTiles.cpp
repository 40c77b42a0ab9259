#include "game/menus/home/HomeTiles.h"

#include "engine/assets/Resources.h"
#include "engine/core/Guarded.h"
#include "game/foundation/events/ChannelListeners.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <string_view>
#include <vector>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(HomeTiles)

namespace {

constexpr Vector2 tileSize{122.0f, 126.0f};

std::vector<HomeTile>& GetTiles() {
    static std::vector<HomeTile> tiles; // by their order
    return tiles;
}

Button& AddTile(SceneObject& parent, const char* name, Icon icon, bool hasBar = false) {
    SceneObject& object = AddGlass(parent, name, true, 2.0f, {6, 12, 6, 12}).GetObject();
    object.GetComponent<LinearLayout>()->alignment = ChildAlignment::MiddleCenter;
    FixSize(*object.GetComponent<RectTransform>(), tileSize);
    AddIcon(object, icon, hasBar ? 46.0f : 56.0f);
    AddLine(object, name, 25.0f, colors::snow, true, HorizontalAlignment::Center);
    if (hasBar) {
        FixSize(*AddProgressBar(object, colors::sky).GetObject().GetParent()->GetComponent<RectTransform>(), {96, 16});
    }
    return object.AddComponent<Button>();
}

} // namespace

void AddHomeTile(const HomeTile& tile) {
    std::vector<HomeTile>& tiles = GetTiles();
    std::erase_if(tiles, [&](const HomeTile& each) { return std::string_view(each.name) == tile.name; });
    tiles.insert(std::ranges::upper_bound(tiles, tile.order, {}, &HomeTile::order), tile);
}

// Both rows are lines of one column: so the arrow down leads from "More" to what it has opened, wherever that stands.
HomeTiles& HomeTiles::Add(SceneObject& root, Vector2 place) {
    constexpr Vector2 size{6 * (tileSize.x + gap), 2 * tileSize.y + gap};
    LinearLayout& lines = AddColumn(root, gap);
    lines.expandsWidth = true;
    lines.GetComponent<RectTransform>()->Place({0, 1}, place, size);
    HomeTiles& tiles = lines.GetObject().AddComponent<HomeTiles>();
    tiles.row = &AddRow(lines.GetObject(), gap).GetObject();
    tiles.sheet = &AddRow(lines.GetObject(), gap).GetObject();
    tiles.sheet->SetActive(false);
    return tiles;
}

void HomeTiles::WhenCreated() {
    const Ref<CanvasScreenControllerSO> controller = GetComponentInParents<CanvasScreen>(true)->GetScreenController();
    for (const HomeTile& tile : GetTiles()) {
        Button& button = AddTile(tile.isBehindMore ? *sheet : *row, tile.name, tile.icon, tile.measure != nullptr);
        button.OnClicked.Add(this, [controller, screen = tile.screen] {
            controller->UpdateScreen(screen, ScreenParameter::OpenExclusive());
        });
        if (tile.badge) {
            AddNotificationCard(button.GetObject(), Resources::Load<NotificationDataSO>(tile.badge));
        }
    }
    Button& more = AddTile(*row, "More", Icon::Menu);
    more.OnClicked.Add(this, [this] { ToggleMore(); });
    moreDot = &AddNewsDot(more.GetObject(), 30.0f);
    foundation::ChannelListeners::Connect(GetObject()); // else badges stay as they were at the start
    Refresh();
}

// Whether it is offered. One whose table is broken isn't, and all others are as usual.
static bool Show(const HomeTile& tile, SceneObject& object) {
    bool isOffered = false;
    const bool isWhole = Guarded(tile.name, [&] {
        isOffered = !tile.isOffered || tile.isOffered();
        if (tile.describe) {
            object.GetComponentInChildren<Label>(true)->SetText(tile.describe());
        }
        if (tile.measure) {
            object.FindChild("Progress/Fill")->GetComponent<Image>()->SetFillAmount(tile.measure());
        }
    });
    object.SetActive(isWhole && isOffered);
    return isWhole && isOffered;
}

void HomeTiles::Refresh() {
    bool isAnyBehindMore = false;
    bool isNewsBehindMore = false;
    for (const HomeTile& tile : GetTiles()) {
        if (Show(tile, *(tile.isBehindMore ? *sheet : *row).FindChild(tile.name)) && tile.isBehindMore) {
            isAnyBehindMore = true;
            isNewsBehindMore |= tile.badge && Resources::Load<NotificationDataSO>(tile.badge)->hasNotification;
        }
    }
    moreDot->SetActive(isNewsBehindMore);
    row->FindChild("More")->SetActive(isAnyBehindMore);
}

void HomeTiles::ToggleMore() { sheet->SetActive(!sheet->IsActive()); }

} // namespace menus
