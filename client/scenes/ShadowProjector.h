#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Shader.h"
#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

class Camera;
class Projector;
class RenderTexture;

// Gives characters a shadow on the ground. A camera that looks along the light draws them into a texture, and a Projector throws that
// onto everything in the layer ShadowReceive. A scene has one, on an object "ShadowProjector" with an orthographic Projector. Scripts
// say who casts a shadow.
class ShadowProjector final : public Behaviour {
public:
    // The one that was used last; with force, that of the scene which is shown now. May be none.
    static ShadowProjector* GetInstance(bool force);
    // False when there is no projector.
    static bool AddShadowCasterList(SceneObject* obj, bool hideBlobShadow, bool force);
    static void RemoveAllShadowCasterList();
    // The shadow falls in the direction in which the object looks now. When it turns later, the shadow doesn't.
    static void SetLightObject(SceneObject* obj);

    // Adds a model that casts a shadow. hideBlobShadow hides the model's own flat one, its child "Shadow".
    void SetShadowCasterList(SceneObject* obj, bool hideBlobShadow);
    void RemoveShadowCasterList();

    // Of the picture of the shadow, in pixels.
    enum class TextureWidthEnum : int { _16 = 16, _32 = 32, _64 = 64, _128 = 128, _256 = 256, _512 = 512 };
    int TextureWidth() const { return static_cast<int>(m_TextureWidth); }
    int TextureHeight() const { return static_cast<int>(m_TextureHeight); }
    float ShadowFactor() const { return m_ShadowFactor; }  // how dark it is, from 0 to 1
    float BulerWidth() const { return m_BulerWidth; }      // how soft its edge is, in pixels of the picture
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
    std::vector<Ref<SceneObject>> m_ShadowCasterObjList, m_ShadowObjList;  // the models of these renderers, and hidden flat shadows
    bool m_TextureDirty = false;
    Ref<Projector> m_Projector;
    Ref<Camera> m_LightCamera;
    Use<RenderTexture> m_ShadowTexture;
};
