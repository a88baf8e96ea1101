#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Shader.h"
#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

class Camera;
class Projector;
class RenderTexture;

// Gives characters a shadow on the ground. A camera that looks along the light draws them into a texture, and a
// Projector throws that onto all opaque models in the layer ShadowReceive. A scene has one ShadowProjector, on an object of
// this name that also has an orthographic Projector, whose material has the shader "Shadow/Projector". Characters cast
// a shadow once AddShadowCasterList or SetShadowCasterList was called for them.
class ShadowProjector final : public Behaviour {
public:
    // Returns the ShadowProjector that was used last. With `force`, or if there is none, preferably returns the one in the scene that
    // is shown now. May be nothing.
    static ShadowProjector* GetInstance(bool force);
    // Calls SetShadowCasterList of what GetInstance returns. Returns false when there is no ShadowProjector.
    static bool AddShadowCasterList(SceneObject* obj, bool hideBlobShadow, bool force);
    static void RemoveAllShadowCasterList();
    // Lets shadows fall in the direction in which the object looks now. When the object turns later, the shadows don't.
    static void SetLightObject(SceneObject* obj);

    // Adds a model that casts a shadow. Parts that are inactive now and become active later may have no shadow, or only a
    // piece of one. With hideBlobShadow, hides the flat shadow that the model itself has, its child "Shadow".
    void SetShadowCasterList(SceneObject* obj, bool hideBlobShadow);
    void RemoveShadowCasterList();

    // The width or height of the texture into which shadows are drawn, in pixels.
    enum class TextureWidthEnum : int { _16 = 16, _32 = 32, _64 = 64, _128 = 128, _256 = 256, _512 = 512 };
    int TextureWidth() const { return static_cast<int>(m_TextureWidth); }
    int TextureHeight() const { return static_cast<int>(m_TextureHeight); }
    float ShadowFactor() const { return m_ShadowFactor; }  // how dark the shadow is, from 0 to 1
    float BulerWidth() const { return m_BulerWidth; }      // how far the shadow's edge is blurred, in pixels of the texture
    void SetTextureWidth(int pixels) { Set(m_TextureWidth, static_cast<TextureWidthEnum>(pixels)); }
    void SetTextureHeight(int pixels) { Set(m_TextureHeight, static_cast<TextureWidthEnum>(pixels)); }
    void SetShadowFactor(float factor) { Set(m_ShadowFactor, factor); }
    void SetBulerWidth(float width) { Set(m_BulerWidth, width); }

    void OnCreated() override;
    void OnStarted() override;
    void OnLateFrame() override;
    void OnDestroyed() override { RemoveShadowCasterList(); }

private:
    static const Class<ShadowProjector> s_Class;

    template <class T> void Set(T& value, T wanted) {
        m_TextureDirty |= value != wanted;
        value = wanted;
    }
    void AddLightCamera();
    void TurnLikeLight();
    void RebuildShadowTexture();
    void DestroyShadowTexture();
    Bounds BoxOfCasters() const;

    static inline Ref<ShadowProjector> s_Instance;

    Ref<SceneObject> m_LightObject;
    std::string shadowReplaceShader = "Shadow/Caster";
    TextureWidthEnum m_TextureWidth = TextureWidthEnum::_256, m_TextureHeight = TextureWidthEnum::_256;
    float m_ShadowFactor = 0.338f;
    float m_BulerWidth = 1;
    float boundsOffset = 0;
    std::vector<Ref<Renderer>> m_shadowCasterList;
    std::vector<Ref<SceneObject>> m_ShadowCasterObjList, m_ShadowObjList;  // the models that were added, and their hidden flat shadows
    bool m_TextureDirty = false;
    Ref<Projector> m_Projector;
    Ref<Camera> m_LightCamera;
    Use<RenderTexture> m_ShadowTexture;
};
