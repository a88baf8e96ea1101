#include "client/looks/UnderWaterFog.h"

#include "engine/draw/Camera.h"
#include "engine/draw/ImagePass.h"
#include "engine/draw/RenderSettings.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>

bool UnderWaterFog::CheckResources() {
    if (!fogMaterial)
        if (Shader* const shader = Shader::Find(fogShader))
            fogMaterial = Keep<Material>(new Material(shader)).Get();  // destroyed together with this component
    auto* const camera = GetSceneObject().GetComponent<Camera>();
    if (!camera || !fogMaterial || !RenderSupport::ImageEffects() || !RenderSupport::RenderTextures() || !RenderSupport::DepthTextures())
        return false;
    camera->AddDepthTexture(DepthTextureMode::Depth);
    return true;
}

void UnderWaterFog::OnImage(RenderTexture& source, RenderTexture* target) {
    if (!CheckResources())
        return ImagePass::Copy(&source, target);
    SetParameters(GetSceneObject().Need<Camera>());
    BlitFrustumQuad(source, target, *fogMaterial, 0);
}

namespace {

// The vectors from the camera to the far corners of its view, a row each: top left, top right, bottom right, bottom left.
Matrix FarCorners(const Camera& camera) {
    const Transform& eye = camera.GetTransform();
    const float near = camera.Near(), slope = std::tan(camera.FieldOfView() * 0.5f * Math::DegreesToRadians);
    const Vector3 right = eye.Right() * near * slope * camera.Aspect(), up = eye.Up() * near * slope, ahead = eye.Forward() * near;
    const Vector3 corners[] = {ahead - right + up, ahead + right + up, ahead + right - up, ahead - right - up};
    const float length = camera.Far() * corners[0].Length() / near;
    Matrix rows;
    for (int row = 0; row < 4; ++row) {
        const Vector3 way = corners[row].Normalized() * length;
        rows(row, 0) = way.x;
        rows(row, 1) = way.y;
        rows(row, 2) = way.z;
        rows(row, 3) = 0;
    }
    return rows;
}

}  // namespace

void UnderWaterFog::SetParameters(const Camera& camera) {
    const Vector3 eye = camera.GetTransform().Position();
    const float above = eye.y - height;
    const bool isLinear = RenderSettings::FogKind == FogMode::Linear;
    const float range = isLinear ? RenderSettings::FogEnd - RenderSettings::FogStart : 0;
    const float perUnit = std::fabs(range) > 0.0001f ? 1 / range : 0;
    fogMaterial->SetColor("_Color", fogColor);
    fogMaterial->SetMatrix("_FrustumCornersWS", FarCorners(camera));
    fogMaterial->SetVector("_CameraWS", {eye.x, eye.y, eye.z, 0});
    fogMaterial->SetVector("_HeightParams", {height, above, above <= 0 ? 1.0f : 0.0f, heightDensity * 0.5f});
    fogMaterial->SetVector("_DistanceParams", {-std::max(startDistance, 0.0f), 1, 0, 0});
    // The factors are 1 / sqrt(ln 2) and 1 / ln 2: the shader computes with powers of two.
    fogMaterial->SetVector(
        "_SceneFogParams", {heightDensity * 1.2011224f, heightDensity * 1.442695f, -perUnit, RenderSettings::FogEnd * perUnit});
    fogMaterial->SetVector("_SceneFogMode", {static_cast<float>(RenderSettings::FogKind), 0, 0, 0});
}

void UnderWaterFog::BlitFrustumQuad(RenderTexture& source, RenderTexture* target, Material& material, int pass) {
    material.SetMainTexture(&source);
    // z is each corner's row in "_FrustumCornersWS".
    ImagePass::DrawQuad(target, material, pass, {{{{0, 0}, {0, 0, 3}}, {{1, 0}, {1, 0, 2}}, {{1, 1}, {1, 1, 1}}, {{0, 1}, {0, 1, 0}}}});
}

const Class<UnderWaterFog> UnderWaterFog::s_Class("UnderWaterFog", [](Builder<UnderWaterFog>& c) {
    c.Base<Behaviour>();
    c.Saved("fogColor", &UnderWaterFog::fogColor);
    c.Saved("height", &UnderWaterFog::height);
    // How thick the fog is, 0.001 to 10. While RenderSettings.FogKind is Linear, FogStart and FogEnd count instead.
    c.Saved("heightDensity", &UnderWaterFog::heightDensity);
    c.Saved("startDistance", &UnderWaterFog::startDistance);  // how far one can see into the fog before it begins to show
    c.OneOf("fogShader", &UnderWaterFog::fogShader, &Shader::Names);
});
