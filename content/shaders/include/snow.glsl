// Snow on what lies open. Needs surface.glsl.

void LaySnow(inout Surface surface, float cover) {
    surface.color = mix(surface.color, vec3(0.78, 0.82, 0.88), cover);
    surface.smoothness *= 1.0 - cover;
    surface.reflectivity *= 1.0 - cover;
    surface.water *= 1.0 - cover;
}
