R"glsl(
// Passes over whole pictures. Corners come with x and y from 0 to 1 over the viewport.
#ifdef VERTEX
out vec2 v_Uv;

void main() {
    gl_Position = vec4(a_Position.xy * 2.0 - 1.0, 0.0, 1.0);
    v_Uv = a_Uv.xy;
}

#else
in vec2 v_Uv;
uniform sampler2D _MainTex;

void main() {
    o_Color = texture(_MainTex, v_Uv);
}
#endif
)glsl"
