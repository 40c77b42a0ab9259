#pragma once
// HorizonLandGenerator: paints the land at the horizon on other threads.
//
//   std::unique_ptr<HorizonLandBake> bake = HorizonLandGenerator::Schedule(seed, hasPalms);
//   ...in a later frame: if (bake->IsCompleted()) land = bake->CreateTexture();

#include "engine/render/Texture.h"

#include <future>
#include <memory>
#include <vector>

namespace sky {

class HorizonLandBake {
public:
    HorizonLandBake(int seed, bool hasPalms);

    bool IsCompleted() const;
    // Waits for it if it has to.
    std::shared_ptr<engine::Texture> CreateTexture() const;

private:
    std::shared_future<std::vector<std::byte>> _pixels; // whoever forgets the bake lets it end for nothing
};

struct HorizonLandGenerator {
    static std::unique_ptr<HorizonLandBake> Schedule(int seed, bool hasPalms) {
        return std::make_unique<HorizonLandBake>(seed, hasPalms);
    }
    static std::vector<std::byte> Paint(int seed, bool hasPalms = true);
};

} // namespace sky
