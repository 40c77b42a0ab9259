#pragma once
// LivePoses: rows of the clips' texture for poses that are made for one moment: people on steps, and fades.

#include "engine/render/Texture.h"

#include <memory>

namespace people {

class Poser;

class LivePoses {
public:
    static constexpr int rowCount = 96;

    static void Open(std::shared_ptr<engine::Texture> texture, int firstRow);

    // The row of the texture, or -1 when all are taken.
    static int TakeRow();
    static void GiveBack(int row);
    static void Write(int row, const Poser& poser);
};

} // namespace people
