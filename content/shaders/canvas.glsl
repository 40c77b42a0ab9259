// Images and texts as they are.

#include "canvas.glsl"

#ifdef FRAGMENT
void main() { ShowColor(GetCanvasColor()); }
#endif
