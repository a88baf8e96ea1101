#pragma once

#include "client/actors/AnimType.h"
#include "client/actors/dolls/DollControl.h"
#include "engine/base/OrderedMap.h"
#include "engine/draw/Light.h"

#include <memory>
#include <string>
#include <vector>

class VantorActorCtrl;

// Shows characters in screens, each by the number of its doll: among the controls, or as a picture that a camera of its own
// draws. Each side of a screen has a light.
//
// A doll with a picture is only known once its model has loaded: before that, functions with its number do nothing. So its callback has
// to remove it if the screen was closed meanwhile.
class ShowUIModel : public std::enable_shared_from_this<ShowUIModel> {
public:
    static std::shared_ptr<ShowUIModel> GetInst();

    float ModelScaleSize = 4;  // for scripts; native code doesn't use it

    // --- Showing one ---

    // Shows a character among the controls of a screen, and returns its number. At a scale of 100, a unit of the model is as high as
    // 375 units of the canvas: half the height of the screen, unless the screen is narrower than 16:9. The position is in units of the
    // canvas, to the right and down from the doll's anchors, which are set like the parent's. Without kEuler, characters on side 1,
    // the left, and side 2 face each other, and those on other sides turn their backs to the player. Side 2 has a light of its own.
    int CreateUIModel(int iSide, const std::string& sModelName, int iScale, int iPosX, int iPosY, Transform* kParent);
    int CreateUIModel(int iSide, const std::string& sModelName, int iScale, int iPosX, int iPosY, Transform* kParent,
                      const Vector3& kEuler);
    // Shows a character as a picture in an image, which must have no texture yet, and returns its number. Pass nil for the parent:
    // then the position counts from the camera that draws the picture, such as Vector3(0, -0.7, 3). The scale is in percent. With
    // bEnableMask, the picture is transparent around the character, else black. The callback gets the doll's object. Pictures on the
    // same side share the light of the first one that asked for it, and lose it when that one is removed.
    int CreateUIModelRT(int side, const std::string& sModelName, bool bAddLight, int iScale, const Vector3& kLocalPos,
                        const Vector3& kLocalEuler, Transform* kParent, int iRTWidth, int iRTHeight, RawImage* kImage, bool bEnableMask,
                        const Callback<void(SceneObject*)>& kCallComplete);
    void RemoveModelDoll(int iInstanceID);
    void ClearAllModeDoll();  // removes all characters and their lights

    // --- What it does. Nothing happens when there is no such doll. ---

    // Sets the character's position in the world, and rotation and scale relative to its parent.
    void SetPosAndRot(int iInstanceID, const Vector3& kPos, const Quaternion& kRot, const Vector3& kScale);
    void SetRot(int iInstanceID, float fRotY);  // turns the character to this angle about the vertical axis, in degrees
    void SetModelActive(int iInstanceID, bool bActive);
    // Plays the clip once, then the character stands idle; SPE_IDLE is repeated.
    void ModelPlayAnimation(int iInstanceID, AnimType eAnimType);
    // Calls ModelPlayAnimation for the character on this object.
    void DollControlPlayAnimation(SceneObject* kDollObj, AnimType eAnimType);
    float GetModelAnimationLength(int iInstanceID, AnimType eAnimType);  // -1 when there is no such doll or it has no model
    SceneObject* GetModelObj(int iInstanceID);                           // returns the character's model; nothing until it has loaded
    SceneObject* GetTextureRTObj(int iInstanceID);                       // the object of the image that shows the character
    // Sets whether scripts move the models themselves. Counts for all characters that are there now, whatever the number, and not for
    // later ones.
    void IsSetCustomCtrlModel(int iInstanceID, bool bSet);

    // --- The lights ---

    // Changes the light of side 1 or 2, which only exists while the side has characters. Sides 101 and 102 are the lights of their
    // pictures. The bounce intensity changes nothing.
    void ModifyLight(int iSide, float fIntensity, float fBounceIntensity);
    void ModifyLightTrans(int iSide, const Transform& kTrans);   // gives the light of a side the local rotation of this transform
    void ModifyLightRotation(int iSide, const Vector3& kEuler);  // sets the local rotation of the light of a side, in degrees
    void SetLightOn(int iSide, bool bOn);

private:
    static const Class<ShowUIModel> s_Class;

    struct UIModelLightInfo {
        std::vector<int> m_IDList;  // dolls that keep the light: it is destroyed when the last of them is removed
        Ref<Light> m_Light;
    };

    DollControl* Find(int id) const;
    VantorActorCtrl* FindActor(int id) const;  // null unless it can play clips
    Light* FindLight(int side) const;
    void AcquireSideLight(int side, int dollId);
    void AddPictureLight(int side, int dollId);
    void LeaveLight(int dollId);

    OrderedMap<int, UIModelLightInfo> m_LightInfoDict;
    OrderedMap<int, Ref<DollControl>> m_DollDict;
};
