R"glsl(
// What every program begins with. Both stages of a program stand in one text: VERTEX is only defined for the vertex
// shader.
precision highp float;
precision highp int;

uniform mat4 _ObjectToWorld;
uniform mat4 _WorldToView;
uniform mat4 _ViewToClip;
uniform mat4 _WorldToClip;
uniform vec3 _EyePosition;
uniform vec2 _NearFar;
uniform float _Time;
uniform vec4 _DrawnPart;        // the part of the target in which the camera draws, from 0 to 1: left, bottom, width, height

uniform vec3 _LightDirection;   // in which it shines
uniform vec3 _LightColor;
uniform vec3 _AmbientColor;
#ifdef FOGGY
uniform vec4 _FogColor;
uniform vec4 _FogRange;         // kind, start, end, density
#endif

#ifdef VERTEX
// What is drawn twice in different ways has to lie at exactly the same depth.
invariant gl_Position;

layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec4 a_Color;
layout(location = 2) in vec4 a_Uv;       // texture coordinates: the first set in xy, the second in zw
layout(location = 3) in vec4 a_Uv2;      // the third and fourth set
layout(location = 4) in vec3 a_Normal;
layout(location = 5) in vec4 a_Tangent;

#ifdef SKINNED
layout(location = 6) in uvec4 a_Bones;
layout(location = 7) in vec4 a_Weights;
layout(std140) uniform Bones { vec4 _Bones[768]; };  // the three upper rows of each bone's matrix

mat4 BoneMatrix(uint bone) {
    int row = int(bone) * 3;
    return transpose(mat4(_Bones[row], _Bones[row + 1], _Bones[row + 2], vec4(0.0, 0.0, 0.0, 1.0)));
}

mat4 ToWorld() {
    return _ObjectToWorld * (BoneMatrix(a_Bones.x) * a_Weights.x + BoneMatrix(a_Bones.y) * a_Weights.y +
                             BoneMatrix(a_Bones.z) * a_Weights.z + BoneMatrix(a_Bones.w) * a_Weights.w);
}
#else
mat4 ToWorld() { return _ObjectToWorld; }
#endif

float FogAmount(vec3 world) {
#ifdef FOGGY
    float distance = length(world - _EyePosition);
    if (_FogRange.x < 1.5)
        return clamp((distance - _FogRange.y) / max(_FogRange.z - _FogRange.y, 0.0001), 0.0, 1.0);
    float thickness = distance * _FogRange.w;
    return 1.0 - exp(_FogRange.x < 2.5 ? -thickness : -thickness * thickness);
#else
    return 0.0;
#endif
}
#else
layout(location = 0) out vec4 o_Color;

// Converts a place in the camera's picture to the place in the whole target, and so in "_CameraDepthTexture". Both go from 0 to 1.
vec2 InTarget(vec2 place) { return _DrawnPart.xy + place * _DrawnPart.zw; }

vec3 InFog(vec3 color, float amount) {
#ifdef FOGGY
    return mix(color, _FogColor.rgb, amount);
#else
    return color;
#endif
}
#endif
)glsl"
