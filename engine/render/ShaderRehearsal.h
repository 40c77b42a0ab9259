#pragma once
// ShaderRehearsal: other threads draw with each shader program before the window does, so that no picture of a ride
// waits for a compiler.
//
// Drivers compile a program when something is first drawn with it, for the targets and textures that are there then:
// without a graphics card that takes as long as ten pictures. They keep what they have compiled on the disk, and from
// there it takes some milliseconds. So the window shows things with the program that they had until now, or leaves them
// out, until the new one has been rehearsed. Pictures that are kept, as photographs, wait for their programs, and so do
// words and the last passes over the world, without which nothing could be seen: theirs are small.

#include "engine/render/Material.h"

#include <memory>

namespace engine {

class ShaderRehearsal {
public:
    // While one lives, drawing code waits for programs, or leaves out what has none yet. It waits unless told
    // otherwise.
    class Patience {
    public:
        explicit Patience(bool waits);
        ~Patience();
        Patience(const Patience&) = delete;
        Patience& operator=(const Patience&) = delete;

        bool HasLeftOut() const; // anything, since it began

    private:
        bool _didWait;
        int _leftOutBefore;
    };
    static bool IsWaiting();

    // Before each picture of the window: some of the programs that have been rehearsed can be drawn with from now on.
    static void TakeOver();

    // For Material, when all else is set: makes the variant's program the current one. False when drawing with it, like
    // this and into the bound targets, would wait for the compiler: then that is rehearsed from now on.
    static bool Use(const std::shared_ptr<Shader>& shader, ShaderVariant& variant, const ShaderSources& values,
                    DrawStyle style);
    // The same for a variant that another one is to replace: it isn't rehearsed any more.
    static bool UseUntilReplaced(const ShaderVariant& variant, const ShaderSources& values, DrawStyle style);

    // For drawing code, about what was never drawn before: whether it's left out, as this picture has brought enough to
    // the graphics card.
    static bool LeavesOutNew();
};

} // namespace engine
