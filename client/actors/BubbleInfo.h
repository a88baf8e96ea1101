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

// A piece of user interface that follows its object: a name, some words, a title. It can turn to the camera. The game has a template for
// each kind, which says what the piece looks like.
class BubbleInfo final : public Behaviour {
public:
    enum class BubbbleTypeEnum : int {
        BUBBLE_INFO = 0,         // a title and a message
        BUBBLE_PLAYERNAME = 1,   // seen through everything; where names overlap, only the nearest is shown
        BUBBLE_WORD = 2,         // what somebody says
        BUBBLE_DWORLDTITLE = 3,  // the title of a place with a description; or gray, with the level at which the place opens
        BUBBLE_CUSTOM = 4,       // any template: see Create3DUIByCustomPrefab
        BUBBLE_DRAWCARD = 5,     // two messages
        Num = 6,
    };
    BubbbleTypeEnum EBubbleType = BubbbleTypeEnum::BUBBLE_INFO;

    // --- Where it is ---

    bool RotateSameCamera = false;  // faces the camera
    bool IsAutoSize = false;        // keeps its size on the screen at any distance; only if it faces the camera
    Vector3 UIOffset;               // from the place that it follows, in world space
    Vector3 UIRotation;             // in degrees, added to the local rotation of what it follows, unless it faces the camera
    Vector3 UIScale{1, 1, 1};

    // Follows this place instead of its own object; with nothing, its own object again.
    void SetCustomTrans(Transform* place);
    // Follows the place over the head of its object's doll, as soon as the doll has a model. With false, follows its own object again.
    void SetTransToHeadMarkPos(bool on);

    // --- When it is seen ---

    float CheckCameraCanViewLength = 0;  // hidden when farther from the camera than this, or out of the picture; 0: never
    // Only counts with CheckCameraCanViewLength: how far the bubble reaches to each side of its place. It is out of the picture when
    // both ends are.
    float CheckCameraCanViewBound = 0.1f;
    bool isShowDebugLine = false;  // scripts set it; there is no such line

    // The title of a place: hidden where characters' words or a nearer title would cover it. Touching it is like touching the collider
    // on its object.
    bool IsTitle = false;

    void Set3DUIShowState(bool show);  // shows or hides this bubble
    void CheckMainCameraCanView();     // finds out anew whether CheckCameraCanViewLength hides the bubble

    // --- What it says ---

    void SetText(const std::string& title, const std::string& message);
    // Takes the numbers of two texts. The title's kind is TitleType; the message's is INTERFACE, or m_MessageIDType while the bubble
    // is gray. 0: the text that was there stays.
    void SetTextID(int title, int message);
    void SetTitleGray(bool gray);  // makes the bubble gray, or restores its colours

    // --- Its objects: null until its template is loaded ---

    // Called with the bubble's object once it is made from the template of its kind.
    Callback<void(SceneObject*)> LoadUIObjCompleteCall;
    void RunUIObjLoadCompleteCallback();  // calls LoadUIObjCompleteCall if the bubble's object is there
    // Makes the bubble's object from another template, and names it nodeName; the callback gets it. Turns on RotateSameCamera and
    // IsAutoSize. With needOverlay, the object is seen through everything. If there is an object already, call Release3DUI first: else
    // that is shown until the new one is loaded.
    void Create3DUIByCustomPrefab(const std::string& nodeName, const std::string& templateName, bool needOverlay,
                                  const Callback<void(SceneObject*)>& onLoaded);
    // Removes the bubble's object, at once or after a second. It is made again when the component is disabled and enabled.
    void Release3DUI(bool delay);

    SceneObject* UIRootObj() const;  // the bubble's object, once it is made
    Text* TextTitle() const;
    void SetTextTitle(Text* text);
    Image* ImageBG() const;
    void SetImageBG(Image* image);
    Image* ImageBGGray() const;
    void SetImageBGGray(Image* image);

    // --- All of them ---

    static SceneObject& UICanvas_3D_Obj();        // the parent of all bubbles' objects
    static void SetUICanvas3DObjShow(bool show);  // shows or hides all bubbles
    // Keeps a part of the screen's height, at its top, free for buttons. Titles and words stay below that, and between
    // the sides of the screen, while their places are in view. A title that would be too far from its place is hidden.
    static void SetRoomAbove(float part) { s_RoomAbove = part; }
    static void SetRoomAtLeft(float part) { s_RoomAtLeft = part; }  // a part of the screen's width to keep free, if SetRoomAbove is used
    // Returns the place whose title is at this pixel, as if a ray had hit its collider. Null when there is no title, or
    // its object has no collider.
    static std::optional<RayHit> TitledPlaceAt(Vector2 point, const Camera& camera);
    static void PreLoadPrefab();     // loads the templates of all kinds, unless they are loaded
    static void PrefabDicClear();    // releases the templates that PreLoadPrefab has loaded
    static void ReleaseAllSubNode();  // removes all bubbles' objects and releases their templates, before packs are closed

    void OnLateFrame() override;
    void OnDisabled() override;

private:
    static const Class<BubbleInfo> s_Class;

    struct Kind;
    static const Kind Kinds[];
    // The value of m_CustomLoadedIn and s_PreLoadedIn while no templates are requested. Otherwise, they keep the
    // ResourceManager::Generation() of the request: once that has changed, the templates must not be released any more.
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
    Ref<RectTransform> m_Tip;  // points to the place; null when the template has none
    Ref<Outline> m_TitleOutline;
    Ref<Shadow> m_TitleShadow;
    bool m_IsBackgroundHidden = false;  // true while the title is empty
    bool IsLoadOk = false;              // false: OnLateFrame makes the object as soon as its template is loaded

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
    Vector2 m_TitleSize;       // of a player's name, for ThinOutNames
    bool m_IsCovered = false;  // hidden, as another bubble would cover it
    bool m_IsAstray = false;   // a title that would be too far from its place

    static inline Ref<SceneObject> s_UICanvas3DObj;
    static inline Ref<Canvas> s_UICanvas3D;
    static inline bool s_UICanvas3DShow = true;
    static inline std::map<BubbbleTypeEnum, Ref<SceneObject>> s_PrefabDic;  // null while a template is loading
    static inline int s_PreLoadedIn = NotLoaded;
    static inline std::map<int, Ref<BubbleInfo>> s_BubbleObjDic;  // bubbles that have objects, by Id
    static inline float s_RoomAbove = 0, s_RoomAtLeft = 0;
    static inline int s_ThinnedOutIn = 0;                         // the frame of the last ThinOutNames
};
