R"glsl(
// Blurs a picture: pass 0 takes the average of neighbouring pixels, pass 1 blurs vertically, pass 2 horizontally.
#ifdef VERTEX
out vec2 v_Uv;

void main() {
    gl_Position = vec4(a_Position.xy * 2.0 - 1.0, 0.0, 1.0);
    v_Uv = a_Uv.xy;
}

#else
in vec2 v_Uv;
uniform sampler2D _MainTex;
uniform float _DownSampleValue;  // in pixels; the higher, the farther apart are the samples

void main() {
    vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0));
#if BLUR == 0
    vec2 away = pixel * (0.5 + _DownSampleValue);
    o_Color = (texture(_MainTex, v_Uv + away) + texture(_MainTex, v_Uv - away) +
               texture(_MainTex, v_Uv + vec2(away.x, -away.y)) + texture(_MainTex, v_Uv + vec2(-away.x, away.y))) * 0.25;
#else
    vec2 away = (BLUR == 1 ? vec2(0.0, pixel.y) : vec2(pixel.x, 0.0)) * (1.0 + _DownSampleValue);
    o_Color = texture(_MainTex, v_Uv) * 0.324 + (texture(_MainTex, v_Uv + away) + texture(_MainTex, v_Uv - away)) * 0.232 +
              (texture(_MainTex, v_Uv + away * 2.0) + texture(_MainTex, v_Uv - away * 2.0)) * 0.0855 +
              (texture(_MainTex, v_Uv + away * 3.0) + texture(_MainTex, v_Uv - away * 3.0)) * 0.0205;
#endif
}
#endif
)glsl"
