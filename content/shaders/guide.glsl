// Paint on the road that leads the player: lit as the road is, and by itself just bright enough to be found at night.

#include "surface.glsl"

#ifdef FRAGMENT
void DescribeSurface(inout Surface surface) {
    const float glow = 0.06;
    surface.emission = glow * surface.color;
    surface.alpha *= max(1.0 - 4.0 * GetPeephole(surface.view), 0.0); // it would seem to lie on the bus's roof
}
#endif
