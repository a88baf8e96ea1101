#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/object/Ref.h"

#include <map>

class Camera;
class SceneObject;
template <class T> class Class;

// The cameras for models that a screen shows as pictures. Each has the number of its model, which CreateUIModelRT of ShowUIModel returns.
// They stand in a row far below every scene, and draw only what is right in front of them in the model's layer, which is "UIRT" unless it
// was changed. A new camera draws into nothing until a RenderTexture is set as its target.
class RTCameraCtrl {
public:
    static void AddRTCamrea(int id);  // does nothing when there is a camera with this number
    // Returns the camera with this number, which is made if there is none yet. Nothing if something else has destroyed it, until
    // DeleteRTCameraObj.
    static Camera* GetRTCamrea(int id);
    // Returns the object with the camera of this number, which is made if there is none yet.
    static SceneObject* GetRTCamreaObj(int id);
    static void HideRTCameraObj(int id);    // makes the camera's object inactive
    static void DeleteRTCameraObj(int id);  // also destroys the objects below the camera

    // For cameras that are made from now on.
    static inline int OneOffset = 10;  // how far apart the cameras stand, and how far they see
    static inline int CamFov = 45;     // the vertical field of view of new cameras, in degrees

    // For the textures that show dolls.
    static inline int antiAliasing = 1;    // samples for each pixel
    static inline int texture_depth = 16;  // has no effect: the textures that show dolls always have a depth of 24 bits
    // Only phones keep the format that is set here: on other devices, it stays Argb32. With any format, pixels have 8 bits a channel.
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
