#include "game/world/builders/StateBoards.h"

#include "engine/scene/Background.h"
#include "game/world/builders/StateLooks.h"

#include <algorithm>
#include <list>
#include <span>
#include <utility>
#include <vector>

namespace world {

namespace {

std::size_t wantedLook = 0; // entry of StateLooks

struct Shown {
    StateBoards boards;
    std::shared_ptr<engine::Texture> texture;
    std::size_t look;
};

std::list<Shown> shown; // whoever paints holds on to its entries

const StateLook& GetLook(std::size_t look) { return StateLooks::Get().states[look]; }

engine::Picture Finish(SurfacePainter painter, float wear) {
    if (wear > 0.0f) {
        painter.Mottle(wear, 6);
    }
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

// Shared, as each who awaits a task gets a copy of its result, and a picture takes milliseconds to copy.
using SharedPicture = std::shared_ptr<const engine::Picture>;

engine::Task<SharedPicture> PaintLayer(StateBoards boards, std::size_t wanted, int layer) {
    const StateLook& look = GetLook(wanted);
    SurfacePainter painter =
        co_await engine::InBackground([paint = boards.paint, &look, layer] { return paint(look, layer); });
    for (int text = 0; text < boards.textsPerLayer; ++text) {
        co_await engine::TimeLeft();
        boards.write(painter, look, layer, text);
    }
    co_return co_await engine::InBackground([written = std::move(painter), wear = boards.wear]() mutable {
        return std::make_shared<const engine::Picture>(Finish(std::move(written), wear));
    });
}

engine::Task<> ShowLayer(SharedPicture picture, std::shared_ptr<engine::Texture> texture, int layer) {
    constexpr std::size_t pieces = 8;
    const auto bytes = std::as_bytes(std::span(picture->rgba));
    const std::size_t rows = static_cast<std::size_t>(picture->height) / pieces;
    const std::size_t size = bytes.size() / pieces;
    for (std::size_t piece = 0; piece < pieces; ++piece) {
        texture->UploadRaw(bytes.subspan(piece * size, size), layer, static_cast<int>(piece * rows));
        co_await engine::TimeLeft(); // after the last one, too: the next layer follows in the same frame
    }
}

engine::Task<> PaintWhatIsWanted() {
    const PaintersTurn turn;
    const auto isStale = [](const Shown& each) { return each.look != wantedLook; };
    for (auto next = std::ranges::find_if(shown, isStale); next != shown.end();
         next = std::ranges::find_if(shown, isStale)) {
        const std::size_t look = wantedLook;
        std::vector<SharedPicture> pictures;
        while (look == wantedLook && std::ssize(pictures) < next->boards.layers) { // he may turn round meanwhile
            pictures.push_back(co_await PaintLayer(next->boards, look, static_cast<int>(pictures.size())));
        }
        if (std::ssize(pictures) < next->boards.layers) {
            continue;
        }
        for (int layer = 0; layer < next->boards.layers; ++layer) {
            co_await ShowLayer(pictures[static_cast<std::size_t>(layer)], next->texture, layer);
        }
        next->look = look;
    }
}

} // namespace

std::shared_ptr<engine::Texture> MakeStateBoards(const StateBoards& boards) {
    engine::TextureSettings settings = boards.settings;
    settings.layers = boards.layers;
    auto texture = engine::Texture::Create(boards.width, boards.height, settings);
    const StateLook& look = GetShownLook();
    for (int layer = 0; layer < boards.layers; ++layer) {
        SurfacePainter painter = boards.paint(look, layer);
        for (int text = 0; text < boards.textsPerLayer; ++text) {
            boards.write(painter, look, layer, text);
        }
        texture->Upload(Finish(std::move(painter), boards.wear), layer);
    }
    shown.push_back({boards, texture, wantedLook});
    return texture;
}

const StateLook& GetShownLook() { return GetLook(wantedLook); }

void ShowStateBoards(StateID state) {
    wantedLook = StateLooks::Get().Find(state);
    if (!PaintersTurn::IsTaken()) {
        PaintWhatIsWanted();
    }
}

} // namespace world
