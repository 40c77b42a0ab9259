// For passes that draw over the whole picture. A shader includes this file and writes the fragment stage's main; `uv`
// goes from 0 at the bottom left to 1 at the top right.

#ifdef VERTEX
out vec2 uv;

void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    uv = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 1.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 uv;
#endif
