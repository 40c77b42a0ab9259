#pragma once
// GraphicsCard: what all code that draws shares: the connection, and letting go of what stands there.

namespace engine {

class GraphicsCard {
public:
    // Opens it in memory when there is no window, as for tests and pictures from the command line.
    static void Need();

    // False where there is only OpenGL ES, as on phones.
    static bool IsDesktop();

    // Pixels each way that a picture can have.
    static int GetLargestPicture();
    // Whether its memory has run out since the last call.
    static bool HasRunOutOfMemory();

    // Before drawing into a texture that is read for long. Software that stands in for a card remembers what the last of
    // the pictures under way were drawn into, and waits for all that is drawn wherever such a texture is read, even
    // minutes later. With nothing else under way it forgets the texture with the next picture.
    static void FinishBeforeBaking();

    // From any thread; it is gone at the start of the next picture.
    enum class Kind {
        Texture,
        Buffer,
        Program
    };
    static void Drop(Kind kind, unsigned handle);
    static void DeleteDropped();
};

} // namespace engine
