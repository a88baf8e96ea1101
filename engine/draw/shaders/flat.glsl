R"glsl(
// User interface, text, sprites, particles, trails: a picture times a colour, without light.
uniform vec4 _Color;
#ifdef TINTED
uniform vec4 _TintColor;
#endif

#ifdef CLIPPED
uniform vec4 _ClipArea;  // corners, in the shape's own space
#endif

// A program can compute the colour of each pixel itself. Then its text has, in front of this file, "#define SHADED" and this
// function:
//     vec4 Shade(vec4 picture, vec4 color, vec4 uv)

#ifdef VERTEX
out vec4 v_Color;
#ifdef SHADED
out vec4 v_Uv;
#else
out vec2 v_Uv;
#endif
#ifdef CLIPPED
out vec2 v_Place;
#endif

void main() {
    gl_Position = _WorldToClip * (ToWorld() * vec4(a_Position, 1.0));
    v_Color = a_Color * _Color;
#ifdef TINTED
    v_Color *= _TintColor;
#endif
#ifdef SHADED
    v_Uv = a_Uv;
#else
    v_Uv = a_Uv.xy;
#endif
#ifdef CLIPPED
    v_Place = a_Position.xy;
#endif
}

#else
in vec4 v_Color;
#ifdef SHADED
in vec4 v_Uv;
#else
in vec2 v_Uv;
#endif
#ifdef CLIPPED
in vec2 v_Place;
#endif
uniform sampler2D _MainTex;

void main() {
#ifdef CLIPPED
    if (any(lessThan(v_Place, _ClipArea.xy)) || any(greaterThanEqual(v_Place, _ClipArea.zw)))
        discard;
#endif
#ifdef SHADED
    o_Color = Shade(texture(_MainTex, v_Uv.xy), v_Color, v_Uv);
#elif defined(PLAIN)
    o_Color = v_Color;
#ifdef MASK
    o_Color.a = 0.0;  // a mask without a picture only marks its area in the stencil buffer; one with a picture is visible
#endif
#else
    o_Color = texture(_MainTex, v_Uv) * v_Color;
#endif
}
#endif
)glsl"
