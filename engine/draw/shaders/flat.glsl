R"glsl(
// User interface, text, sprites, particles, trails: a picture times a colour, without light.
uniform vec4 _Color;
#ifdef TINTED
uniform vec4 _TintColor;
#endif

#ifdef CLIPPED
uniform vec4 _ClipArea;  // corners, in the shape's own space
#endif

#ifdef VERTEX
out vec4 v_Color;
out vec2 v_Uv;
#ifdef CLIPPED
out vec2 v_Place;
#endif
#ifdef EMOJI
out vec2 v_EmojiUv;
#endif

void main() {
    gl_Position = _WorldToClip * (ToWorld() * vec4(a_Position, 1.0));
    v_Color = a_Color * _Color;
#ifdef TINTED
    v_Color *= _TintColor;
#endif
    v_Uv = a_Uv.xy;
#ifdef CLIPPED
    v_Place = a_Position.xy;
#endif
#ifdef EMOJI
    v_EmojiUv = a_Uv.zw;
#endif
}

#else
in vec4 v_Color;
in vec2 v_Uv;
#ifdef CLIPPED
in vec2 v_Place;
#endif
uniform sampler2D _MainTex;
#ifdef EMOJI
in vec2 v_EmojiUv;
uniform sampler2D _EmojiTex;
#endif
#ifdef RENDERED
uniform float _EnableMask;
#endif
#ifdef TRANSITION
uniform sampler2D _MaskTex;
uniform float _Progress;
#endif

void main() {
#ifdef CLIPPED
    if (any(lessThan(v_Place, _ClipArea.xy)) || any(greaterThanEqual(v_Place, _ClipArea.zw)))
        discard;
#endif
#ifdef EMOJI
    // Only emoji quads have a place in the second picture; they keep its colours and take the text's opacity.
    if (v_EmojiUv.x > 0.0) {
        vec4 emoji = texture(_EmojiTex, v_EmojiUv);
        o_Color = vec4(emoji.rgb, emoji.a * v_Color.a);
        return;
    }
#endif
#ifdef PLAIN
    vec4 color = vec4(1.0);
#else
    vec4 color = texture(_MainTex, v_Uv);
#endif
#ifdef RENDERED
    // What a camera drew over nothing already holds its opacity in its colours. Without the mask it has none at all.
    color = vec4(color.rgb * v_Color.rgb, _EnableMask > 0.5 ? color.a : 1.0) * v_Color.a;
#else
    color *= v_Color;
#endif
#ifdef GRAY
    color.rgb = vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114)));
#endif
#ifdef TRANSITION
    // The picture goes where the pattern is darkest first.
    const float softness = 0.1;
    float pattern = texture(_MaskTex, v_Uv).r * 0.5 + v_Uv.x * 0.5;
    color.a *= clamp((pattern - _Progress * (1.0 + softness)) / softness + 1.0, 0.0, 1.0);
#endif
#if defined(MASK) && defined(PLAIN)
    color.a = 0.0;  // marks the area, and is there for that alone; a picture stays visible
#endif
    o_Color = color;
}
#endif
)glsl"
