// What a mesh tells of each of its vertices, and a renderer of the copy of the mesh that is drawn.

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition; // in the object's own space
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec4 vertexColor;
layout(location = 4) in vec4 instanceRow0; // of the matrix from the object to offsets from the camera
layout(location = 5) in vec4 instanceRow1;
layout(location = 6) in vec4 instanceRow2;
layout(location = 7) in vec4 instanceTint;
layout(location = 8) in uvec3 instanceBits; // rendering layers, the object's user value, 1 when no shadow falls on it

// From the camera to a place of the object.
vec3 ToOffset(vec3 place) {
    vec4 position = vec4(place, 1.0);
    return vec3(dot(instanceRow0, position), dot(instanceRow1, position), dot(instanceRow2, position));
}

// A way in the object's own space, as the world sees it.
vec3 Turn(vec3 way) { return vec3(dot(instanceRow0.xyz, way), dot(instanceRow1.xyz, way), dot(instanceRow2.xyz, way)); }
#endif
