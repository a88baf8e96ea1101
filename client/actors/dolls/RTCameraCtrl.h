#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/object/Ref.h"

#include <map>

class Camera;
class SceneObject;
template <class T> class Class;

// The cameras for models that a screen shows as pictures: each model has one, by number. They stand in a row far below every scene, and
// draw what is right in front of them in the layer "UIRT". A new camera draws into nothing until a RenderTexture is set as its target.
class RTCameraCtrl {
public:
    static void AddRTCamrea(int id);  // unless there is one
    // Returns the camera with this number, which is made if there is none yet. Nothing if something else has destroyed it, until
    // DeleteRTCameraObj.
    static Camera* GetRTCamrea(int id);
    static SceneObject* GetRTCamreaObj(int id);
    static void HideRTCameraObj(int id);
    static void DeleteRTCameraObj(int id);  // also destroys the objects below the camera

    // For cameras that are made from now on.
    static inline int OneOffset = 10;  // how far apart the cameras stand, and how far they see
    static inline int CamFov = 45;

    // For the textures that show dolls.
    static inline int antiAliasing = 1;  // samples a pixel
    static inline int texture_depth = 16;
    // Only phones use the format that is set here: other devices always have 8 bits a channel.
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
