#include "game/people/crowd/LivePoses.h"

#include "game/people/figures/MotionBaker.h"

#include <span>
#include <vector>

namespace people {

static std::shared_ptr<engine::Texture>& GetTexture() {
    static auto& texture = *new std::shared_ptr<engine::Texture>; // never destroyed: people may outlive it at the end
    return texture;
}

static std::vector<int>& GetFreeRows() {
    static auto& rows = *new std::vector<int>;
    return rows;
}

void LivePoses::Open(std::shared_ptr<engine::Texture> texture, int firstRow) {
    GetTexture() = std::move(texture);
    for (int row = rowCount; row-- > 0;) {
        GetFreeRows().push_back(firstRow + row);
    }
}

int LivePoses::TakeRow() {
    if (GetFreeRows().empty()) {
        return -1;
    }
    const int row = GetFreeRows().back();
    GetFreeRows().pop_back();
    return row;
}

void LivePoses::GiveBack(int row) { GetFreeRows().push_back(row); }

void LivePoses::Write(int row, const Poser& poser) {
    std::vector<std::uint16_t> texels;
    AppendTexels(poser, texels);
    GetTexture()->UploadRaw(std::as_bytes(std::span(texels)), 0, row);
}

} // namespace people
