R"glsl(
// 3D models in the scene: ground, houses, trees.
uniform vec4 _Color;

#ifdef VERTEX
out vec4 v_Color;
out vec4 v_Uv;  // z: fog, w: light from the main light

void main() {
    mat4 toWorld = ToWorld();
    vec3 world = (toWorld * vec4(a_Position, 1.0)).xyz;
    gl_Position = _WorldToClip * vec4(world, 1.0);
    v_Color = a_Color * _Color;
    v_Uv = vec4(a_Uv.xy, FogAmount(world), max(dot(normalize(mat3(toWorld) * a_Normal), -_LightDirection), 0.0));
}

#else
in vec4 v_Color;
in vec4 v_Uv;
uniform sampler2D _MainTex;

void main() {
    vec4 color = texture(_MainTex, v_Uv.xy) * v_Color;
#ifdef LIT
    color.rgb *= _AmbientColor + _LightColor * v_Uv.w;
#endif
#ifdef CUTOUT
    if (color.a < 0.5)
        discard;
#endif
    color.rgb = InFog(color.rgb, v_Uv.z);
#ifdef SOLID
    color.a = 1.0;
#endif
    o_Color = color;
}
#endif
)glsl"
