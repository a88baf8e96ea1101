R"glsl(
// Behind everything. A grid covers the picture; for each of its vertices, the direction of view is computed.
uniform vec4 _TopColor;
uniform vec4 _HorizonColor;
uniform vec4 _BottomColor;

#ifdef VERTEX
out vec3 v_Sky;  // colour, or with a panorama the direction

void main() {
    gl_Position = vec4(a_Position.xy * 2.0 - 1.0, 1.0, 1.0);
    vec3 direction = vec3(gl_Position.x / _ViewToClip[0][0], gl_Position.y / _ViewToClip[1][1], -1.0);
    if (_ViewToClip[3][3] == 1.0)
        direction.xy = vec2(0.0);  // without perspective all pixels look the same way
    direction = normalize(transpose(mat3(_WorldToView)) * direction);
#ifdef PANORAMA
    v_Sky = direction;
#else
    v_Sky = mix(_HorizonColor.rgb, direction.y > 0.0 ? _TopColor.rgb : _BottomColor.rgb, smoothstep(0.0, 1.0, abs(direction.y) * 1.5));
#endif
}

#else
in vec3 v_Sky;
#ifdef PANORAMA
uniform sampler2D _MainTex;
#endif

void main() {
#ifdef PANORAMA
    vec3 direction = normalize(v_Sky);
    vec2 place = vec2(atan(direction.x, direction.z) / 6.2831853 + 0.5, asin(clamp(direction.y, -1.0, 1.0)) / 3.1415927 + 0.5);
    o_Color = vec4(textureLod(_MainTex, place, 0.0).rgb * _TopColor.rgb, 1.0);
#else
    o_Color = vec4(v_Sky, 1.0);
#endif
}
#endif
)glsl"
