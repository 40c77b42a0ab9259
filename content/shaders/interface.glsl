// Pictures and plain rectangles of the interface.

#include "interface.glsl"

#ifdef FRAGMENT
vec4 GetInterfaceColor() { return GetPicture(quadUv) * quadColor; }
#endif
