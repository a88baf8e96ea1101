R"glsl(
// Shadows of characters. With CASTER, the characters are drawn in black, as seen from the light. Without it, that picture is
// projected onto the surfaces behind them.
uniform mat4 _WorldToSlide;

#ifdef VERTEX
out vec4 v_Slide;

void main() {
    vec4 world = ToWorld() * vec4(a_Position, 1.0);
    gl_Position = _WorldToClip * world;
    v_Slide = _WorldToSlide * world;
}

#elif defined(CASTER)
void main() {
    o_Color = vec4(0.0, 0.0, 0.0, 1.0);
}

#else
in vec4 v_Slide;
uniform sampler2D _ShadowTex;
uniform float _bulerWidth;
uniform float _shadowfactor;

void main() {
    vec3 place = v_Slide.xyz / v_Slide.w;
    // With light from straight above and without a boundsOffset (see ShadowProjector), the ground at a character's feet lies right at the
    // far end of the light's view, or a little behind it by rounding.
    if (any(lessThan(place, vec3(0.0))) || any(greaterThan(place, vec3(1.0, 1.0, 1.001))))
        discard;
    vec2 step = _bulerWidth / vec2(textureSize(_ShadowTex, 0));
    float shadow = texture(_ShadowTex, place.xy).a * 2.0 +
                   texture(_ShadowTex, place.xy + vec2(step.x, step.y)).a +
                   texture(_ShadowTex, place.xy + vec2(-step.x, step.y)).a +
                   texture(_ShadowTex, place.xy + vec2(step.x, -step.y)).a +
                   texture(_ShadowTex, place.xy + vec2(-step.x, -step.y)).a;
    o_Color = vec4(0.0, 0.0, 0.0, shadow / 6.0 * _shadowfactor);
}
#endif
)glsl"
