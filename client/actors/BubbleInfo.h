#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

class Camera;
class CameraModule;
class Canvas;
class DollControl;
class Image;
class Outline;
class RectTransform;
class Shadow;
class Text;
class VantorActorCtrl;
struct RayHit;
enum class TextType : int;

// A piece of user interface that hangs in the scene over the object it is on: a name, some words, a title. What it looks like is a
// template of the game, which comes with the first bubble of its kind. It follows its object, and can turn to the camera.
class BubbleInfo final : public Behaviour {
public:
    enum class BubbbleTypeEnum : int {
        BUBBLE_INFO = 0,         // a title and a message
        BUBBLE_PLAYERNAME = 1,   // seen through everything; of those that would lie over one another, the nearest
        BUBBLE_WORD = 2,         // what somebody says
        BUBBLE_DWORLDTITLE = 3,  // a title with a description, or gray with the level at which it opens
        BUBBLE_CUSTOM = 4,       // any template: see Create3DUIByCustomPrefab
        BUBBLE_DRAWCARD = 5,     // two messages
        Num = 6,
    };
    BubbbleTypeEnum EBubbleType = BubbbleTypeEnum::BUBBLE_INFO;

    // --- Where it is ---

    bool RotateSameCamera = false;  // faces the camera
    bool IsAutoSize = false;        // as large on the screen from any distance, while it faces the camera
    Vector3 UIOffset;               // from what it follows, in the world
    Vector3 UIRotation;             // added to that of what it follows, unless it faces the camera
    Vector3 UIScale{1, 1, 1};

    // Instead of its own object; none: that one again.
    void SetCustomTrans(Transform* place);
    // The place over the head of the doll on its object, as soon as the doll has a model.
    void SetTransToHeadMarkPos(bool on);

    // --- When it is seen ---

    float CheckCameraCanViewLength = 0;     // farther from the camera, it is hidden; 0: it never is
    float CheckCameraCanViewBound = 0.1f;   // half its width for that, where it leaves the picture
    bool isShowDebugLine = false;           // scripts set it; there is no such line

    bool IsTitle = false;  // of a place: gives way to what somebody says, and is touched for it

    void Set3DUIShowState(bool show);
    void CheckMainCameraCanView();

    // --- What it says. An empty text hides its part. ---

    void SetText(const std::string& title, const std::string& message);
    void SetTextID(int title, int message);  // 0: the text that was there stays
    void SetTitleGray(bool gray);

    // --- Its objects: none until its template is there ---

    Callback<void(SceneObject*)> LoadUIObjCompleteCall;  // gets what was made of the template of its kind
    void RunUIObjLoadCompleteCallback();
    // Another template; the callback gets what was made of it. Who had something else before calls Release3DUI first.
    void Create3DUIByCustomPrefab(const std::string& nodeName, const std::string& templateName, bool needOverlay,
                                  const Callback<void(SceneObject*)>& onLoaded);
    // Takes it away, at once or after a second. It comes back when the component is switched off and on.
    void Release3DUI(bool delay);

    SceneObject* UIRootObj() const;
    Text* TextTitle() const;
    void SetTextTitle(Text* text);
    Image* ImageBG() const;
    void SetImageBG(Image* image);
    Image* ImageBGGray() const;
    void SetImageBGGray(Image* image);

    // --- All of them ---

    static SceneObject& UICanvas_3D_Obj();  // what they stand below
    static void SetUICanvas3DObjShow(bool show);
    // Part of the picture, at its top, that is left to buttons. Titles and words stay below it, and between the sides, while their
    // places are in view. Titles that would be too far from these are hidden.
    static void SetRoomAbove(float part) { s_RoomAbove = part; }
    static void SetRoomAtLeft(float part) { s_RoomAtLeft = part; }  // likewise, for as long as there is room above
    // The place whose title a finger at this pixel touches, as if a ray had met it. None where the title's object has no collider.
    static std::optional<RayHit> TitledPlaceAt(Vector2 point, const Camera& camera);
    static void PreLoadPrefab();     // the templates of all kinds, unless they are there
    static void PrefabDicClear();    // gives them back
    static void ReleaseAllSubNode();  // before the packs go

    void OnLateFrame() override;
    void OnDisabled() override;

private:
    static const Class<BubbleInfo> s_Class;

    struct Kind;
    static const Kind Kinds[];
    // Templates are asked for, and given back, in the same generation of the resource manager. This is none.
    static constexpr int NotLoaded = -1;

    void TryCreateUI();
    void BuildFromTemplate(const Kind& kind, const SceneObject* original);
    void OnCustomLoaded(const Object* original, const std::string& nodeName, const Callback<void(SceneObject*)>& onLoaded);
    void MakeRoot(const Object* original, const std::string& name);
    void ReleaseCustomPrefab();

    void RefreshContent();
    void ShowGray();
    void ShowTitle();
    void ShowMessage();

    void UpdateFollow();
    static void ThinOutNames(const Camera& camera);
    bool FindHeadMark();
    bool IsInView(const Camera& camera) const;
    void Place(Transform& root, const Transform& eye) const;
    bool LeaveRoom(Transform& root, const Camera& camera) const;
    Camera* SceneCamera();

    TextType m_TitleIDType{}, m_MessageIDType{};
    int m_TitleID = 0, m_MessageID = 0;
    std::string m_Title = "Title", m_Message = "Message";
    bool m_NeedOverlayShader = false;

    Ref<SceneObject> m_UIRootObj;
    Ref<Text> m_TextTitle, m_TextTitleGray, m_TextMessage, m_TextMessageGray;
    Ref<Image> m_ImageBG, m_ImageBGGray;
    Ref<RectTransform> m_Tip;  // some templates have one
    Ref<Outline> m_TitleOutline;
    Ref<Shadow> m_TitleShadow;
    bool m_IsBackgroundHidden = false;  // for want of a title
    bool IsLoadOk = false;              // nothing more is to be made

    std::string m_CustomNodeName, m_CustomPrefabName;
    Callback<void(SceneObject*)> m_CustomLoadCall;
    int m_LoadRequestId = 0;
    int m_CustomLoadedIn = NotLoaded;

    std::shared_ptr<CameraModule> m_CameraModule;
    Ref<Transform> m_FollowTrans;
    bool m_FollowsHeadMark = false;
    Ref<VantorActorCtrl> m_MarkedActor;  // whose head mark it follows
    bool m_ShowState = true;
    bool m_TitleGray = false, m_TitleGrayApplied = false;
    bool m_CameraCanView = false;
    Vector2 m_TitleSize;       // of a name
    bool m_IsCovered = false;  // by a nearer one
    bool m_IsAstray = false;   // a title that would be too far from its place

    static inline Ref<SceneObject> s_UICanvas3DObj;
    static inline Ref<Canvas> s_UICanvas3D;
    static inline bool s_UICanvas3DShow = true;
    static inline std::map<BubbbleTypeEnum, Ref<SceneObject>> s_PrefabDic;  // none while a template is on its way
    static inline int s_PreLoadedIn = NotLoaded;
    static inline std::map<int, Ref<BubbleInfo>> s_BubbleObjDic;  // those with objects, by identity
    static inline float s_RoomAbove = 0, s_RoomAtLeft = 0;
    static inline int s_ThinnedOutIn = 0;                         // frame
};
