R"glsl(
// Behind everything. The quad covers the picture; each corner looks its own way.
#ifdef VERTEX
out vec3 v_Direction;

void main() {
    gl_Position = vec4(a_Position.xy * 2.0 - 1.0, 1.0, 1.0);
    vec3 direction = vec3(gl_Position.x / _ViewToClip[0][0], gl_Position.y / _ViewToClip[1][1], -1.0);
    if (_ViewToClip[3][3] == 1.0)
        direction.xy = vec2(0.0);  // without perspective all pixels look the same way
    v_Direction = transpose(mat3(_WorldToView)) * direction;
}

#else
in vec3 v_Direction;
uniform vec4 _TopColor;
uniform vec4 _HorizonColor;
uniform vec4 _BottomColor;
#ifdef PANORAMA
uniform sampler2D _MainTex;
#endif

void main() {
    vec3 direction = normalize(v_Direction);
#ifdef PANORAMA
    vec2 place = vec2(atan(direction.x, direction.z) / 6.2831853 + 0.5, asin(clamp(direction.y, -1.0, 1.0)) / 3.1415927 + 0.5);
    o_Color = vec4(textureLod(_MainTex, place, 0.0).rgb * _TopColor.rgb, 1.0);
#else
    float height = direction.y;
    vec3 far = height > 0.0 ? _TopColor.rgb : _BottomColor.rgb;
    o_Color = vec4(mix(_HorizonColor.rgb, far, sqrt(abs(height))), 1.0);
#endif
}
#endif
)glsl"
