// Colours as they are shown, and the amounts of light that they stand for. Polynomials come within a third of one step of
// 8 bits, and cost a fraction of the powers that they stand for.

vec3 ToLight(vec3 shown) {
    vec3 bright = ((0.33055 * shown + 0.65626) * shown + 0.01419) * shown + 0.00155;
    return mix(bright, shown / 12.92, lessThanEqual(shown, vec3(0.04045)));
}

vec3 ToShown(vec3 light) {
    vec3 root = sqrt(sqrt(light));
    vec3 bright = ((0.95259 - 0.13683 * root) * root + 0.25578) * root - 0.07176;
    return mix(bright, light * 12.92, lessThanEqual(light, vec3(0.0031308)));
}

#ifdef FRAGMENT
// Of pictures that hold colours as they are shown. Reading light from them takes longer where there is no graphics card.
vec4 ReadColor(sampler2DArray pictures, vec3 place) {
    vec4 picture = texture(pictures, place);
    picture.rgb *= (0.305306 * picture.rgb + 0.682171) * picture.rgb + 0.012523;
    return picture;
}
#endif
