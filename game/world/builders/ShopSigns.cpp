#include "game/world/builders/ShopSigns.h"

#include "engine/scene/Background.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/builders/SurfacePaintings.h"
#include "game/world/builders/Surfaces.h"

#include <span>
#include <utility>
#include <vector>

namespace world {

namespace {

constexpr std::size_t layerCount = signBoards / boardsPerSignSurface;

// Entries of StateLooks.
std::size_t wantedLook = 0;
std::size_t shownLook = 0;

// Without letters, which are written in the main thread only.
SurfacePainter PaintBoards(const StateLook& look, std::size_t layer) {
    SurfacePainter painter(surfacePixels, engine::Color::White(), static_cast<std::uint32_t>(layer) + 1);
    PaintSignBoards(painter, look, static_cast<int>(layer));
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

// Only letters take time of a frame, a board at a time.
engine::Task<engine::Picture> PaintLayer(std::size_t look, std::size_t layer) {
    const StateLook& state = StateLooks::Get().states[look];
    SurfacePainter painter = co_await engine::InBackground([state, layer] { return PaintBoards(state, layer); });
    for (int board = 0; board < boardsPerSignSurface; ++board) {
        co_await engine::TimeLeft();
        WriteSign(painter, state, static_cast<int>(layer), board);
    }
    co_return co_await engine::InBackground(
        [written = std::move(painter)]() mutable { return Finish(std::move(written)); });
}

engine::Task<> ShowLayer(engine::Picture picture, std::size_t layer) {
    constexpr int rows = surfacePixels / 8; // at a time
    const auto bytes = std::as_bytes(std::span(picture.rgba));
    const std::size_t size = bytes.size() / surfacePixels * rows;
    for (int row = 0; row < surfacePixels; row += rows) {
        co_await engine::TimeLeft();
        GetShopSignTexture()->UploadRaw(bytes.subspan(static_cast<std::size_t>(row / rows) * size, size),
                                        static_cast<int>(layer), row);
    }
}

engine::Task<> PaintWhatIsWanted() {
    const PaintersTurn turn;
    std::vector<engine::Picture> pictures;
    for (std::size_t look = wantedLook; shownLook != wantedLook;) {
        if (look != wantedLook) { // he has turned round meanwhile
            look = wantedLook;
            pictures.clear();
        }
        pictures.push_back(co_await PaintLayer(look, pictures.size()));
        if (pictures.size() == layerCount) {
            for (std::size_t layer = 0; layer < layerCount; ++layer) {
                co_await ShowLayer(std::move(pictures[layer]), layer);
            }
            shownLook = look;
        }
    }
}

} // namespace

std::shared_ptr<engine::Texture> GetShopSignTexture() {
    static const std::shared_ptr<engine::Texture> texture = [] {
        auto made = engine::Texture::Create(surfacePixels, surfacePixels, {.layers = layerCount, .isSrgb = false});
        for (std::size_t layer = 0; layer < layerCount; ++layer) {
            const StateLook& look = StateLooks::Get().states[shownLook];
            SurfacePainter painter = PaintBoards(look, layer);
            for (int board = 0; board < boardsPerSignSurface; ++board) {
                WriteSign(painter, look, static_cast<int>(layer), board);
            }
            made->Upload(Finish(std::move(painter)), static_cast<int>(layer));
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
