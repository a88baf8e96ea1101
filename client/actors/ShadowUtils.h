#pragma once

class Camera;
struct Bounds;

class ShadowUtils {
public:
    // Makes a camera orthographic, and moves it without turning it, so that it just sees all of the box.
    static void SetLightCamera(const Bounds& box, Camera& camera);
};
