R"glsl(
// Mirrors and water: show what a mirrored camera has drawn for the camera that draws now.
uniform vec4 _Color;

#ifdef VERTEX
out vec4 v_Clip;
out vec4 v_World;  // w: fog

void main() {
    vec3 world = (ToWorld() * vec4(a_Position, 1.0)).xyz;
    gl_Position = _WorldToClip * vec4(world, 1.0);
    v_Clip = gl_Position;
    v_World = vec4(world, FogAmount(world));
}

#else
in vec4 v_Clip;
in vec4 v_World;
uniform sampler2D _ReflectionTex;
#ifdef WATER
uniform float _WaveScale;
#ifdef WATER_EDGEBLEND_ON
uniform sampler2D _CameraDepthTexture;
uniform float _EdgeWidth;

float ViewDistance(float depth) {
    // Where on the way from the near to the far plane, for perspective cameras.
    return _NearFar.x * _NearFar.y / (_NearFar.y - depth * (_NearFar.y - _NearFar.x));
}
#endif
#endif

void main() {
    vec2 place = v_Clip.xy / v_Clip.w * 0.5 + 0.5;
    float opacity = _Color.a;
#ifdef WATER
    vec2 wave = vec2(sin(v_World.x * 2.1 + _Time * 1.3), cos(v_World.z * 1.7 + _Time * 1.1));
    vec3 reflection = texture(_ReflectionTex, place + wave * 0.006 * _WaveScale).rgb;
    // Seen from above, water shows its own colour; along the surface, what it mirrors.
    float along = 1.0 - abs(normalize(_EyePosition - v_World.xyz).y);
    vec3 color = mix(_Color.rgb, reflection, 0.25 + 0.55 * along);
#ifdef WATER_EDGEBLEND_ON
    float behind = ViewDistance(texture(_CameraDepthTexture, place).r) - v_Clip.w;
    opacity *= clamp(behind / max(_EdgeWidth, 0.001), 0.0, 1.0);
#endif
#else
    vec3 color = texture(_ReflectionTex, place).rgb * _Color.rgb;
#endif
    o_Color = vec4(InFog(color, v_World.w), opacity);
}
#endif
)glsl"
