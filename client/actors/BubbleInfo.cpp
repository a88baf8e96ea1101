// What bubbles are made of, and what they say.
#include "client/actors/BubbleInfo.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/texts/LanguageService.h"
#include "client/scripting/Util.h"
#include "client/ui/UITools.h"
#include "client/ui/effects/AddGUIOverlayShader.h"
#include "engine/events/CanvasCaster.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"
#include "engine/ui/Outline.h"
#include "engine/ui/Text.h"

#include <algorithm>

// --- Kinds ---

// The template of a kind, and where its parts stand in it.
struct BubbleInfo::Kind {
    BubbbleTypeEnum Type;
    const char* Template;
    const char* Suffix;  // of its object's name, after that of the component
    const char* Title = nullptr;
    const char* Message = nullptr;
    const char* Background = nullptr;
    const char* TitleGray = nullptr;
    const char* MessageGray = nullptr;
    const char* BackgroundGray = nullptr;
    // BuildFromTemplate ors these into the bubble's own switches, so true turns a switch on and
    // false leaves it as it was set before.
    bool FacesCamera = false, IsAutoSize = false, IsOverlay = false;
};

// BUBBLE_CUSTOM has no row, since its template is named in the call of Create3DUIByCustomPrefab.
// Any other kind without a row would never get an object, because PreLoadPrefab requests just the
// templates listed here. The paths start below the template's root.
const BubbleInfo::Kind BubbleInfo::Kinds[] = {
    {.Type = BubbbleTypeEnum::BUBBLE_INFO,
     .Template = "UI_BubbleInfo_Item",
     .Suffix = "_BubbleInfo",
     .Title = "Node_Bubble/Image_BubbleBG/Text_Title",
     .Message = "Node_Bubble/Image_BubbleBG/Text_Message",
     .Background = "Node_Bubble/Image_BubbleBG"},
    {.Type = BubbbleTypeEnum::BUBBLE_PLAYERNAME,
     .Template = "UI_BubblePlayerName_Item",
     .Suffix = "_BubblePlayerName",
     .Title = "Node_Bubble/Text_UserName",
     .IsAutoSize = true,
     .IsOverlay = true},
    {.Type = BubbbleTypeEnum::BUBBLE_WORD,
     .Template = "UI_BubbleWord_Item",
     .Suffix = "_BubbleWord",
     .Title = "Node_Bubble/Image_BG/Text_Word",
     .Background = "Node_Bubble/Image_BG",
     .IsAutoSize = true},
    {.Type = BubbbleTypeEnum::BUBBLE_DWORLDTITLE,
     .Template = "UI_BubbleDWorldTitle_Item",
     .Suffix = "_BubbleDWorldTitle",
     .Title = "Node_Bubble/Node_BubbleBG/Text_Title",
     .Message = "Node_Bubble/Node_BubbleBG/Image_BubbleBG/Text_Desc",
     .Background = "Node_Bubble/Node_BubbleBG/Image_BubbleBG",
     .TitleGray = "Node_Bubble/Node_BubbleBGGray/Text_Title",
     .MessageGray = "Node_Bubble/Node_BubbleBGGray/Image_BubbleBGGray/Text_Unlock_Level",
     .BackgroundGray = "Node_Bubble/Node_BubbleBGGray/Image_BubbleBGGray",
     .FacesCamera = true,
     .IsOverlay = true},
    {.Type = BubbbleTypeEnum::BUBBLE_DRAWCARD,
     .Template = "UI_BubbleDrawEquip_Item",
     .Suffix = "_BubbleDrawCard",
     .Title = "Node_Bubble/Image_OneBG/Text_Message",
     .Message = "Node_Bubble/Image_TenBG/Text_Message"},
};

namespace {

// Returns null when the kind has no such part, or the template lacks it. The latter is logged, and the other parts still work.
template <class T> T* FindPart(const SceneObject& root, const char* path) {
    T* part = nullptr;
    // A null path is skipped without a log entry, as for the message of a player's name. A path
    // that leads nowhere fails inside Attempt, and part stays null.
    if (path)
        Attempt([&] { part = &root.NeedChild(path).Need<T>(); });
    return part;
}

}  // namespace

// --- All of them ---

SceneObject& BubbleInfo::UICanvas_3D_Obj() {
    // The canvas is built on first use and shared by all bubbles after that.
    if (s_UICanvas3DObj)
        return *s_UICanvas3DObj;
    SceneObject* const top = SceneObject::Create("3DGUINodeRoot");
    SceneObject* const root = SceneObject::Create("3DGUIRoot");
    s_UICanvas3DObj = root;
    root->SetParent(top);
    root->SetLayer(Layers::Number("Bubble3DUI"));
    // One canvas unit is 0.02 world units, so a part 100 units wide measures 2 in the world before
    // the bubble's own scale. With IsAutoSize, Place multiplies by depth * 0.05: at depth 20 that
    // is 1 and the part stays 2 wide, at depth 40 it is 2 and the part is 4 wide, which looks the
    // same size on the screen.
    RectTransform::OfOrMake(*root).SetLocalScale({0.02f, 0.02f, 0.02f});
    s_UICanvas3D = root->AddComponent<Canvas>();
    s_UICanvas3D->SetMode(CanvasMode::World);
    auto* const scaler = root->AddComponent<CanvasScaler>();
    scaler->SetReferenceResolution({1334, 750});
    scaler->SetScaleMode(CanvasScaleMode::ScaleWithScreenSize);
    scaler->SetMatchWidthOrHeight(1);
    scaler->SetReferencePixelsPerUnit(100);
    root->AddComponent<CanvasCaster>();
    // Keeping the topmost object keeps the canvas below it too, and with it the objects of the
    // bubbles.
    top->KeepAcrossLoads();
    return *root;
}

void BubbleInfo::SetUICanvas3DObjShow(bool show) {
    // The wish is stored as well as applied, because UpdateFollow turns the canvas on again for a
    // bubble that is seen, and must not do so while this is false.
    s_UICanvas3DShow = show;
    if (s_UICanvas3DObj)
        s_UICanvas3DObj->SetActive(show);
}

void BubbleInfo::PreLoadPrefab() {
    // TryCreateUI comes here each frame while a template is missing, so a second call within the
    // same generation has to cost nothing.
    if (s_PreLoadedIn == ResourceManager::Generation())
        return;
    s_PreLoadedIn = ResourceManager::Generation();
    s_PrefabDic.clear();
    for (const Kind& kind : Kinds) {
        // The empty entry has to exist before the request: the callback fills an entry that it
        // finds, and adds none.
        s_PrefabDic[kind.Type] = nullptr;
        ResourceManager::LoadPrefabAsync(kind.Template, {nullptr, [type = kind.Type](Object* loaded) {
                                                             // After PrefabDicClear the entry is gone, and a
                                                             // template that arrives late is dropped. An object
                                                             // of another class becomes null, which TryCreateUI
                                                             // treats like a template that is still loading.
                                                             if (const auto place = s_PrefabDic.find(type); place != s_PrefabDic.end())
                                                                 place->second = dynamic_cast<SceneObject*>(loaded);
                                                         }});
    }
}

void BubbleInfo::PrefabDicClear() {
    // Resetting the generation lets the next PreLoadPrefab request everything again. The old value
    // is still needed below, to tell which generation the templates belong to.
    const int loadedIn = std::exchange(s_PreLoadedIn, NotLoaded);
    s_PrefabDic.clear();
    for (const Kind& kind : Kinds)
        ResourceManager::EndUse(kind.Template, loadedIn);
}

void BubbleInfo::ReleaseAllSubNode() {
    // Scripts hear of this first, while the bubbles still have their objects.
    if (s_UICanvas3DObj)
        Util::CallMethod("EventManager", "OnGlobalEvent", "OnReleaseAll3DUINode");
    if (s_UICanvas3D)
        s_UICanvas3D->SetWorldCamera(nullptr);
    // Release3DUI erases the bubble from s_BubbleObjDic, which would break a loop over that map.
    // The exchange moves the entries out first, so the loop runs over its own map and the erasing
    // finds nothing.
    for (const auto& [id, bubble] : std::exchange(s_BubbleObjDic, {}))
        if (bubble)
            bubble->Release3DUI(false);
    // Counting down keeps the remaining indices right even if a child leaves the list as soon as
    // it is destroyed.
    for (int i = s_UICanvas3DObj ? s_UICanvas3DObj->ChildCount() : 0; i-- > 0;)  // objects that were to be removed after a second
        Destroy(s_UICanvas3DObj->Child(i));
    // The templates go last, when the objects made from them have been dealt with.
    PrefabDicClear();
}

// --- Its objects ---

void BubbleInfo::TryCreateUI() {
    if (m_UIRootObj)
        return;
    if (EBubbleType == BubbbleTypeEnum::BUBBLE_CUSTOM) {
        // A different generation means that no request is under way: the component was inactive
        // when the template was named, or the template was released or belongs to an earlier
        // generation. The arguments are this bubble's own members, passed by reference, so the
        // called method must not clear them before it has used them.
        if (m_CustomLoadedIn != ResourceManager::Generation() && !m_CustomPrefabName.empty())
            Create3DUIByCustomPrefab(m_CustomNodeName, m_CustomPrefabName, m_NeedOverlayShader, m_CustomLoadCall);
        return;
    }
    PreLoadPrefab();
    const auto loaded = s_PrefabDic.find(EBubbleType);
    // A null entry is a template still loading. IsLoadOk stays false, so OnLateFrame tries again
    // in the next frame.
    if (loaded == s_PrefabDic.end() || !loaded->second)
        return;
    // This comes before the callback, so that a script which sets IsLoadOk to false there is not
    // overruled.
    IsLoadOk = true;
    // The search can't fail, as the keys of s_PrefabDic are taken from Kinds.
    BuildFromTemplate(*std::ranges::find(Kinds, EBubbleType, &Kind::Type), loaded->second.Get());
    RunUIObjLoadCompleteCallback();
}

void BubbleInfo::BuildFromTemplate(const Kind& kind, const SceneObject* original) {
    IsAutoSize |= kind.IsAutoSize;
    RotateSameCamera |= kind.FacesCamera;
    // This must be settled before MakeRoot, which reads it to decide on the overlay shader.
    m_NeedOverlayShader |= kind.IsOverlay;
    MakeRoot(original, Name() + kind.Suffix);

    const SceneObject& root = *m_UIRootObj;
    SetTextTitle(FindPart<Text>(root, kind.Title));
    m_TextTitleGray = FindPart<Text>(root, kind.TitleGray);
    m_TextMessage = FindPart<Text>(root, kind.Message);
    m_TextMessageGray = FindPart<Text>(root, kind.MessageGray);
    m_ImageBG = FindPart<Image>(root, kind.Background);
    m_ImageBGGray = FindPart<Image>(root, kind.BackgroundGray);
    // LeaveRoom shifts the tip against the bubble's own movement, measured along the background,
    // so the tip is looked for right below that.
    const SceneObject* const tip = m_ImageBG ? m_ImageBG->GetSceneObject().FindChild("Tip") : nullptr;
    m_Tip = tip ? RectTransform::Of(&tip->GetTransform()) : nullptr;
    // A new object starts in its coloured state, to match m_TitleGrayApplied, which MakeRoot has
    // set to false. The parent is hidden because it holds the gray title as well as the gray
    // image.
    if (m_ImageBGGray)
        m_ImageBGGray->GetSceneObject().Parent()->SetActive(false);
    // This has to follow the hiding of the gray part, since it shows that part again when
    // SetTitleGray(true) came before the object.
    RefreshContent();
}

// Makes the bubble's object, which stays inactive until UpdateFollow has placed it.
void BubbleInfo::MakeRoot(const Object* original, const std::string& name) {
    // An entry in the map means that the bubble still owns its object. One that Release3DUI has
    // left to a delayed call is no longer in the map, and that call removes it.
    if (s_BubbleObjDic.contains(Id()))
        Destroy(m_UIRootObj.Get());  // the former object
    SceneObject* const root = ResourceManager::InstantiateObject(original, name, &UICanvas_3D_Obj().GetTransform());
    m_UIRootObj = root;
    if (m_NeedOverlayShader)
        root->GetOrAddComponent<AddGUIOverlayShader>();
    // Release3DUI needs a Canvas on this object for its delayed call. A template that brings its
    // own keeps it unchanged, and gets no caster here.
    if (!root->GetComponent<Canvas>()) {
        root->AddComponent<Canvas>()->SetOverridesSorting(true);
        root->AddComponent<CanvasCaster>();
    }
    root->SetActive(false);
    m_IsBackgroundHidden = m_TitleGrayApplied = m_IsCovered = m_IsAstray = false;  // these were about the former object
    // From here on ThinOutNames and TitledPlaceAt take the bubble into account.
    s_BubbleObjDic[Id()] = this;
}

void BubbleInfo::RunUIObjLoadCompleteCallback() {
    // The object may still be inactive here: when TryCreateUI calls this, UpdateFollow has yet to
    // place it.
    if (m_UIRootObj)
        LoadUIObjCompleteCall(m_UIRootObj.Get());
}

void BubbleInfo::Create3DUIByCustomPrefab(const std::string& nodeName, const std::string& templateName, bool needOverlay,
                                          const Callback<void(SceneObject*)>& onLoaded) {
    // This must run before the names change, as it releases the template by its old name and
    // request number.
    ReleaseCustomPrefab();
    m_CustomNodeName = nodeName;
    m_CustomPrefabName = templateName;
    m_CustomLoadCall = onLoaded;
    EBubbleType = BubbbleTypeEnum::BUBBLE_CUSTOM;
    // OnLateFrame now calls TryCreateUI each frame until OnCustomLoaded sets this to true.
    IsLoadOk = false;
    RotateSameCamera = IsAutoSize = true;
    m_NeedOverlayShader = needOverlay;
    if (!IsActiveAndEnabled())
        return;  // TryCreateUI calls this again once the component is active
    // Noting the generation keeps TryCreateUI from sending the same request again in the next
    // frame.
    m_CustomLoadedIn = ResourceManager::Generation();
    // The name and the callback are copied into the request, since the references may be gone by
    // the time the template arrives.
    m_LoadRequestId =
        ResourceManager::LoadPrefabAsync(templateName, {this, [=, this](Object* loaded) { OnCustomLoaded(loaded, nodeName, onLoaded); }});
}

void BubbleInfo::OnCustomLoaded(const Object* original, const std::string& nodeName, const Callback<void(SceneObject*)>& onLoaded) {
    // This is set even when loading failed, so that a missing template is not requested again each
    // frame. In that case onLoaded is not called.
    IsLoadOk = true;
    if (!original)
        return;
    // No texts or images are looked up for a custom template. Scripts set TextTitle, ImageBG and
    // ImageBGGray themselves, and the next RefreshContent uses them.
    MakeRoot(original, nodeName);
    // The object is placed before the callback gets it, unlike with the templates of the other
    // kinds.
    UpdateFollow();
    onLoaded(m_UIRootObj.Get());
}

void BubbleInfo::ReleaseCustomPrefab() {
    ResourceManager::EndUse(m_CustomPrefabName, std::exchange(m_CustomLoadedIn, NotLoaded), m_LoadRequestId);
}

// With a delay, m_UIRootObj still refers to the old object for that second: UpdateFollow goes on
// placing it, and TryCreateUI makes no other.
void BubbleInfo::Release3DUI(bool delay) {
    // The delayed call belongs to the object that is removed, since the bubble may have another object by then.
    if (m_UIRootObj && delay)
        m_UIRootObj->Need<Canvas>().CallLater("Release", 1, [root = m_UIRootObj] { Destroy(root.Get()); });
    else
        DestroyNow(m_UIRootObj.Get());
    ReleaseCustomPrefab();
    IsLoadOk = IsActiveAndEnabled();  // else OnLateFrame would make a new object
    m_TextTitle = m_TextMessage = nullptr;
    m_ImageBG = nullptr;
    s_BubbleObjDic.erase(Id());
}

void BubbleInfo::OnDisabled() {
    Release3DUI(false);
    // This must come after Release3DUI, which sets IsLoadOk itself. False makes OnLateFrame build
    // a new object once the component is enabled again.
    IsLoadOk = false;
}

SceneObject* BubbleInfo::UIRootObj() const { return m_UIRootObj.Get(); }
Text* BubbleInfo::TextTitle() const { return m_TextTitle.Get(); }
Image* BubbleInfo::ImageBG() const { return m_ImageBG.Get(); }
// A background set here brings no tip along, because m_Tip is found in BuildFromTemplate alone.
// LeaveRoom, ThinOutNames and TitledPlaceAt work with the new image from then on.
void BubbleInfo::SetImageBG(Image* image) { m_ImageBG = image; }
Image* BubbleInfo::ImageBGGray() const { return m_ImageBGGray.Get(); }
void BubbleInfo::SetImageBGGray(Image* image) { m_ImageBGGray = image; }

// Outline is derived from Shadow, so this looks for a Shadow that isn't the outline.
void BubbleInfo::SetTextTitle(Text* text) {
    m_TextTitle = text;
    m_TitleOutline = text ? text->GetSceneObject().GetComponent<Outline>() : nullptr;
    if (!text)
        return;
    for (Component* const shadow : text->GetSceneObject().GetComponents(Class<Shadow>::Info()))
        if (shadow != m_TitleOutline.Get()) {
            m_TitleShadow = static_cast<Shadow*>(shadow);
            return;
        }
}

// --- What it says ---

void BubbleInfo::SetText(const std::string& title, const std::string& message) {
    // A title number above 0 from SetTextID wins over these words, as ShowTitle then overwrites
    // m_Title. Without an object the words are kept until there is one.
    m_Title = title;
    m_Message = message;
    RefreshContent();
}

void BubbleInfo::SetTextID(int title, int message) {
    m_TitleID = title;
    m_MessageID = message;
    RefreshContent();
}

void BubbleInfo::SetTitleGray(bool gray) {
    if (std::exchange(m_TitleGray, gray) != gray)
        RefreshContent();
}

void BubbleInfo::RefreshContent() {
    if (!m_UIRootObj)
        return;
    // m_TitleGray is what is wanted, m_TitleGrayApplied what the object shows. If gray is set
    // before the object exists, the first refresh finds false against true and calls ShowGray; the
    // next finds them equal and skips it. This comes first, because ShowTitle and ShowMessage
    // choose their text by the applied value.
    if (std::exchange(m_TitleGrayApplied, m_TitleGray) != m_TitleGray)
        ShowGray();
    ShowTitle();
    ShowMessage();
}

void BubbleInfo::ShowGray() {
    // With two frames, one is swapped for the other. With a single one, the else branch turns that
    // frame gray instead.
    if (m_ImageBG && m_ImageBGGray) {
        const bool isInNode = EBubbleType == BubbbleTypeEnum::BUBBLE_DWORLDTITLE;
        const auto show = [isInNode](const Image& image, bool on) {
            SceneObject& object = image.GetSceneObject();
            (isInNode ? *Ref(object.Parent()) : object).SetActive(on);
        };
        show(*m_ImageBG, !m_TitleGray);
        show(*m_ImageBGGray, m_TitleGray);
    } else if (EBubbleType != BubbbleTypeEnum::BUBBLE_WORD) {  // words keep their frame's material, which shows it through houses
        UITools::SetGrayImageType(m_ImageBG.Get(), m_TitleGray);
    }
    // A title that has just one of the two effects keeps it while gray.
    if (m_TitleOutline && m_TitleShadow) {
        m_TitleOutline->SetEnabled(!m_TitleGray);
        m_TitleShadow->SetEnabled(!m_TitleGray);
    }
}

namespace {

void Show(Text& place, const std::string& text) {
    // An empty text hides its place and leaves the old words in it, unseen.
    place.GetSceneObject().SetActive(!text.empty());
    if (!text.empty())
        place.SetText(text);
}

}  // namespace

void BubbleInfo::ShowTitle() {
    // A kind without a gray title shows the same title in both states.
    Text* const place = m_TitleGrayApplied && m_TextTitleGray ? m_TextTitleGray.Get() : m_TextTitle.Get();
    if (!place)
        return;
    // The text is looked up at each refresh and stored in m_Title, so it stays there if the number
    // goes back to 0.
    if (m_TitleID > 0)
        m_Title = LanguageService::Instance()->GetFromFile(m_TitleIDType, m_TitleID);
    Show(*place, m_Title);
    // Measured after the text is set, in the text's own units. ThinOutNames turns it into pixels:
    // at depth 10 the world scale is 10 * 0.05 * 0.02 = 0.01, so with 800 pixels per unit at
    // distance 1, a size of 100 by 30 becomes 80 by 24.
    if (EBubbleType == BubbbleTypeEnum::BUBBLE_PLAYERNAME)
        m_TitleSize = {place->PreferredWidth(), place->PreferredHeight()};
    // Only changes the background when a title appears or disappears: scripts may have hidden the background for good.
    if (m_ImageBG && m_IsBackgroundHidden != m_Title.empty())
        m_ImageBG->GetSceneObject().SetActive(!m_Title.empty());
    m_IsBackgroundHidden = m_Title.empty();
}

void BubbleInfo::ShowMessage() {
    const bool isGray = m_TitleGrayApplied && m_TextMessageGray;
    Text* const place = isGray ? m_TextMessageGray.Get() : m_TextMessage.Get();
    if (!place)
        return;
    // The gray message is a different text, such as the level needed, so its number is looked up
    // under its own type.
    if (m_MessageID > 0)
        m_Message = LanguageService::Instance()->GetFromFile(isGray ? m_MessageIDType : TextType::INTERFACE, m_MessageID);
    Show(*place, m_Message);
}

// The strings are the names that scripts use, and they need not match the members: TitleType and
// m_TitleIDType both reach the same one. A member can be renamed freely, a string can't.
const Class<BubbleInfo> BubbleInfo::s_Class("BubbleInfo", [](Builder<BubbleInfo>& c) {
    using Self = BubbleInfo;
    c.Base<Behaviour>();
    c.LateOrder(100);  // OnLateFrame runs after that of the dolls
    c.Saved("EBubbleType", &Self::EBubbleType);
    c.Field("RotateSameCamera", &Self::RotateSameCamera);
    c.Field("IsAutoSize", &Self::IsAutoSize);
    c.Field("UIOffset", &Self::UIOffset);
    c.Field("UIRotation", &Self::UIRotation);
    c.Field("UIScale", &Self::UIScale);
    c.Saved("m_TitleIDType", &Self::m_TitleIDType);  // the kind of the text m_TitleID
    c.Saved("m_TitleID", &Self::m_TitleID);          // number of the text; 0: m_Title
    c.Saved("m_Title", &Self::m_Title);
    c.Saved("m_MessageIDType", &Self::m_MessageIDType);  // the message's type while the bubble is gray; else that is INTERFACE
    c.Saved("m_MessageID", &Self::m_MessageID);          // number of the text; 0: m_Message
    c.Saved("m_Message", &Self::m_Message);
    c.Saved("m_NeedOverlayShader", &Self::m_NeedOverlayShader);  // seen through everything
    c.Field("CheckCameraCanViewLength", &Self::CheckCameraCanViewLength);
    c.Field("CheckCameraCanViewBound", &Self::CheckCameraCanViewBound);
    c.Field("IsTitle", &Self::IsTitle);
    c.Field("isShowDebugLine", &Self::isShowDebugLine);
    c.Variable("LoadUIObjCompleteCall", &Self::LoadUIObjCompleteCall);
    c.Variable("TitleType", &Self::m_TitleIDType);  // the value of m_TitleIDType
    c.Variable("IsLoadOk", &Self::IsLoadOk);        // setting this to false makes the bubble's object again if it is missing
    // Setting the title goes through SetTextTitle, so that ShowGray finds the outline and shadow
    // of the new text.
    c.Property("TextTitle", &Self::TextTitle, &Self::SetTextTitle);
    c.Property("ImageBG", &Self::ImageBG, &Self::SetImageBG);
    c.Property("ImageBGGray", &Self::ImageBGGray, &Self::SetImageBGGray);
    c.Property("UIRootObj", &Self::UIRootObj);
    c.Function("Create3DUIByCustomPrefab", &Self::Create3DUIByCustomPrefab);
    c.Function("SetCustomTrans", &Self::SetCustomTrans);
    c.Function("SetText", &Self::SetText);
    c.Function("SetTextID", &Self::SetTextID);
    c.Function("Release3DUI", &Self::Release3DUI);
    c.Function("Set3DUIShowState", &Self::Set3DUIShowState);
    c.Function("SetTitleGray", &Self::SetTitleGray);
    c.Function("SetTransToHeadMarkPos", &Self::SetTransToHeadMarkPos);
    c.Function("RunUIObjLoadCompleteCallback", &Self::RunUIObjLoadCompleteCallback);
    c.Function("CheckMainCameraCanView", &Self::CheckMainCameraCanView);
    c.Function("SetUICanvas3DObjShow", &Self::SetUICanvas3DObjShow);
    c.Function("SetRoomAbove", &Self::SetRoomAbove);
    c.Function("SetRoomAtLeft", &Self::SetRoomAtLeft);
    c.Function("ReleaseAllSubNode", &Self::ReleaseAllSubNode);
});
const Class<BubbleInfo::BubbbleTypeEnum> s_KindClass("BubbleInfo.BubbbleTypeEnum");
