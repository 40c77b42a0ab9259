// The pictures of what towns are made of, by the number that a vertex has in the alpha of its colour.

uniform sampler2DArray _Surfaces;
uniform sampler2DArray _ShopSigns; // of the state where the player is
uniform vec4 _LitSurfaces;         // numbers of the first window, the first and last shop, and the lamps

#ifdef FRAGMENT
float GetLayer(Surface surface) { return floor(surface.vertexColor.a * 255.0 + 0.5); }

vec4 GetTownPicture(vec2 uv, float layer) {
    float shopSign = layer - _LitSurfaces.w - 2.0; // the bus's boards lie between the lamps and these
    bool isShopSign = shopSign > -0.5 && shopSign < 3.5;
    return isShopSign ? ReadColor(_ShopSigns, vec3(uv, shopSign)) : ReadColor(_Surfaces, vec3(uv, layer));
}
#endif
