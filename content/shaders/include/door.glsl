// The door of a vehicle that carries passengers: two leaves, which turn inwards at their outer ends.

uniform vec4 _Door; // its hinges along x, its back and front along z

// From the third number of the instance's tint.
float GetDoorOpening(float rolled) { return floor(rolled / 6.2831853) / 255.0; }

#ifdef VERTEX
void TurnLeaf(inout vec3 place, inout vec3 normal) {
    float opened = GetDoorOpening(instanceTint.z);
    if (opened <= 0.0) {
        return;
    }
    bool isBack = place.z < 0.5 * (_Door.y + _Door.z);
    float angle = radians(82.0) * opened * (isBack ? 1.0 : -1.0);
    float s = sin(angle);
    float c = cos(angle);
    vec2 hinge = vec2(_Door.x, isBack ? _Door.y : _Door.z);
    vec2 from = place.xz - hinge;
    place.xz = hinge + vec2(c * from.x + s * from.y, c * from.y - s * from.x);
    normal.xz = vec2(c * normal.x + s * normal.z, c * normal.z - s * normal.x);
}
#endif
