// Another number for each pixel, 0..1, as different from those beside it as can be. It hides steps between shades, and
// lets things dissolve.

#ifdef FRAGMENT
float GetFineNoise() { return fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))); }
#endif
