#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/object/Ref.h"

#include <map>

class Camera;
class SceneObject;
template <class T> class Class;

// A camera of its own for each model that a screen shows as a picture, by number. They stand in a row far below every scene, and
// see what is right before them and in the layer "UIRT". Whoever shows the picture also makes it.
class RTCameraCtrl {
public:
    static void AddRTCamrea(int id);  // unless there is one
    // These make it, too. None once somebody has destroyed it, until its number is deleted.
    static Camera* GetRTCamrea(int id);
    static SceneObject* GetRTCamreaObj(int id);
    static void HideRTCameraObj(int id);
    static void DeleteRTCameraObj(int id);  // with all that stands before it

    // For cameras that are made from now on.
    static inline int OneOffset = 10;  // between two of them, and how far they see
    static inline int CamFov = 45;

    // For the pictures. Devices other than phones always keep 8 bits a channel.
    static inline int antiAliasing = 1;  // samples a pixel
    static inline int texture_depth = 16;
    static RenderTextureFormat rt_texture_format() { return texture_format; }
    static void SetRtTextureFormat(RenderTextureFormat format);

private:
    static const Class<RTCameraCtrl> s_Class;

    struct RTCameraInfo {
        Ref<SceneObject> RTCameraObj;
        Ref<Camera> RTCamera;
    };

    static RTCameraInfo CreateRTCameraObj(int index);
    static const RTCameraInfo* FindOrAdd(int id, const char* caller);

    static inline Ref<SceneObject> RTCameraRootObj;
    static inline std::map<int, RTCameraInfo> RTCameraDic;
    static inline int RTCameraIndex = 0;
    static inline RenderTextureFormat texture_format = RenderTextureFormat::Argb32;
};
