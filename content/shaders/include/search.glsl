// Looks for what is mirrored in the picture itself. Needs frame.glsl.

uniform sampler2D _BehindGlass; // the picture without glass, at half the size, with distances in alpha

vec2 ToPicture(vec4 clip) { return clip.xy / clip.w * 0.5 + 0.5; }

// Unfiltered, which takes half the time.
vec4 GetBehind(vec2 place) { return texelFetch(_BehindGlass, ivec2(place * 0.5 * pictureSize.xy), 0); }

struct Found {
    vec3 light;
    float share;      // 0 where the picture doesn't show it, and less at its border
    float distance;   // from the eye
    float hiddenFrom; // metres on the way, from where on something near hid it
};

// What one sees from a place in that direction.
Found FindInPicture(vec3 offset, vec3 direction, float firstStep) {
    Found found = Found(vec3(0.0), 0.0, 1000.0, 1000.0);
    // Places along the way are sums: no matrix for each step.
    vec4 start = offsetToClip * vec4(offset, 1.0);
    vec4 along = offsetToClip * vec4(direction, 0.0);
    float before = 0.0;
    float way = firstStep;
    for (int i = 0; i < 12; ++i) {
        vec4 clip = start + along * way;
        vec2 place = ToPicture(clip);
        if (clip.w <= 0.0 || place.y > 1.0 || place.y < 0.0 || abs(place.x - 0.5) > 0.5) {
            return found;
        }
        float behind = clip.w - GetBehind(place).a;
        if (behind > 0.0 && behind < (way - before) * 1.5 + 0.4) {
            for (int j = 0; j < 3; ++j) {
                float middle = 0.5 * (before + way);
                clip = start + along * middle;
                place = ToPicture(clip);
                if (clip.w > GetBehind(place).a) {
                    way = middle;
                } else {
                    before = middle;
                }
            }
            vec4 hit = GetBehind(place);
            float row = 0.001 * hit.a * hit.a; // metres of road that one row of the picture spans there
            if (abs(clip.w - hit.a) > 0.2 + 0.5 * (way - before) + 0.01 * hit.a + row) {
                found.hiddenFrom = min(found.hiddenFrom, way); // it went by below or behind
                return found;
            }
            vec2 border = clamp((1.0 - abs(place * 2.0 - 1.0)) * 5.0, 0.0, 1.0);
            return Found(min(hit.rgb, vec3(24.0)), border.x * border.y, hit.a, found.hiddenFrom);
        }
        if (behind > 0.0) {
            found.hiddenFrom = min(found.hiddenFrom, way);
        }
        before = way;
        way *= 1.55;
    }
    return found;
}
