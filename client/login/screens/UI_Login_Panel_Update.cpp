#include "client/login/screens/UI_Login_Panel_Update.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/UIABConfigClass.h"
#include "client/audio/AudioManager.h"
#include "client/config/ClientConfig.h"
#include "client/config/package/PackageCustomCfgMgr.h"
#include "client/framework/AppConst.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/login/LoginManager.h"
#include "client/login/notices/NoticeMgr.h"
#include "client/ui/panels/PanelManager.h"
#include "client/scripting/Util.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/BlurShotManager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/assets/texts/LanguageService.h"
#include "client/assets/texts/TextIds.h"
#include "client/ui/text/TextPic.h"
#include "client/ui/UITools.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/controls/Toggle.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/Preferences.h"
#include "engine/frame/Routine.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"
#include "engine/platform/PlatformService.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

namespace {

// Keys of what is kept between runs. The password is in the CredentialStore, the others are preferences.
constexpr std::string_view AccountKey = "Account", RememberKey = "IsRemberPassword", PasswordKey = "Password";

constexpr int LoginMusic = 6;

void Show(const Ref<SceneObject>& node, bool shown) {
    if (node)
        node->SetActive(shown);
}

const std::string& Hint(int id) { return LanguageService::Instance()->GetFromFile(TextType::HINT, id); }
const std::string& InterfaceText(int id) { return LanguageService::Instance()->GetFromFile(TextType::INTERFACE, id); }

// For the notice's button. Closes the notice even if notice.json sets no "skip" for it: else it would go on covering the login screen.
void CloseNotice(SceneObject*) { NoticeMgr::Instance().CloseNoticeUI(); }

void TellOfScreen() {
    if (const Ref login = LoginManager::Instance())
        login->LoginScreenHandler();
}

// Warns of buttons in the form that do nothing. Only the layout knows what each is for, so they can't be bound here.
void TellOfDeafButtons(const SceneObject& form) {
    for (Component* const button : form.GetComponentsInChildren(Class<Button>::Info(), true))
        if (!static_cast<Button*>(button)->OnClick)
            Log::Warning("\"" + button->Name() + "\" in \"" + form.Name() + "\" has no OnClick: nobody hears it");
}

bool HasCredentials() { return SDKManager::loginSDKCBInfo && !SDKManager::loginSDKCBInfo->empty(); }

}  // namespace

// --- The screen comes ---

// Hides everything that can be pressed: the screen is drawn once before OnStarted, when it isn't known yet what to show.
void UI_Login_Panel_Update::OnCreated() {
    HideAllNodes();
    ShowPicture();
}

void UI_Login_Panel_Update::OnEnabled() {
    if (Text_PrivacyText)
        Text_PrivacyText->onHrefClick.Add(this, &UI_Login_Panel_Update::OnPrivacyLinkClick);
    if (Toggle_Privacy)
        Toggle_Privacy->OnValueChanged.Add(this, &UI_Login_Panel_Update::OnTogglePrivacyClick);
}

void UI_Login_Panel_Update::OnDisabled() {
    if (Text_PrivacyText)
        Text_PrivacyText->onHrefClick.Remove(this, &UI_Login_Panel_Update::OnPrivacyLinkClick);
    if (Toggle_Privacy)
        Toggle_Privacy->OnValueChanged.Remove(this, &UI_Login_Panel_Update::OnTogglePrivacyClick);
}

void UI_Login_Panel_Update::OnStarted() {
    StartRoutine(StartUpRoutine());
    LoadPrivacyConfig();
}

Routine UI_Login_Panel_Update::StartUpRoutine() {
    ShowVersion();
    Log::Info(Format(
        "SDKManager.hasReceiveRelogin:{0}SDKManager.isShouldRelogin:{1}", SDKManager::hasReceiveRelogin, SDKManager::isShouldRelogin));
    if (!PlatformService::HasAccounts()) {
        HideAllNodes();
    } else if (!SDKManager::hasReceiveRelogin && !SDKManager::isShouldRelogin) {
        Log::Info("SDKLogin----");
        HideAllNodes();
        StartSdkLogin();
    } else if (!HasCredentials()) {
        m_LoginState = LoginState::SDKLOGIN;
        ListenToSdkLogin();  // the player has taken another account, and the platform may log in by itself
    }
    co_await EndOfFrame();
    InitPanel();
    if (!PlatformService::HasAccounts())  // else the notice is left to OnSdkLoginSucceeded
        ShowLoginNotice();
    TellOfScreen();
}

void UI_Login_Panel_Update::InitPanel() {
    InitLogo();
    HideAllNodes();
    if (InputField_Account)
        InputField_Account->SetText(Preferences::GetText(AccountKey));
    InputField_Password->SetText(CredentialStore::Get(PasswordKey));
    Toggle_RemPassword->SetOn(true);
    InitServerList();
    HearEnter();
    if (Node_Login)
        TellOfDeafButtons(*Node_Login);
    RefreshView();
    if (auto* const audio = AudioManager::Instance())
        audio->Play(SoundType::BGM, LoginMusic);
}

// Binds "enter" if neither the layout nor a script has done so: else nobody could log in.
void UI_Login_Panel_Update::HearEnter() {
    if (!Button_GameEnter || Button_GameEnter->OnClick)
        return;
    Log::Warning("\"" + Button_GameEnter->Name() + "\" has no OnClick: the login screen listens itself");
    Button_GameEnter->OnClick.Add(this, &UI_Login_Panel_Update::OnServerLoginButtonClick);
}

void UI_Login_Panel_Update::InitLogo() {
    const bool isReview = Client::IsIOSSPMode;
    const bool isPackageLogo = !isReview && PackageCustomCfgMgr::GetInst().SetLoginLogoImage(Obj_LogoImg->GetComponent<Image>());
    const int logo = Client::LogoID();
    const bool hasNone = isReview || (!isPackageLogo && logo == -1);
    const bool isImage = isPackageLogo || (!hasNone && logo > 0);
    Obj_LogoImg->SetActive(isPackageLogo);
    Obj_LogoRoot->SetActive(!isImage && !hasNone);
    if (isPackageLogo || hasNone)
        return;
    if (isImage)  // the image stays hidden if the table of pictures has no such logo
        UITools::SetImageSpriteWithCallback(Obj_LogoImg->GetComponent<Image>(), static_cast<int>(UIConfigTypeEnum::UIOther), logo,
                                            {this, [this] { Obj_LogoImg->SetActive(true); }});
    else
        ResourceManager::LoadPrefabAsync(Obj_LogoName, {nullptr, [self = Ref(this), name = Obj_LogoName](Object* original) {
                                                            if (self)
                                                                self->OnLogoTemplateLoaded(original);
                                                            else
                                                                ResourceManager::ReleaseResource(name);
                                                        }});
}

void UI_Login_Panel_Update::OnLogoTemplateLoaded(Object* original) {
    m_IsLogoLoaded = original != nullptr;
    if (dynamic_cast<SceneObject*>(original))
        ResourceManager::InstantiateObject(original, "Logo", &Obj_LogoRoot->GetTransform());
}

// The fourth part of the version is the number of the build.
void UI_Login_Panel_Update::ShowVersion() {
    const std::vector<std::string> parts = Split(Client::Client_Config().Version, '.');
    const std::string build = parts.size() < 4 ? "0" : parts[3];
    Text_VersionNumber->SetText("v" + Client::Version + " build " + build + " " + Hint(m_VersionHintId));
}

// --- What is seen ---

void UI_Login_Panel_Update::HideAllNodes() {
    for (const Ref<SceneObject>& node :
         {Node_SwitchServer, Node_SelectServer, Node_Login, Node_Sdk_Login_UI, Node_OpenNotice, Node_ResetCache})
        Show(node, false);
}

void UI_Login_Panel_Update::ShowPicture() {
    if (Image_LoginBG && !Image_LoginBG->GetSprite())
        if (auto* const picture = ResourceManager::LoadFromLocalRes<Sprite>(m_sBgPath))
            Image_LoginBG->SetSprite(picture);
}

void UI_Login_Panel_Update::RefreshView() {
    ShowPicture();
    if (m_LoginState == LoginState::SERVER_LOGIN)
        BlurShotManager::Instance()->Remove();
    HideAllNodes();
    switch (m_LoginState) {
    case LoginState::INITIAL:
    case LoginState::SERVER_LOGIN: Show(Node_SwitchServer, true); break;
    case LoginState::SERVER_LIST:
        BlurShotManager::Instance()->Snapshot();
        BlurShotManager::Instance()->Mount(Node_SelectServer.Get(), 0);
        Show(Node_SelectServer, true);
        break;
    case LoginState::LOGIN:
        Show(Node_SwitchServer, true);
        Show(Node_Login, true);
        break;
    case LoginState::SDKLOGIN: Show(Node_Sdk_Login_UI, true); break;
    }
    Show(Node_OpenNotice, m_LoginState != LoginState::SDKLOGIN);
    Show(Node_ResetCache, m_LoginState != LoginState::SDKLOGIN);
}

void UI_Login_Panel_Update::BackToInitial(bool showNotice) {
    m_LoginState = LoginState::INITIAL;
    RefreshView();
    if (showNotice)
        ShowLoginNotice();
}

// --- The platform's account ---

void UI_Login_Panel_Update::OnClickLoginRetry() { StartSdkLogin(); }

void UI_Login_Panel_Update::StartSdkLogin(const Callback<void()>& followUp) {
    s_SdkLoginFailed = false;
    m_LoginState = LoginState::SDKLOGIN;
    ShowSdkLoginButton(false);
    SDKManager::hasCallSDKLogin = true;
    ListenToSdkLogin(followUp);
    SDKManager::Instance().Login();
}

void UI_Login_Panel_Update::ListenToSdkLogin(const Callback<void()>& followUp) {
    SDKManager::Instance().SetLoginFailedListener({this, &UI_Login_Panel_Update::OnSdkLoginFailed});
    SDKManager::_loginCallback = {this, [this, followUp] { OnSdkLoginSucceeded(followUp); }};
}

void UI_Login_Panel_Update::ShowSdkLoginButton(bool shown) { Show(Button_Sdk_Login, shown); }

void UI_Login_Panel_Update::OnSdkLoginFailed() {
    s_SdkLoginFailed = true;
    m_LoginState = LoginState::SDKLOGIN;
    RefreshView();
    ShowSdkLoginButton(true);
}

void UI_Login_Panel_Update::OnSdkLoginSucceeded(const Callback<void()>& followUp) {
    if (m_LoginState == LoginState::SERVER_LIST)
        return;  // the player is choosing another server now, and will press "enter" again
    BackToInitial(!followUp);
    followUp();
}

void UI_Login_Panel_Update::OnAppPaused(bool paused) { StartRoutine(ResumeRoutine(paused)); }

// Starts the platform's login again if it is still under way when the player comes back to the game.
Routine UI_Login_Panel_Update::ResumeRoutine(bool paused) {
    if (!paused) {
        co_await Seconds(0.5f);
        if (m_LoginState == LoginState::SDKLOGIN && !HasCredentials() && !s_SdkLoginFailed)
            StartSdkLogin();
    }
    co_await EndOfFrame();
}

// --- Into the game ---

void UI_Login_Panel_Update::OnServerLoginButtonClick() {
    if (m_ServerList.empty())
        return TellOfNoServer();
    m_LoginState = LoginState::LOGIN;
    if (!TakeServer())
        return;
    m_SdkLoginRetryCount = 0;
    if (PlatformService::HasAccounts())
        LoginWithSdkAccount();
    else
        RefreshView();  // opens the form for name and password
}

bool UI_Login_Panel_Update::TakeServer() {
    const Server* const server = FindServer(m_SelectServerId);
    if (!server)
        return false;
    Client::Zone = server->id;
    Client::ZoneName = server->name;
    Client::LoginUrls = std::make_shared<std::vector<std::string>>(server->urls_login);
    Client::GameUrls = std::make_shared<std::vector<std::string>>(server->urls_game);
    Preferences::SetInt(LastServerKey, server->id);
    return true;
}

void UI_Login_Panel_Update::LoginWithSdkAccount() {
    if (TellIfClosed())
        return;
    if (!SDKManager::hasCallSDKLogin && !SDKManager::isShouldRelogin && !SDKManager::hasReceiveRelogin && !SDKManager::hasCallInitialize)
        return;
    SDKManager::hasCallInitialize = false;
    Log::Info("SDK login game start");
    if (HasCredentials()) {
        m_SdkLoginRetryCount = 0;
        LoginManager& login = *LoginManager::Instance();
        login.Account = "undefined";
        login.Password = SDKManager::loginSDKCBInfo;
        login.Login();
    } else {
        ++m_SdkLoginRetryCount;
        StartSdkLogin({this, &UI_Login_Panel_Update::RetrySdkAccountLogin});
    }
}

void UI_Login_Panel_Update::RetrySdkAccountLogin() {
    constexpr int MostRetries = 5;
    if (m_SdkLoginRetryCount <= MostRetries && TakeServer())  // the player may have chosen another server by now
        LoginWithSdkAccount();
}

void UI_Login_Panel_Update::OnLoginButtonClick() {
    const std::string account = InputField_Account->GetText(), password = InputField_Password->GetText();
    if (account.empty() || password.empty())
        return UI_MessageBox_Manager::Tell(InterfaceText(m_AccountEmptyTextId));
    if (TellIfClosed())
        return;
    Preferences::SetText(AccountKey, account);
    Preferences::SetInt(RememberKey, Toggle_RemPassword->IsOn());
    if (Toggle_RemPassword->IsOn())
        CredentialStore::Set(PasswordKey, password);
    else
        CredentialStore::Delete(PasswordKey);
    LoginManager& login = *LoginManager::Instance();
    login.Account = account;
    login.Password = password;
    login.Login();
}

// For an empty list of servers: tells the player that the server is closed, then returns to the launcher, which loads the list anew.
void UI_Login_Panel_Update::TellOfNoServer() const {
    UI_MessageBox_Manager::Tell(Hint(m_MaintainHintId), {LoginManager::Instance().Get(), &LoginManager::JumpToCheckUpdate});
}

bool UI_Login_Panel_Update::TellIfClosed() const {
    const int state = ServerListConfig::Instance().GetServerState(m_SelectServerId);
    if (state != static_cast<int>(ServerListConfig::ServerState::MAINTAIN))
        return false;
    UI_MessageBox_Manager::Tell(Hint(m_MaintainHintId));
    return true;
}

void UI_Login_Panel_Update::OnSwitchServerButtonClick() {
    if (m_ServerList.empty())
        return TellOfNoServer();
    m_LoginState = LoginState::SERVER_LIST;
    DisplayServerList();
    RefreshView();
}

void UI_Login_Panel_Update::OnBackButtonClick() {
    m_LoginState = LoginState::SERVER_LOGIN;
    RefreshView();
}

// --- Notice, cache, consent ---

void UI_Login_Panel_Update::ShowLoginNotice() {
    const bool exists = NoticeMgr::Instance().CheckNoticeExist(NoticeInfoType::LoginNotice);
    if (exists)
        NoticeMgr::Instance().ShowNoticeUI(NoticeInfoType::LoginNotice, CloseNotice, InterfaceText(m_NoticeBtnTextId), "", false);
    UITools::SetGrayImageType(Image_OpenNotice.Get(), !exists);
}

void UI_Login_Panel_Update::OnOpenNotice() {
    if (NoticeMgr::Instance().CheckNoticeExist(NoticeInfoType::LoginNotice))
        NoticeMgr::Instance().ShowNoticeUI(NoticeInfoType::LoginNotice, CloseNotice, InterfaceText(m_NoticeBtnTextId), "", true);
    else
        Util::CallMethod("UICtrlManager", "ShowNoLoginNoticeHint");
}

void UI_Login_Panel_Update::OnResetCache() {
    UI_MessageBox_Manager::Ask(LanguageService::Instance()->GetFromFileWithParam(TextType::INTERFACE, InterfaceTextId::ClearCacheAsk),
                               {this, &UI_Login_Panel_Update::OnConfirmResetCache});
}

// Deletes the mark of this installation. The launcher then takes it for a new one, and deletes all that was downloaded.
void UI_Login_Panel_Update::OnConfirmResetCache() {
    Preferences::Delete(AppConst::NewSetupCheckStringKeyStr);
    if (const Ref login = LoginManager::Instance())
        login->JumpToCheckUpdate();
    Util::ClearMemory();
}

void UI_Login_Panel_Update::LoadPrivacyConfig() {
    if (const auto text = ResourceManager::LoadMultiVersionConfig("normal/PrivacyConfig")) {
        const Json config = Json::Parse(*text);
        if (const Json* const needed = config.Find("param")) {
            const auto number = ParseInt32(ToText((*needed)[0]));
            if (!number)
                return Log::Error("PrivacyConfig: \"param\" has to begin with 0 or 1.");
            mIsNeedPrivacy = *number == 1;
        }
    }
    DebugLog::LogFormat("mIsNeedPrivacy {0}", mIsNeedPrivacy);
    Show(Obj_PrivacyText, mIsNeedPrivacy);
}

void UI_Login_Panel_Update::OnTogglePrivacyClick(bool isOn) {
    DebugLog::LogFormat("OnTogglePrivacyClick {0}", isOn);
    if (!mIsNeedPrivacy)
        return;
    for (const Ref<Button>& button : {Button_SelectServer, Button_GameEnter, Button_ChangeServer})
        if (button)
            button->SetInteractable(isOn);
}

void UI_Login_Panel_Update::OnPrivacyLinkClick(std::string link) { CallLuaFunction("OnHrefClick", {link}); }

void UI_Login_Panel_Update::CallLuaFunction(const std::string& name, const std::vector<ScriptValue>& arguments) {
    DebugLog::LogFormat("CallLuaFunction > {0},{1}", name, arguments.size());
    Util::CallMethod(
        "EventManager", "OnGlobalEvent", "OnCallUIPrivacyFunction", name, arguments.size() == 1 ? arguments[0] : ScriptValue());
}

// --- The screen goes ---

void UI_Login_Panel_Update::CloseUI() {
    if (m_LoginState == LoginState::SERVER_LIST)
        BlurShotManager::Instance()->Remove();
    if (Image_LoginBG && Image_LoginBG->GetSprite()) {
        Sprite* const picture = Image_LoginBG->GetSprite();
        Image_LoginBG->SetSprite(nullptr);
        Resources::Unload(picture);
    }
    PanelManager::ClosePanelUI(&GetSceneObject());
    TellOfScreen();  // StartUpRoutine hasn't called this yet if the scripts close the screen at once
    if (m_IsLogoLoaded)
        ResourceManager::ReleaseResource(Obj_LogoName);
}

const Class<UI_Login_Panel_Update> UI_Login_Panel_Update::s_Class("UI_Login_Panel_Update", [](Builder<UI_Login_Panel_Update>& c) {
    using Panel = UI_Login_Panel_Update;
    c.Base<Behaviour>();

    // --- For the controls of the layout ---
    c.Function("OnClickLoginRetry", &Panel::OnClickLoginRetry);  // starts the platform's login again
    c.Function("OnServerLoginButtonClick", &Panel::OnServerLoginButtonClick);  // "enter": logs in, or opens the form for logging in
    c.Function("OnSwitchServerButtonClick", &Panel::OnSwitchServerButtonClick);  // opens the list of servers
    c.Function("OnBackButtonClick", &Panel::OnBackButtonClick);  // closes the list of servers, or the form for name and password
    c.Function("OnServerItemButtonClick", &Panel::OnServerItemButtonClick);
    c.Function("DisplayServerList", &Panel::DisplayServerList);
    c.Function("OnLoginButtonClick", &Panel::OnLoginButtonClick);  // logs in with the name and password of the form
    c.Function("OnOpenNotice", &Panel::OnOpenNotice);  // shows the notice of the servers
    c.Function("OnResetCache", &Panel::OnResetCache);  // asks the player, then deletes all that was downloaded

    c.Saved("m_NoticeBtnTextId", &Panel::m_NoticeBtnTextId);  // caption of the notice's button
    c.Saved("m_AccountEmptyTextId", &Panel::m_AccountEmptyTextId);  // shown when the name or password is empty
    c.Saved("m_MaintainHintId", &Panel::m_MaintainHintId);  // shown when the chosen server is closed, or when there is none
    c.Saved("m_VersionHintId", &Panel::m_VersionHintId);  // the text behind the version's number

    c.Needed("Text_VersionNumber", &Panel::Text_VersionNumber);
    c.Needed("Obj_LogoImg", &Panel::Obj_LogoImg);             // the Image for a logo that is a picture, by LogoID or of the package
    c.Needed("Obj_LogoRoot", &Panel::Obj_LogoRoot);           // the parent of the logo that Obj_LogoName names
    c.Saved("Obj_LogoName", &Panel::Obj_LogoName);            // the template of the logo, for packages with the LogoID 0
    c.Saved("Node_SwitchServer", &Panel::Node_SwitchServer);  // the chosen server and "enter"
    c.Saved("Node_SelectServer", &Panel::Node_SelectServer);  // the list of servers
    c.Saved("Node_Login", &Panel::Node_Login);                // the form for name and password
    c.Saved("InputField_Account", &Panel::InputField_Account);
    c.Needed("InputField_Password", &Panel::InputField_Password);
    c.Needed("Toggle_RemPassword", &Panel::Toggle_RemPassword);  // whether the password is remembered
    // Can't be pressed while Toggle_Privacy is off, if the player has to agree to the privacy terms.
    c.Saved("Button_SelectServer", &Panel::Button_SelectServer);
    // "enter"; can't be pressed while Toggle_Privacy is off, if the player has to agree to the privacy terms.
    c.Saved("Button_GameEnter", &Panel::Button_GameEnter);
    // Can't be pressed while Toggle_Privacy is off, if the player has to agree to the privacy terms.
    c.Saved("Button_ChangeServer", &Panel::Button_ChangeServer);
    c.Saved("Image_LoginBG", &Panel::Image_LoginBG);          // shows the picture m_sBgPath, unless it has a sprite of its own
    c.Saved("m_sBgPath", &Panel::m_sBgPath);                  // the picture behind all, in resources/
    c.Saved("Button_OpenNotice", &Panel::Button_OpenNotice);  // has no effect
    c.Needed("Image_OpenNotice", &Panel::Image_OpenNotice);   // gray while there is no notice
    c.Saved("Node_Sdk_Login_UI", &Panel::Node_Sdk_Login_UI);  // shown while the first platform login is awaited, and after a failed one
    // A button that calls OnClickLoginRetry. It is hidden when the screen begins a platform login, and shown when that fails. After a
    // switch of accounts, the screen begins none, so the button has to be active in the layout.
    c.Saved("Button_Sdk_Login", &Panel::Button_Sdk_Login);
    c.Saved("Node_OpenNotice", &Panel::Node_OpenNotice);    // hidden during the platform's login
    c.Saved("Node_ResetCache", &Panel::Node_ResetCache);    // hidden during the platform's login
    c.Saved("Obj_BGImg", &Panel::Obj_BGImg);                // has no effect
    c.Saved("Img_BGImg0", &Panel::Img_BGImg0);              // has no effect
    c.Saved("Img_BGImg1", &Panel::Img_BGImg1);              // has no effect
    c.Saved("Obj_PrivacyText", &Panel::Obj_PrivacyText);    // only shown if the player has to agree to the privacy terms
    c.Saved("Text_PrivacyText", &Panel::Text_PrivacyText);  // has the links to the privacy terms
    // The player's agreement to the privacy terms. In a layout where this begins off, the buttons need Interactable = false, and
    // PrivacyConfig.json has to ask for the agreement: otherwise, the buttons stay disabled.
    c.Saved("Toggle_Privacy", &Panel::Toggle_Privacy);
    DescribeServerList(c);
});
