#include "game/world/builders/ShopSigns.h"

#include "engine/scene/Background.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/builders/SurfacePaintings.h"
#include "game/world/builders/Surfaces.h"

#include <utility>
#include <vector>

namespace world {

namespace {

constexpr std::size_t layerCount = signBoards / boardsPerSignSurface;

// Entries of StateLooks.
std::size_t wantedLook = 0;
std::size_t shownLook = 0;

// Letters are written in the main thread only; the rest can be done in any.
SurfacePainter WriteLayer(std::size_t look, std::size_t layer) {
    SurfacePainter painter(surfacePixels, engine::Color::White(), static_cast<std::uint32_t>(layer) + 1);
    PaintSigns(painter, StateLooks::Get().states[look], static_cast<int>(layer));
    return painter;
}

engine::Picture Finish(SurfacePainter painter) {
    painter.Mottle(0.07f, 6);
    return painter.GetPicture();
}

// True while somebody paints; also becomes false when his task is ended from outside.
class PaintersTurn {
public:
    static bool IsTaken() { return s_isTaken; }
    PaintersTurn() { s_isTaken = true; }
    ~PaintersTurn() { s_isTaken = false; }
    PaintersTurn(const PaintersTurn&) = delete;
    PaintersTurn& operator=(const PaintersTurn&) = delete;

private:
    static inline bool s_isTaken = false;
};

engine::Task<> PaintWhatIsWanted() {
    const PaintersTurn turn;
    std::vector<engine::Picture> pictures;
    for (std::size_t look = wantedLook; shownLook != wantedLook;) {
        if (look != wantedLook) { // he has turned round meanwhile
            look = wantedLook;
            pictures.clear();
        }
        co_await engine::TimeLeft();
        SurfacePainter written = WriteLayer(look, pictures.size());
        pictures.push_back(co_await engine::InBackground(
            [painter = std::move(written)]() mutable { return Finish(std::move(painter)); }));
        if (pictures.size() == layerCount) {
            for (std::size_t layer = 0; layer < layerCount; ++layer) {
                GetShopSignTexture()->Upload(pictures[layer], static_cast<int>(layer));
            }
            shownLook = look;
        }
    }
}

} // namespace

std::shared_ptr<engine::Texture> GetShopSignTexture() {
    static const std::shared_ptr<engine::Texture> texture = [] {
        auto made = engine::Texture::Create(surfacePixels, surfacePixels, {.layers = layerCount});
        for (std::size_t layer = 0; layer < layerCount; ++layer) {
            made->Upload(Finish(WriteLayer(shownLook, layer)), static_cast<int>(layer));
        }
        return made;
    }();
    return texture;
}

void ShowStateSigns(StateID state) {
    wantedLook = StateLooks::Get().Find(state);
    if (shownLook != wantedLook && !PaintersTurn::IsTaken()) {
        PaintWhatIsWanted();
    }
}

} // namespace world
