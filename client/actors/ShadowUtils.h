#pragma once

class Camera;
struct Bounds;

class ShadowUtils {
public:
    // Moves a camera, as it is turned, to where it just sees all of the box.
    static void SetLightCamera(const Bounds& box, Camera& camera);
};
