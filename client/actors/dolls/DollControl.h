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
    None = 0,  // a doll of this type never gets a model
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

// A character outside of battles. The doll is an object of its own that walks about or stands in a screen. Its model comes out of a
// pool, stays below that pool's root, and is put where the doll is in every frame.
class DollControl final : public Behaviour {
public:
    using LoadOkAction = Callback<void(DollControl*)>;

    // --- Making one ---

    // Returns a doll at once; its model may come later. The callback is never called before this returns. It is also called when the
    // model can't be loaded, but not when no pack has a model of that name. With a camera for its picture and no parent, the doll
    // becomes a child of that camera, so that kLocalPos counts from there.
    static DollControl* CreateDollAsync(const std::string& sModelName, int iModelScale, const std::string& sObjName, Transform* kParent,
                                        const Vector3& kLocalPos, const Vector3& kLocalEuler, DollTypeEnum eDollType, bool bAddNavAgent,
                                        bool _bIsUIShow, bool bAddCollider, const LoadOkAction& _ModelObjLoadOkAction, bool bUseRTCamera,
                                        int iRTWidth, int iRTHeight);
    // Returns a doll that has its model already: the model's pack has to be loaded. If it isn't, the doll has no model.
    static DollControl* CreateDoll(const std::string& sModelName, int iModelScale, const std::string& sObjName, Transform* kParent,
                                   DollTypeEnum eDollType, bool bAddNavAgent, bool _bIsUIShow, bool bAddCollider);

    // --- What it is ---

    std::string ModelName;  // also the name of the model's pool
    DollTypeEnum DollType = DollTypeEnum::None;
    int ModelScale = 100;  // percent
    int HPOffsetY = 100;  // how far its name hangs above the place over its head, in hundredths of a unit, times the doll's scale
    bool IsUIShow = false;  // made for a screen

    SceneObject* ModelObj() const { return m_ModelObj.Get(); }
    SceneObject* DollObj() const { return m_DollObj.Get(); }
    Animation* AniCtrl() const;
    NavMeshAgent* NavAgent() const;
    VantorActorCtrl* ActorCtrl();
    bool IsLoading() const;  // whether its model will still come; false when no pack has one of that name
    void SetActorCtrl(VantorActorCtrl* actor);  // does nothing when the doll has an actor already

    // --- Its end ---

    // Releases the model and loads another one in its place.
    void TryReCreateDoll(const std::string& sModelName, int iModelScale, const LoadOkAction& _ModelObjLoadOkAction);
    // The model goes back to its pool, the doll stays.
    void DeleteModel();
    // Releases the model and the picture, and destroys the doll's object. A doll without a model keeps its object, which its maker has
    // to destroy, and gets no model any more.
    void Release();
    void End();  // like Release, but destroys the object in any case
    // Destroys the doll. Its model dies and goes back to its pool by itself; a treasure bursts into gold.
    void Die(bool bTreasure);

    // --- Where it stands ---

    bool IsUpdate = true;  // the model is put where the doll is in each frame
    bool IsCustomCtrlModel = false;  // other code moves the model

    void SetBornPos(const Vector3& kPos, float fYaw);
    // With bStopAgent, the doll's NavMeshAgent is disabled; else it is enabled, and stands there without a destination.
    void SetPosRot(const Vector3& kPos, const Quaternion& kRot, bool bStopAgent);
    void SetPosRotScale(const Vector3& kPos, const Quaternion& kRot, const Vector3& kScale);
    void SetRot(const Vector3& kEuler);
    void SetPosOffset(const Vector3& kOffset);
    // For a doll in a screen: copies the RectTransform of its parent, but with this anchored position.
    void StandInScreen(const Vector3& anchoredPosition);

    // With bCustom, the doll no longer moves its model, so that other code can; without, it does so again. With
    // bSyncNow, the model first moves to the doll, or without bCustom the doll to the model.
    void SetCustomCtrlModel(bool bCustom, bool bSyncNow);
    // Shows or hides the model, also one that is still loading. It is only shown while the doll's own object is active, too.
    void SetModelActive(bool bActive);
    void SetLayerID(int iLayer);  // of the model; the camera of its picture draws only this layer
    void SetLayerID(std::string_view sLayerName);

    // --- Its picture in a screen ---

    Ref<RawImage> m_imageRT;

    // Sets the image that shows the doll's picture; it must have no texture yet. The image is hidden until there is a picture.
    void SetImageRT(RawImage* kImage, bool bEnableMask);
    void SetRTWidthAndHeight(int iRTWidth, int iRTHeight);  // of the next picture
    SceneObject* TextureRTObj() const;  // the object of m_imageRT

    void OnCreated() override;
    void OnEnabled() override { ShowModel(); }
    void OnDisabled() override { ShowModel(); }
    // Puts the model where the doll is, after scripts and NavMeshAgents have moved the doll, and shows the doll's picture in its image.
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
    // Forgets a model that was released or died without this doll's doing: another doll may use it by now.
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
    int m_Turn = 0;  // the actor's Turn() while it is this doll's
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
    bool m_IsAsking = false;  // a request is just being made, and has no number yet
    std::string m_UsedModel;  // the template to release, and ResourceManager::Generation() when it was requested
    int m_UsedSince = 0;
};
