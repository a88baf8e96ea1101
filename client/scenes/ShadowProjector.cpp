#include "client/scenes/ShadowProjector.h"

#include "client/actors/ShadowUtils.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Projector.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/RenderTexture.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <limits>
#include <optional>

namespace {

constexpr const char* ProjectorName = "ShadowProjector";
constexpr const char* LightName = "Parkour_light_Cha";
const int CasterLayer = Layers::Number("ShadowCaster");

// Whether an object is still in the casters' layer. If not, its model has gone back to the pool, or a screen shows it now.
bool IsCaster(const SceneObject& object) { return object.Layer() == CasterLayer; }

}  // namespace

// --- The one in use ---

// Looks for an active one first: scenes that were left stay loaded, hidden, each with its own projector.
ShadowProjector* ShadowProjector::GetInstance(bool force) {
    if (s_Instance && !force)
        return s_Instance.Get();
    SceneObject* found = SceneObject::Find(ProjectorName);
    if (!found && SceneSchedulerNative::Instance())
        found = SceneSchedulerNative::Find(ProjectorName);
    if (found)
        s_Instance = found->GetComponent<ShadowProjector>();
    return s_Instance.Get();
}

bool ShadowProjector::AddShadowCasterList(SceneObject* obj, bool hideBlobShadow, bool force) {
    ShadowProjector* const projector = GetInstance(force);
    if (projector)
        projector->SetShadowCasterList(obj, hideBlobShadow);
    return projector;
}

void ShadowProjector::RemoveAllShadowCasterList() {
    if (s_Instance)
        s_Instance->RemoveShadowCasterList();
}

void ShadowProjector::SetLightObject(SceneObject* obj) {
    if (ShadowProjector* const projector = GetInstance(true)) {
        projector->m_LightObject = obj;
        projector->TurnLikeLight();
    }
}

// --- Who casts a shadow ---

void ShadowProjector::SetShadowCasterList(SceneObject* obj, bool hideBlobShadow) {
    if (!obj)
        return;
    m_ShadowCasterObjList.emplace_back(obj);
    obj->SetLayerOfTree(CasterLayer);
    if (SceneObject* const blob = hideBlobShadow ? obj->FindChild("Shadow") : nullptr) {
        m_ShadowObjList.emplace_back(blob);
        blob->SetActive(false);
    }
    for (Component* const found : obj->GetComponentsInChildren(Class<Renderer>::Info())) {
        const Ref renderer = static_cast<Renderer*>(found);
        if (std::ranges::find(m_shadowCasterList, renderer) == m_shadowCasterList.end())
            m_shadowCasterList.push_back(renderer);
    }
}

void ShadowProjector::RemoveShadowCasterList() {
    m_shadowCasterList.clear();
    DestroyShadowTexture();
    for (const Ref<SceneObject>& blob : std::exchange(m_ShadowObjList, {}))
        if (blob && IsCaster(*blob))
            blob->SetActive(true);
    for (const Ref<SceneObject>& object : std::exchange(m_ShadowCasterObjList, {}))
        if (object && IsCaster(*object))
            object->SetLayerOfTree(Layers::Number("Character"));
}

// --- The light ---

// Disables the projector before the first frame is drawn: else everything that it covers would be drawn a second time.
void ShadowProjector::OnCreated() {
    m_Projector = GetSceneObject().GetComponent<Projector>();
    if (m_Projector) {
        m_Projector->SetEnabled(false);
        m_Projector->SetIgnoredLayers(~Layers::MaskOfNames({"ShadowReceive"}));
    }
    AddLightCamera();
}

void ShadowProjector::OnStarted() {
    const SceneObject* const around = GetSceneObject().Parent();
    if (!m_LightObject && around)
        m_LightObject = around->FindChild(LightName);
    TurnLikeLight();
}

void ShadowProjector::AddLightCamera() {
    m_LightCamera = GetSceneObject().AddComponent<Camera>();
    m_LightCamera->SetEnabled(false);
    m_LightCamera->SetDepth(std::numeric_limits<float>::lowest());  // before the cameras that draw the ground
    m_LightCamera->SetCullingMask(Layers::BitOf(CasterLayer));
    m_LightCamera->SetClearing(ClearMode::Color);
    m_LightCamera->SetBackground({0, 0, 0, 0});
    m_LightCamera->SetReplacementShader(Shader::Find(shadowReplaceShader), "RenderType");
    m_LightCamera->SetAllowsHdr(false);
    m_LightCamera->SetAllowsMultisampling(false);
}

void ShadowProjector::TurnLikeLight() {
    if (m_LightObject)
        GetTransform().SetRotation(m_LightObject->GetTransform().Rotation());
}

// --- Its picture ---

void ShadowProjector::OnLateFrame() {
    if (m_shadowCasterList.empty() || !m_Projector)
        return;
    if (m_TextureDirty || !m_ShadowTexture)
        RebuildShadowTexture();
    ShadowUtils::SetLightCamera(BoxOfCasters(), *m_LightCamera);
    m_Projector->SetAspect(m_LightCamera->Aspect());
    m_Projector->SetOrthographicSize(m_LightCamera->OrthographicSize());
    m_Projector->SetNear(m_LightCamera->Near());
    m_Projector->SetFar(m_LightCamera->Far());
}

Bounds ShadowProjector::BoxOfCasters() const {
    std::optional<Bounds> box;
    for (const Ref<Renderer>& renderer : m_shadowCasterList) {
        if (!renderer || !renderer->IsActiveAndEnabled() || !IsCaster(renderer->GetSceneObject()))
            continue;
        if (box)
            box->Include(renderer->WorldBounds());
        else
            box = renderer->WorldBounds();
    }
    Bounds result = box.value_or(Bounds());
    result.Extents += Vector3::One * boundsOffset;
    return result;
}

void ShadowProjector::RebuildShadowTexture() {
    DestroyShadowTexture();
    const bool isPhone = RenderSupport::DeviceKind() == RenderSupport::OpenGles3;
    m_ShadowTexture =
        new RenderTexture(TextureWidth(), TextureHeight(), 0, isPhone ? RenderTextureFormat::Argb4444 : RenderTextureFormat::Argb32);
    if (Material* const slide = m_Projector->GetMaterial()) {
        slide->SetTexture("_ShadowTex", m_ShadowTexture.Get());
        slide->SetFloat("_bulerWidth", m_BulerWidth);
        slide->SetFloat("_shadowfactor", m_ShadowFactor);
    }
    m_LightCamera->SetTarget(m_ShadowTexture.Get());
    m_LightCamera->SetEnabled(true);
    m_Projector->SetEnabled(true);
    m_TextureDirty = false;
}

void ShadowProjector::DestroyShadowTexture() {
    if (!m_ShadowTexture)
        return;
    if (m_LightCamera) {
        m_LightCamera->SetEnabled(false);
        m_LightCamera->SetTarget(nullptr);
    }
    if (m_Projector)
        m_Projector->SetEnabled(false);
    DestroyNow(m_ShadowTexture.Get());
    m_ShadowTexture = nullptr;
}

const Class<ShadowProjector> ShadowProjector::s_Class("ShadowProjector", [](Builder<ShadowProjector>& c) {
    using Self = ShadowProjector;
    c.Base<Behaviour>();
    c.LateOrder(100);                                // after the dolls
    c.Saved("m_LightObject", &Self::m_LightObject);  // gives the light's direction; else "Parkour_light_Cha" below the same parent does
    c.OneOf("shadowReplaceShader", &Self::shadowReplaceShader, &Shader::Names);
    c.Saved("m_TextureWidth", &Self::m_TextureWidth);    // of the picture with the shadows: more pixels make them sharper
    c.Saved("m_TextureHeight", &Self::m_TextureHeight);  // of the picture with the shadows: more pixels make them sharper
    c.Saved("m_ShadowFactor", &Self::m_ShadowFactor);    // how dark the shadow is, from 0 to 1
    // By how many units the box around all models that cast a shadow is enlarged on each side. A shadow that falls far away from its
    // model needs this, or its end is cut off.
    c.Saved("boundsOffset", &Self::boundsOffset);
    // Objects of the scene that cast a shadow until RemoveAllShadowCasterList is called while this ShadowProjector is the one that was
    // used last. They have to be in the layer ShadowCaster.
    c.Saved("m_shadowCasterList", &Self::m_shadowCasterList);
    c.Function("GetInstance", &Self::GetInstance);
    c.Function("SetLightObject", &Self::SetLightObject);
    c.Function("AddShadowCasterList", &Self::AddShadowCasterList);
    c.Function("SetShadowCasterList", &Self::SetShadowCasterList);
    c.Function("RemoveAllShadowCasterList", &Self::RemoveAllShadowCasterList);
});
const Class<ShadowProjector::TextureWidthEnum> s_WidthClass(
    "ShadowProjector.TextureWidthEnum", [](Builder<ShadowProjector::TextureWidthEnum>& c) {
        using enum ShadowProjector::TextureWidthEnum;
        c.Value("_16", _16);
        c.Value("_32", _32);
        c.Value("_64", _64);
        c.Value("_128", _128);
        c.Value("_256", _256);
        c.Value("_512", _512);
    });
