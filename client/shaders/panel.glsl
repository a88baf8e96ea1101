R"glsl(
// Pictures and texts in panels with a look of their own. This code stands before the engine's flat.glsl, which calls Shade.
#define SHADED

#ifndef VERTEX
#ifdef GRAY
vec4 Shade(vec4 picture, vec4 color, vec4 uv) {
    color *= picture;
    return vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
}
#endif

#ifdef RENDERED
// The picture that a camera has drawn has premultiplied alpha. Without the mask, it is opaque.
uniform float _EnableMask;
vec4 Shade(vec4 picture, vec4 color, vec4 uv) {
    return vec4(picture.rgb * color.rgb, _EnableMask > 0.5 ? picture.a : 1.0) * color.a;
}
#endif

#ifdef EMOJI
// Only the quads of emoji have coordinates in uv.zw. They keep the colours of _EmojiTex, and only take the text's opacity.
uniform sampler2D _EmojiTex;
vec4 Shade(vec4 picture, vec4 color, vec4 uv) {
    vec4 emoji = texture(_EmojiTex, uv.zw);
    return uv.z > 0.0 ? vec4(emoji.rgb, emoji.a * color.a) : picture * color;
}
#endif

#ifdef TRANSITION
// The picture disappears from left to right, and earlier where _MaskTex is dark.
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
