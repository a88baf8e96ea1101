R"glsl(
// Fog over what the camera has drawn, but only below a certain height.
#ifdef VERTEX
uniform mat4 _FrustumCornersWS;
out vec2 v_Uv;
out vec3 v_Ray;

void main() {
    gl_Position = vec4(a_Position.xy * 2.0 - 1.0, 0.0, 1.0);
    v_Uv = a_Uv.xy;
    // The corner's z is the index of its row in the matrix: the vector from the camera to the far end of the view at this corner.
    int row = int(a_Position.z + 0.5);
    v_Ray = vec3(_FrustumCornersWS[0][row], _FrustumCornersWS[1][row], _FrustumCornersWS[2][row]);
}

#else
in vec2 v_Uv;
in vec3 v_Ray;
uniform sampler2D _MainTex;
uniform sampler2D _CameraDepthTexture;
uniform vec4 _Color;
uniform vec4 _CameraWS;
uniform vec4 _HeightParams;     // top; height of the eye above it; 1 if the eye is below it, else 0; density / 2
uniform vec4 _DistanceParams;   // x: minus the distance within the fog at which it begins to show
uniform vec4 _SceneFogParams;   // density / sqrt(ln 2), density / ln 2, -1 / range, end / range
uniform vec4 _SceneFogMode;     // 1 linear, 2 exponential, 3 exponential squared

float FogBehind(float distance) {
    if (_SceneFogMode.x < 1.5)
        return 1.0 - clamp(distance * _SceneFogParams.z + _SceneFogParams.w, 0.0, 1.0);
    if (_SceneFogMode.x < 2.5)
        return 1.0 - clamp(exp2(-_SceneFogParams.y * distance), 0.0, 1.0);
    float thickness = _SceneFogParams.x * distance;
    return 1.0 - clamp(exp2(-thickness * thickness), 0.0, 1.0);
}

void main() {
    float depth = texture(_CameraDepthTexture, InTarget(v_Uv)).r;
    // The pixel's linear depth: the distance of what was drawn there, as a fraction of the distance to the far plane.
    float part = _NearFar.x / (_NearFar.y - depth * (_NearFar.y - _NearFar.x));
    vec3 way = v_Ray * part;
    // `way` leads from the camera to what was drawn there. Only the piece of it below the fog's top counts.
    float eyeAbove = _HeightParams.y, endAbove = _CameraWS.y + way.y - _HeightParams.x;
    float below = eyeAbove <= 0.0 && endAbove <= 0.0 ? 1.0
                : eyeAbove > 0.0 && endAbove > 0.0 ? 0.0
                : min(eyeAbove, endAbove) / (min(eyeAbove, endAbove) - max(eyeAbove, endAbove));
    float distance = max(length(way) * below + _DistanceParams.x, 0.0);
    vec4 color = texture(_MainTex, v_Uv);
    color.rgb = mix(color.rgb, _Color.rgb, FogBehind(distance) * _Color.a);
    o_Color = color;
}
#endif
)glsl"
