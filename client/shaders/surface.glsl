R"glsl(
// Mirrors and water: show what a mirrored camera has drawn for the camera that draws now.
uniform vec4 _Color;

#ifdef VERTEX
out vec4 v_Clip;
out vec4 v_World;  // w: fog
#ifdef WATER
out vec3 v_Normal;
#endif

void main() {
    mat4 toWorld = ToWorld();
    vec3 world = (toWorld * vec4(a_Position, 1.0)).xyz;
    gl_Position = _WorldToClip * vec4(world, 1.0);
    v_Clip = gl_Position;
    v_World = vec4(world, FogAmount(world));
#ifdef WATER
    v_Normal = normalize(mat3(toWorld) * a_Normal);
#endif
}

#else
in vec4 v_Clip;
in vec4 v_World;
uniform sampler2D _ReflectionTex;
#ifdef WATER
in vec3 v_Normal;
uniform float _WaveScale;
#ifdef WATER_EDGEBLEND_ON
uniform sampler2D _CameraDepthTexture;
uniform float _EdgeWidth;

// Converts a value of the depth buffer to the distance along the camera's view direction. In perspective cameras, depth isn't linear.
float ViewDistance(float depth) {
    float range = _NearFar.y - _NearFar.x;
    return _ViewToClip[3][3] > 0.5 ? _NearFar.x + depth * range : _NearFar.x * _NearFar.y / (_NearFar.y - depth * range);
}
#endif
#endif

void main() {
    vec2 place = v_Clip.xy / v_Clip.w * 0.5 + 0.5;
    float opacity = _Color.a;
#ifdef WATER
    vec3 normal = normalize(v_Normal), toEye = normalize(_EyePosition - v_World.xyz);
    vec2 ripple = vec2(sin(v_World.x * 2.1 + _Time * 1.3), cos(v_World.z * 1.7 + _Time * 1.1)) * 0.006;
    vec3 reflection = texture(_ReflectionTex, place + (ripple + normal.xz * 0.05) * _WaveScale).rgb;
    // Seen from above, water shows its own colour; along the surface, what it mirrors.
    float along = 1.0 - abs(dot(toEye, normal));
    vec3 color = mix(_Color.rgb, reflection, 0.25 + 0.55 * along);
    // Crests far apart, in broken lines. Distant crests fade: otherwise, they would flicker.
    float crest = sin(v_World.z * 4.0 + 1.6 * sin(v_World.x * 0.6 + _Time * 0.4) + _Time * 0.9) * sin(v_World.x * 0.8 + v_World.z * 1.3 - _Time * 0.3);
    color += 0.16 * _WaveScale * smoothstep(0.75, 1.0, crest) / (1.0 + 0.004 * v_Clip.w * v_Clip.w);
    // Waves shine where they reflect the light to the camera.
    color += _LightColor * (0.6 * pow(max(dot(reflect(_LightDirection, normal), toEye), 0.0), 24.0));
    if (toEye.y < 0.0) {
        // From below, only the water's movement is seen.
        color = mix(_Color.rgb, vec3(1.0), 0.35 + 1.5 * (normal.x + normal.z));
        opacity *= 0.5;
    }
#ifdef WATER_EDGEBLEND_ON
    float behind = ViewDistance(texture(_CameraDepthTexture, InTarget(place)).r) + (_WorldToView * vec4(v_World.xyz, 1.0)).z;
    opacity *= clamp(behind / max(_EdgeWidth, 0.001), 0.0, 1.0);
#endif
#else
    vec3 color = texture(_ReflectionTex, place).rgb * _Color.rgb;
#endif
    o_Color = vec4(InFog(color, v_World.w), opacity);
}
#endif
)glsl"
