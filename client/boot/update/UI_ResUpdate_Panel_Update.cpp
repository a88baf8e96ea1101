/*
 * Runs the update screen: it turns a state into visible text lines and a progress bar, swaps the
 * logo for the loading view once connected, and hands button clicks on. ShowConnecting has to run
 * before ShowConnected, which waits for the tween kept in m_BarMoves. ChangeState sets m_State,
 * and SetText and OnLateFrame act on it, so the state is changed first and the text set
 * afterwards. OnCreated hides the root objects until the normal presentation or the review layout
 * shows them.
 */
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"

#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/DebugConfig.h"
#include "client/config/StringConst.h"
#include "client/config/package/PackageCustomCfgMgr.h"
#include "client/framework/Client.h"
#include "client/login/screens/UI_Logo_Panel.h"
#include "client/ui/panels/LuaBehaviour.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/Format.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

namespace {

// A missing text becomes an empty string, so the line stays blank.
std::string BootText(int message) { return StringConst::GetText(message).value_or(""); }

Tween::Handle MoveProgress(Slider& bar, float target, float seconds) {
    return Tween::Property(bar, "Value", target, seconds)->SetEasing(Easing::Linear)->Start();
}

void Stretch(RectTransform& rect) {
    rect.SetInsetAndSizeFromEdge(RectEdge::Left, 0, 0);
    rect.SetInsetAndSizeFromEdge(RectEdge::Top, 0, 0);
    rect.SetAnchorMin({0, 0});
    rect.SetAnchorMax({1, 1});
}

}  // namespace

// --- The connection ---

// The bar takes a second to get to 90 %, however fast the connection is.
void UI_ResUpdate_Panel_Update::ShowConnecting() {
    // The state goes first: SetText ignores calls during ForceUpdate, so the text would be lost if
    // that were still the state.
    ChangeState(UIResUpdateStateEnum::ConnectServer);
    SetText(BootText(BootTextId::Connecting), "");
    SetProcessBar(0);
    m_BarMoves = MoveProgress(*Slider_ProcessBar, 0.9f, 1);
}

// m_BarMoves is null until ShowConnecting has run, and the wait below dereferences it.
Routine UI_ResUpdate_Panel_Update::ShowConnected() {
    // Two movements at once would both write the bar's Value, so the second waits for the first to
    // end.
    co_await Until([this] { return !m_BarMoves->IsRunning(); });
    // Not awaited: the last tenth fills while the presentation is already changing.
    MoveProgress(*Slider_ProcessBar, 1, 0.1f);

    const std::string configType = DebugConfig::Ask(&DebugConfig::GetConfigType);
    Log::Warning(Format("variantStr:{0}", configType));
    // A match anywhere counts, so a type such as "x_ios_sp_2" also selects the review
    // presentation.
    if (configType.find("ios_sp") != configType.npos)
        ShowReviewPresentation();
    else
        ShowNormalPresentation();
    SetJumpButtonTexts();
    // Has no effect while m_JumpButtonType is 0, as SetShowJumpButton checks that itself.
    if (ResourceUpdateModule::IsMiniClient())
        SetShowJumpButton(true);
    ChangeState(UIResUpdateStateEnum::ResTryUpdate);
}

void UI_ResUpdate_Panel_Update::ShowNormalPresentation() {
    if (UI_Logo_Panel* const logo = UI_Logo_Panel::GetInst())
        logo->CloseUI();
    SetRootObjsActive(true);
    if (UseBlackBG)
        m_BlackBG->SetActive(false);
}

// Without a picture the logo isn't closed and both loading nodes are hidden. The root objects
// aren't touched here: they stay as OnCreated left them unless ReviewMode shows them.
void UI_ResUpdate_Panel_Update::ShowReviewPresentation() {
    Log::Info(Format("IsIOSSPMode:{0},UseBlackBG:{1},m_IsShowReviewMode:{2}", Client::IsIOSSPMode, UseBlackBG, false));
    const bool hasImage = PackageCustomCfgMgr::GetInst().SetReviewSetupLoadingImage(Image_Loading.Get());
    if (hasImage) {
        Image_Loading->SetPreservesAspect(false);
        Stretch(Image_Loading->GetRectTransform());
        if (UI_Logo_Panel* const logo = UI_Logo_Panel::GetInst())
            logo->CloseUI();
    } else {
        Log::Info("未设置过审loading图,ChannelConfigInfo == null");
    }
    m_ObjNodeLoadingRoot->SetActive(hasImage);
    Node_LoadingImg->SetActive(hasImage);
    if (UseBlackBG)
        m_BlackBG->SetActive(true);
}

// --- What it shows ---

void UI_ResUpdate_Panel_Update::OnCreated() {
    Text_ResetCache->SetText(BootText(BootTextId::ClearCache));
    Node_LoadingImg->SetActive(false);
    SetRootObjsActive(false);
    // UseBlackBG is static and this line can't clear it, so a true value carries over to panels
    // created later.
    UseBlackBG |= Client::IsIOSSPMode;
    if (UseBlackBG)
        m_BlackBG->SetActive(true);
}

void UI_ResUpdate_Panel_Update::OnStarted() {
    auto* const clicks = GetSceneObject().GetOrAddComponent<LuaBehaviour>();
    // All the buttons share one handler, which tells them apart by their scene object.
    const Callback<void(SceneObject*)> clicked(this, &UI_ResUpdate_Panel_Update::OnClickButton);
    clicks->AddClick(&Button_LoadingImg->GetSceneObject(), clicked);
    clicks->AddClick(&Button_ResetCache->GetSceneObject(), clicked);
    for (const Ref<Button>& button : Button_Jump) {
        button->GetSceneObject().SetActive(false);
        clicks->AddClick(&button->GetSceneObject(), clicked);
    }
    LoadLoadingImages();
}

// Any object other than the two known buttons is taken for a jump button; OpenJumpLink does
// nothing if it finds no match.
void UI_ResUpdate_Panel_Update::OnClickButton(SceneObject* button) {
    if (button == &Button_ResetCache->GetSceneObject())
        ResourceUpdateModule::GetInst()->DeleteLocalCacheDialog();
    else if (button == &Button_LoadingImg->GetSceneObject())
        ShowNextLoadingImage();
    else
        OpenJumpLink(button);
}

// For example, ResUpdating shows the description, the speed and the bar, while LoadResource shows
// only the description.
void UI_ResUpdate_Panel_Update::ChangeState(UIResUpdateStateEnum state) {
    using enum UIResUpdateStateEnum;
    const auto isOneOf = [state](auto... states) { return ((state == states) || ...); };
    // Runs before m_State changes, so the SetText inside still goes by the previous state.
    if (state == ReviewMode)
        ShowReviewLayout();
    Text_LoadingDescribe->GetSceneObject().SetActive(!isOneOf(None, ForceUpdate, CloseServer));
    Text_LoadingSpeed->GetSceneObject().SetActive(state == ResUpdating);
    Text_LoadingFileName->GetSceneObject().SetActive(isOneOf(FirstRunUnzip, VerifyFiles));
    m_ObjProcessBar->SetActive(isOneOf(ConnectServer, ResTryUpdate, FirstRunUnzip, VerifyFiles, ResUpdating));
    m_State = state;
}

void UI_ResUpdate_Panel_Update::ShowReviewLayout() {
    SetRootObjsActive(true);
    SetText(BootText(BootTextId::Connecting), "");
    m_ObjResetCache->SetActive(false);
    m_ObjProcessBarBase->SetActive(false);
}

void UI_ResUpdate_Panel_Update::SetRootObjsActive(bool active) {
    for (const Ref<SceneObject>& object : m_RootObjs)
        object->SetActive(active);
}

// During ForceUpdate the texts stay as they are. ResUpdating sends `detail` to the speed line,
// ConnectServer drops it, and the other states send it to the file name line, whether or not that
// line is visible.
void UI_ResUpdate_Panel_Update::SetText(std::string_view describe, std::string_view detail, std::string_view) {
    if (m_State == UIResUpdateStateEnum::ForceUpdate)
        return;
    Text_LoadingDescribe->SetText(std::string(describe));
    if (m_State != UIResUpdateStateEnum::ConnectServer)
        (m_State == UIResUpdateStateEnum::ResUpdating ? Text_LoadingSpeed : Text_LoadingFileName)->SetText(std::string(detail));
}

void UI_ResUpdate_Panel_Update::SetProcessBar(float value) { Slider_ProcessBar->SetValue(value); }
void UI_ResUpdate_Panel_Update::CloseUI() { PanelManager::ClosePanelUI(&GetSceneObject(), true); }

// During ResUpdating the bar follows BundleLoadManager, so a value that others set lasts only
// until the next late frame.
void UI_ResUpdate_Panel_Update::OnLateFrame() {
    ShowLoadingImageWhenDue();
    if (m_State == UIResUpdateStateEnum::ResUpdating)
        SetProcessBar(BundleLoadManager::LoadedProcess());
}

// The strings are the registered names of the fields. m_State, m_BarMoves and the picture lists
// aren't registered, so they start from the header's initial values.
const Class<UI_ResUpdate_Panel_Update> UI_ResUpdate_Panel_Update::s_Class(
    "UI_ResUpdate_Panel_Update", [](Builder<UI_ResUpdate_Panel_Update>& c) {
        c.Base<Behaviour>();
        c.Saved("m_RootObjs", &UI_ResUpdate_Panel_Update::m_RootObjs);
        c.Needed("m_BlackBG", &UI_ResUpdate_Panel_Update::m_BlackBG);
        c.Needed("Text_LoadingDescribe", &UI_ResUpdate_Panel_Update::Text_LoadingDescribe);  // says what the client is doing
        c.Needed("Text_LoadingSpeed", &UI_ResUpdate_Panel_Update::Text_LoadingSpeed);        // shown during a download
        c.Needed("Slider_ProcessBar", &UI_ResUpdate_Panel_Update::Slider_ProcessBar);
        // The object of the progress bar, which is hidden when there is no progress.
        c.Needed("m_ObjProcessBar", &UI_ResUpdate_Panel_Update::m_ObjProcessBar);
        c.Needed("m_ObjProcessBarBase", &UI_ResUpdate_Panel_Update::m_ObjProcessBarBase);  // has no effect, but has to be set
        c.Needed("m_ObjResetCache", &UI_ResUpdate_Panel_Update::m_ObjResetCache);          // has no effect, but has to be set
        // In a build for a store's reviewers, only shown if the package has a reviewLoadingImg.
        c.Needed("m_ObjNodeLoadingRoot", &UI_ResUpdate_Panel_Update::m_ObjNodeLoadingRoot);
        c.Needed("Text_LoadingFileName", &UI_ResUpdate_Panel_Update::Text_LoadingFileName);
        c.Needed("Button_ResetCache", &UI_ResUpdate_Panel_Update::Button_ResetCache);
        c.Needed("Text_ResetCache", &UI_ResUpdate_Panel_Update::Text_ResetCache);
        c.Needed("Node_LoadingImg", &UI_ResUpdate_Panel_Update::Node_LoadingImg);
        c.Needed("Image_Loading", &UI_ResUpdate_Panel_Update::Image_Loading);
        c.Saved("m_ShowNextLoadingImgTime", &UI_ResUpdate_Panel_Update::m_ShowNextLoadingImgTime);
        c.Needed("Button_LoadingImg", &UI_ResUpdate_Panel_Update::Button_LoadingImg);
        // Button_Jump, Text_Jump and m_JumpUrls belong together by index: entry 0 of each makes
        // one button with its caption and page. The loops that set captions and open pages stop at
        // the shorter list.
        c.Saved("Button_Jump", &UI_ResUpdate_Panel_Update::Button_Jump);
        c.Saved("Text_Jump", &UI_ResUpdate_Panel_Update::Text_Jump);
        c.Saved("m_JumpUrls", &UI_ResUpdate_Panel_Update::m_JumpUrls);
    });
