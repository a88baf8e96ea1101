R"glsl(
// People, monsters and cards: models with a look of their own.
uniform vec4 _Color;

#ifdef VERTEX
#ifdef _ORTHOGRAPHIC
uniform mat4 _PerspCamProj;
uniform float _GlobalCharLight[3];
#endif
out vec4 v_Color;
out vec4 v_Uv;          // z: fog, w: brightness by the main light, unless it is computed for each pixel
#if defined(TOON) || defined(NORMALMAP) || defined(HOLOGRAM)
out vec3 v_Normal;
out vec3 v_World;
out vec3 v_ToLight;
#endif
#ifdef NORMALMAP
out vec4 v_Tangent;
#endif

void main() {
    mat4 toWorld = ToWorld();
    vec3 world = (toWorld * vec4(a_Position, 1.0)).xyz;
    gl_Position = _WorldToClip * vec4(world, 1.0);
    vec3 toLight = -_LightDirection;
#ifdef _ORTHOGRAPHIC
    // A character on a flat panel keeps its perspective, and the depth that it has among the panels.
    if (_PerspCamProj[3][3] == 0.0 && _PerspCamProj[2][3] != 0.0) {
        float depth = gl_Position.z / gl_Position.w;
        gl_Position = _PerspCamProj * (_WorldToView * vec4(world, 1.0));
        gl_Position.z = depth * gl_Position.w;
    }
    toLight = vec3(_GlobalCharLight[0], _GlobalCharLight[1], _GlobalCharLight[2]);
    if (toLight == vec3(0.0))
        toLight = -_LightDirection;
#endif
    v_Color = a_Color * _Color;
    v_Uv = vec4(a_Uv.xy, FogAmount(world), 0.0);
    vec3 normal = normalize(mat3(toWorld) * a_Normal);
#if defined(TOON) || defined(NORMALMAP) || defined(HOLOGRAM)
    v_Normal = normal;
    v_World = world;
    v_ToLight = toLight;
#else
    v_Uv.w = max(dot(normal, toLight), 0.0);
#endif
#ifdef NORMALMAP
    v_Tangent = vec4(mat3(toWorld) * a_Tangent.xyz, a_Tangent.w);
#endif
}

#else
in vec4 v_Color;
in vec4 v_Uv;
uniform sampler2D _MainTex;
#if defined(TOON) || defined(NORMALMAP) || defined(HOLOGRAM)
in vec3 v_Normal;
in vec3 v_World;
in vec3 v_ToLight;
#endif
#ifdef NORMALMAP
in vec4 v_Tangent;
uniform sampler2D _BumpMap;
#endif
#ifdef GRAYABLE
uniform float _Gray;
#endif
#ifdef EVOLUTION
uniform float _Progress;
uniform vec4 _GlowColor;
#endif

void main() {
    vec4 color = texture(_MainTex, v_Uv.xy) * v_Color;

#ifdef HOLOGRAM
    vec3 toEye = normalize(_EyePosition - v_World);
    float rim = 1.0 - abs(dot(normalize(v_Normal), toEye));
    float lines = 0.7 + 0.3 * sin(v_World.y * 80.0 - _Time * 6.0);
    color = vec4(_Color.rgb, _Color.a * min(0.5 + rim, 1.0) * lines);  // not the body's own colours
#elif defined(LIT)
    vec3 light = _AmbientColor;
#if defined(TOON) || defined(NORMALMAP)
    vec3 normal = normalize(v_Normal);
#ifdef NORMALMAP
    vec3 bump = texture(_BumpMap, v_Uv.xy).xyz * 2.0 - 1.0;
    vec3 tangent = v_Tangent.xyz - normal * dot(normal, v_Tangent.xyz);
    if (dot(tangent, tangent) > 0.0001) {
        tangent = normalize(tangent);
        normal = normalize(tangent * bump.x + cross(normal, tangent) * (v_Tangent.w * bump.y) + normal * bump.z);
    }
#endif
    float towards = dot(normal, v_ToLight);
#ifdef TOON
    // Two tones with a short, smooth step between them.
    light += _LightColor * (0.3 + 0.5 * smoothstep(-0.05, 0.15, towards));
    float rim = 1.0 - max(dot(normal, normalize(_EyePosition - v_World)), 0.0);
    light += _LightColor * (0.3 * smoothstep(0.6, 0.9, rim) * max(towards, 0.0));
#ifdef HAIR
    // A band of light around the head, brighter where the hair is turned to the light.
    float band = 1.0 - abs(normal.y - 0.45) * 6.0;
    light += _LightColor * (0.3 * max(band, 0.0) * max(towards, 0.0));
#endif
#else
    light += _LightColor * max(towards, 0.0);
#endif
#else
    light += _LightColor * v_Uv.w;
#endif
    color.rgb *= light;
#endif

#ifdef GRAYABLE
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), _Gray);
#endif
#ifdef EVOLUTION
    color.rgb = mix(color.rgb, _GlowColor.rgb, clamp(_Progress, 0.0, 1.0));
#endif
    color.rgb = InFog(color.rgb, v_Uv.z);
#ifdef SOLID
    color.a = 1.0;
#endif
    o_Color = color;
}
#endif
)glsl"
