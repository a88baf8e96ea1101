// Dolls that a screen shows as a picture, which a camera of their own draws in each frame.
#include "client/actors/dolls/DollControl.h"

#include "client/actors/MaterialTool.h"
#include "client/actors/dolls/RTCameraCtrl.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/log/Log.h"
#include "engine/ui/RawImage.h"

// The material is shared by all dolls, so the first one loads it and the others return at once.
// After a failed load, each further doll tries again.
void DollControl::OnCreated() {
    if (m_MatNoAlpha)
        return;
    m_MatNoAlpha = MaterialTool::LoadFromResource("UI_NoAlpha");
    if (!m_MatNoAlpha)
        Log::Error("!!!m_MatNoAlpha Error: m_MatNoAlpha not find!!!");
}

void DollControl::OnLateFrame() {
    if (IsUpdate)
        AlignModel();
    ShowPicture();
}

void DollControl::SetImageRT(RawImage* kImage, bool bEnableMask) {
    m_EnableMask = bEnableMask;
    if (!kImage)
        return;
    m_imageRT = kImage;
    kImage->GetSceneObject().SetActive(false);
}

void DollControl::SetRTWidthAndHeight(int iRTWidth, int iRTHeight) {
    m_RTWidth = iRTWidth;
    m_RTHeight = iRTHeight;
}

SceneObject* DollControl::TextureRTObj() const { return m_imageRT ? &m_imageRT->GetSceneObject() : nullptr; }

void DollControl::MakePicture() {
    // Also stores the layer mask that ShowPicture hands to the camera.
    SetLayerID("UIRT");
    // Takes the old texture out of the image, which makes ShowPicture put the new one in.
    if (m_TextureRT)
        DeletePicture();
    m_TextureRT = new RenderTexture(m_RTWidth, m_RTHeight, RTCameraCtrl::texture_depth, RTCameraCtrl::rt_texture_format());
    m_TextureRT->SetSamples(RTCameraCtrl::antiAliasing);
    if (SceneObject* const camera = RTCameraCtrl::GetRTCamreaObj(Id()))
        camera->SetActive(true);
}

void DollControl::ShowPicture() {
    if (!m_imageRT || !m_TextureRT)
        return;
    // An image without a texture isn't connected yet. This block therefore runs once for each
    // picture, and the image becomes visible only now.
    if (!m_imageRT->GetTexture()) {
        m_imageRT->GetSceneObject().SetActive(true);
        m_imageRT->SetTexture(m_TextureRT.Get());
        m_imageRT->SetMaterial(m_MatNoAlpha.Get());
        if (m_MatNoAlpha)
            m_MatNoAlpha->SetFloat("_EnableMask", m_EnableMask ? 1 : 0);
    }
    // Repeated in each frame, so a new texture or a layer changed by SetLayerID reaches the camera
    // without further calls.
    if (Camera* const camera = RTCameraCtrl::GetRTCamrea(Id())) {
        camera->SetTarget(m_TextureRT.Get());
        camera->SetCullingMask(m_LayerMask);
    }
}

void DollControl::DeletePicture() {
    // The image lets go of the texture before it is destroyed, so that it never refers to a
    // destroyed one.
    if (m_imageRT)
        m_imageRT->SetTexture(nullptr);
    Destroy(m_TextureRT.Get());
    m_TextureRT = nullptr;
}

// The camera keeps its target until both are destroyed: without a target, it would draw over the whole screen.
void DollControl::ReleasePicture() {
    RTCameraCtrl::DeleteRTCameraObj(Id());
    DeletePicture();
}
