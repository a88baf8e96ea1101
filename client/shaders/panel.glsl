R"glsl(
// Pictures and texts in panels with a look of their own. It stands before the engine's flat.glsl.
#define SHADED

#ifndef VERTEX
#ifdef GRAY
vec4 Shade(vec4 picture, vec4 color, vec4 uv) {
    color *= picture;
    return vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
}
#endif

#ifdef RENDERED
// What a camera drew over nothing already holds its opacity in its colours. Without the mask it has none at all.
uniform float _EnableMask;
vec4 Shade(vec4 picture, vec4 color, vec4 uv) {
    return vec4(picture.rgb * color.rgb, _EnableMask > 0.5 ? picture.a : 1.0) * color.a;
}
#endif

#ifdef EMOJI
// Only emoji quads have a place in the second picture; they keep its colours and take the text's opacity.
uniform sampler2D _EmojiTex;
vec4 Shade(vec4 picture, vec4 color, vec4 uv) {
    vec4 emoji = texture(_EmojiTex, uv.zw);
    return uv.z > 0.0 ? vec4(emoji.rgb, emoji.a * color.a) : picture * color;
}
#endif

#ifdef TRANSITION
// The picture goes where the pattern is darkest first.
uniform sampler2D _MaskTex;
uniform float _Progress;
vec4 Shade(vec4 picture, vec4 color, vec4 uv) {
    const float softness = 0.1;
    float pattern = texture(_MaskTex, uv.xy).r * 0.5 + uv.x * 0.5;
    color.a *= clamp((pattern - _Progress * (1.0 + softness)) / softness + 1.0, 0.0, 1.0);
    return picture * color;
}
#endif
#endif
)glsl"
