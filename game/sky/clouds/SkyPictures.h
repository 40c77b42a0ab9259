#pragma once
// SkyPictures: what the sky is put together from, painted once by program. That takes some seconds of a processor, so
// other threads do it from the first picture on; until then the sky is a clear one.

namespace sky {

struct SkyPictures {
    // Hands them to all shaders before each picture of a sky: _HeapTex, _TowerTex, _VeilTex, _StarTex.
    static void ShowInAllPictures();
};

} // namespace sky
