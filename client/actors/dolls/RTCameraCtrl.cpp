/*
 * Keeps one camera for each id in RTCameraDic and makes it the first time someone asks for it. The
 * getters go through FindOrAdd and so through AddRTCamrea, while hiding and deleting leave unknown
 * ids alone. RTCameraIndex hands out places in the row, separately from the ids, and starts over
 * once the last camera is deleted. All of the state is static, so every user of the class shares
 * the same cameras.
 */
#include "client/actors/dolls/RTCameraCtrl.h"

#include "engine/base/Format.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/log/Log.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

#include <cstdint>

namespace {

constexpr float Depth = -200;

// The target of cameras that have no picture yet: without a target, they would draw over the whole screen.
BuiltIn<RenderTexture> s_Nowhere([] { return new RenderTexture(1, 1, 0); });

}  // namespace

RTCameraCtrl::RTCameraInfo RTCameraCtrl::CreateRTCameraObj(int index) {
    // The root is made on first use and survives scene loads, and with it the cameras below it. If
    // it has been destroyed, the next camera makes a new one.
    if (!RTCameraRootObj) {
        RTCameraRootObj = SceneObject::Create("RTCameraRoot");
        RTCameraRootObj->KeepAcrossLoads();
    }
    SceneObject* const object = SceneObject::Create("RTCamera");
    object->SetParent(RTCameraRootObj.Get());
    // Index 3 with an offset of 10 stands at x = 30. The product is taken in 64 bits, so that a
    // large offset set by a script can't overflow an int.
    object->GetTransform().SetLocalPosition({static_cast<float>(std::int64_t{index} * OneOffset), Depth, 0});

    auto* const camera = object->GetOrAddComponent<Camera>();
    camera->SetTarget(s_Nowhere.Get());
    camera->SetCullingMask(Layers::MaskOfNames({"UIRT"}));
    camera->SetClearing(ClearMode::Color);
    // An alpha of 0 leaves the pixels that no model covers transparent in the target.
    camera->SetBackground({0, 0, 0, 0});
    camera->SetUsesOcclusionCulling(false);
    camera->SetNear(0.3f);
    camera->SetFar(static_cast<float>(OneOffset));
    camera->SetFieldOfView(static_cast<float>(CamFov));
    camera->SetAllowsHdr(false);
    camera->SetAllowsMultisampling(false);
    return {object, camera};
}

void RTCameraCtrl::AddRTCamrea(int id) {
    // The index is raised before it is used, so the first camera stands one offset away from the
    // root, not on it.
    if (!RTCameraDic.contains(id))
        RTCameraDic.emplace(id, CreateRTCameraObj(++RTCameraIndex));
}

// The result points into RTCameraDic. A std::map keeps its entries in place when others come or
// go, so it holds until this id is deleted.
const RTCameraCtrl::RTCameraInfo* RTCameraCtrl::FindOrAdd(int id, const char* caller) {
    AddRTCamrea(id);
    const auto found = RTCameraDic.find(id);
    if (found != RTCameraDic.end())
        return &found->second;
    Log::Error(Format("{0} Error:{1}", caller, id));
    return nullptr;
}

Camera* RTCameraCtrl::GetRTCamrea(int id) {
    const RTCameraInfo* const info = FindOrAdd(id, "GetRTCamrea");
    return info ? info->RTCamera.Get() : nullptr;
}

SceneObject* RTCameraCtrl::GetRTCamreaObj(int id) {
    const RTCameraInfo* const info = FindOrAdd(id, "GetRTCamreaObj");
    return info ? info->RTCameraObj.Get() : nullptr;
}

void RTCameraCtrl::HideRTCameraObj(int id) {
    const auto found = RTCameraDic.find(id);
    // Doesn't use FindOrAdd, which would make a camera just to hide it.
    if (found != RTCameraDic.end() && found->second.RTCameraObj)
        found->second.RTCameraObj->SetActive(false);
}

void RTCameraCtrl::DeleteRTCameraObj(int id) {
    if (const auto found = RTCameraDic.find(id); found != RTCameraDic.end()) {
        Destroy(found->second.RTCameraObj.Get());
        RTCameraDic.erase(found);
    }
    // Places are given anew only when no camera is left. With cameras at 1 and 3 after 2 was
    // deleted, the next one gets 4; starting over earlier would put it where another still stands.
    if (RTCameraDic.empty())
        RTCameraIndex = 0;
}

void RTCameraCtrl::SetRtTextureFormat(RenderTextureFormat format) {
    texture_format = RenderSupport::DeviceKind() == RenderSupport::OpenGles3 ? format : RenderTextureFormat::Argb32;
}

const Class<RTCameraCtrl> RTCameraCtrl::s_Class("RTCameraCtrl", [](Builder<RTCameraCtrl>& c) {
    c.New<>();
    c.Function("AddRTCamrea", &RTCameraCtrl::AddRTCamrea);
    c.Function("GetRTCamrea", &RTCameraCtrl::GetRTCamrea);
    c.Function("GetRTCamreaObj", &RTCameraCtrl::GetRTCamreaObj);
    c.Function("HideRTCameraObj", &RTCameraCtrl::HideRTCameraObj);
    c.Function("DeleteRTCameraObj", &RTCameraCtrl::DeleteRTCameraObj);
    c.Variable("OneOffset", &RTCameraCtrl::OneOffset);
    c.Variable("CamFov", &RTCameraCtrl::CamFov);
    c.Variable("antiAliasing", &RTCameraCtrl::antiAliasing);
    c.Variable("texture_depth", &RTCameraCtrl::texture_depth);
    c.Property("rt_texture_format", &RTCameraCtrl::rt_texture_format, &RTCameraCtrl::SetRtTextureFormat);
});
