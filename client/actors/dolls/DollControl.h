#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <string>
#include <string_view>

class Animation;
class Material;
class NavMeshAgent;
class RawImage;
class VantorActorCtrl;
template <class T> class Class;

// Whom a doll stands for.
enum class DollTypeEnum : int {
    None = 0,  // it never gets a model
    Player = 1,
    Pet = 2,
    Monster = 3,
    Treasure = 4,
    ExploreArea = 5,
    OtherPlayer = 6,
    OtherTarget = 7,
    UIShow = 8,
    UIShowRt = 9,  // seen only in a picture that a camera of its own draws
    Npc = 10,
};

// A character wherever it isn't fighting. The doll is an object of its own that walks about or stands in a screen; its model
// comes out of a pool, stays below that pool's root, and does as the doll does.
class DollControl final : public Behaviour {
public:
    using LoadOkAction = Callback<void(DollControl*)>;

    // --- Making one ---

    // The doll is there at once, its model later, and never before this returns. The callback also comes when that can't be loaded, but
    // not for a name that no model has. With a camera for its picture and no parent, the doll stands before that camera.
    static DollControl* CreateDollAsync(const std::string& sModelName, int iModelScale, const std::string& sObjName, Transform* kParent,
                                        const Vector3& kLocalPos, const Vector3& kLocalEuler, DollTypeEnum eDollType, bool bAddNavAgent,
                                        bool _bIsUIShow, bool bAddCollider, const LoadOkAction& _ModelObjLoadOkAction, bool bUseRTCamera,
                                        int iRTWidth, int iRTHeight);
    // With its model, whose pack has to be open. Without one if that fails.
    static DollControl* CreateDoll(const std::string& sModelName, int iModelScale, const std::string& sObjName, Transform* kParent,
                                   DollTypeEnum eDollType, bool bAddNavAgent, bool _bIsUIShow, bool bAddCollider);

    // --- What it is ---

    std::string ModelName;  // and that of its pool
    DollTypeEnum DollType = DollTypeEnum::None;
    int ModelScale = 100;  // percent
    int HPOffsetY = 100;  // how far its name hangs above the place over its head, in hundredths
    bool IsUIShow = false;  // made for a screen

    SceneObject* ModelObj() const { return m_ModelObj.Get(); }
    SceneObject* DollObj() const { return m_DollObj.Get(); }
    Animation* AniCtrl() const;
    NavMeshAgent* NavAgent() const;
    VantorActorCtrl* ActorCtrl();
    bool IsLoading() const;  // its model, if there is one of that name
    void SetActorCtrl(VantorActorCtrl* actor);  // unless it has one

    // --- Its end ---

    // Another model in place of this one.
    void TryReCreateDoll(const std::string& sModelName, int iModelScale, const LoadOkAction& _ModelObjLoadOkAction);
    // The model goes back to its pool, the doll stays.
    void DeleteModel();
    // Everything goes back, and the doll's object with it. While there is no model, that object stays for its maker to destroy,
    // and no model comes any more.
    void Release();
    void End();  // the same, with the object in any case
    // The model falls over and goes back to its pool by itself; a treasure bursts into gold.
    void Die(bool bTreasure);

    // --- Where it stands ---

    bool IsUpdate = true;  // the model follows it each frame
    bool IsCustomCtrlModel = false;  // somebody else moves the model

    void SetBornPos(const Vector3& kPos, float fYaw);
    // An agent that isn't stopped walks on from there.
    void SetPosRot(const Vector3& kPos, const Quaternion& kRot, bool bStopAgent);
    void SetPosRotScale(const Vector3& kPos, const Quaternion& kRot, const Vector3& kScale);
    void SetRot(const Vector3& kEuler);
    void SetPosOffset(const Vector3& kOffset);
    // Takes the place of its parent in a screen, so far from where that one hangs.
    void StandInScreen(const Vector3& anchoredPosition);

    // Hands the model to somebody else, or takes it back. One of the two then comes to where the other is, if that is wanted.
    void SetCustomCtrlModel(bool bCustom, bool bSyncNow);
    // Also one that comes later. It is only seen while the doll itself is active: on a page that is shown, in a scene that is there.
    void SetModelActive(bool bActive);
    void SetLayerID(int iLayer);  // of the model, and of what its camera sees
    void SetLayerID(std::string_view sLayerName);

    // --- Its picture in a screen ---

    Ref<RawImage> m_imageRT;

    // Shows the picture as soon as there is one, and is hidden until then.
    void SetImageRT(RawImage* kImage, bool bEnableMask);
    void SetRTWidthAndHeight(int iRTWidth, int iRTHeight);  // of the next picture
    SceneObject* TextureRTObj() const;  // which has the image

    void OnCreated() override;
    void OnEnabled() override { ShowModel(); }
    void OnDisabled() override { ShowModel(); }
    // After everything that moves the doll.
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    static const Class<DollControl> s_Class;

    static DollControl* Make(const std::string& name, Transform* parent);
    void Describe(const std::string& modelName, int modelScale, DollTypeEnum type, bool isUIShow);
    void AddNavAgentAndCollider(bool addCollider);

    bool WantsModel() const { return !ModelName.empty() && DollType != DollTypeEnum::None; }
    void RequestModel(bool forScreen, const LoadOkAction& action);
    void OnModelArrived(VantorActorCtrl* actor, bool forScreen, const LoadOkAction& action);
    void TakeActor(VantorActorCtrl* actor);
    void Hold(VantorActorCtrl* actor);
    // Whoever made it die or released it has given it away: it may be somebody else's by now.
    void LetGoOfLost();
    void CloseRequest();
    void ForgetModel();
    void GiveBackUse();
    void RestoreModel();

    void ShowModel();
    void AlignModel();
    void WarpAgent(const Vector3& position);

    void MakePicture();
    void ShowPicture();
    void DeletePicture();
    void ReleasePicture();

    Ref<VantorActorCtrl> m_ActorCtrl;
    int m_Turn = 0;  // in which the actor is this doll's
    bool m_ReleasePending = false;
    Ref<Animation> m_AniCtrl;
    Ref<SceneObject> m_ModelObj, m_DollObj;
    bool m_IsModelActive = true;
    Ref<NavMeshAgent> m_NavAgent;
    static inline Use<Material> m_MatNoAlpha;  // of all pictures
    bool m_EnableMask = true;
    Use<RenderTexture> m_TextureRT;
    std::uint32_t m_LayerMask = 0;
    int m_RTWidth = 500, m_RTHeight = 500;
    int m_LoadCallBackID = 0;  // of the request under way
    bool m_IsAsking = false;  // its number isn't known yet
    std::string m_UsedModel;  // what is counted as used by this doll, since that generation
    int m_UsedSince = 0;
};
