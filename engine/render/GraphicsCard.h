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

    // Before drawing into a texture that many pictures will read. Without a graphics card this waits for all that is
    // being drawn; with one it does nothing.
    // Drivers that do without one work on several passes at once, each in a slot that remembers its target until the
    // slot is taken again. Whatever reads a remembered target waits for all drawing, and slots that are seldom needed
    // remember theirs for minutes. With nothing else under way a pass gets the first slot, which the next one takes.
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
