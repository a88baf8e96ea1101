#pragma once

#include "client/assets/texts/TextIds.h"
#include "client/config/ServerListConfig.h"
#include "client/login/screens/ServerEntry.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptValue.h"

#include <string>
#include <string_view>
#include <vector>

class Button;
class Image;
class InputField;
class RectTransform;
class ScrollRect;
class Text;
class TextPic;
class Toggle;

// The login screen: "ui_login_panel". Logs the player in on the platform, or asks for a name and a password where there are no
// platform accounts; lets players choose a game server; and hands all that to the LoginManager, which opens and closes the screen.
class UI_Login_Panel_Update final : public Behaviour {
public:
    enum class LoginState : int {
        INITIAL = 0,       // the screen shows the chosen server and "enter"
        SERVER_LOGIN = 1,  // looks like INITIAL, after the list of servers or the form was closed
        SERVER_LIST = 2,
        LOGIN = 3,         // "enter" was pressed; without platform accounts, the form for name and password is open
        SDKLOGIN = 4,      // the platform's login is under way, or has failed
    };

    // --- The platform's account ---

    void OnClickLoginRetry();

    // --- The chosen server, and the list of all ---

    void OnServerLoginButtonClick();
    void OnSwitchServerButtonClick();
    void OnBackButtonClick();
    void DisplayServerList();        // shows the servers for the chosen UILoginServerOption
    void OnServerItemButtonClick();  // chooses the server whose UIServerItem was clicked last

    // --- Name and password ---

    void OnLoginButtonClick();

    // --- Everything else ---

    void OnOpenNotice();
    void OnResetCache();
    void OnTogglePrivacyClick(bool isOn);
    static void CallLuaFunction(const std::string& name, const std::vector<ScriptValue>& arguments);

    void CloseUI();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
    void OnAppPaused(bool paused) override;

private:
    static const Class<UI_Login_Panel_Update> s_Class;
    static void DescribeServerList(Builder<UI_Login_Panel_Update>& c);

    using Server = ServerListConfig::Server;
    static constexpr std::string_view LastServerKey = "LastServer";  // preference: the server for which "enter" was pressed last

    Routine StartUpRoutine();
    Routine ResumeRoutine(bool paused);
    void InitPanel();
    void HearEnter();
    void InitLogo();
    void OnLogoTemplateLoaded(Object* original);
    void HideAllNodes();
    void ShowPicture();
    void RefreshView();
    void ShowVersion();

    void StartSdkLogin(const Callback<void()>& followUp = {});
    void ListenToSdkLogin(const Callback<void()>& followUp = {});
    void ShowSdkLoginButton(bool shown);
    void OnSdkLoginFailed();
    void OnSdkLoginSucceeded(const Callback<void()>& followUp);
    void BackToInitial(bool showNotice);
    bool TakeServer();  // stores the chosen server in Client, where the login finds it; false when no server is chosen
    void LoginWithSdkAccount();
    void RetrySdkAccountLogin();

    void TellOfNoServer() const;
    bool TellIfClosed() const;  // if the chosen server is closed, shows a message and returns true

    void ShowLoginNotice();
    void OnConfirmResetCache();
    void LoadPrivacyConfig();
    void OnPrivacyLinkClick(std::string link);

    void InitServerList();
    const Server* FindServer(int id) const;
    void PickRecommendServer();
    void SelectLastServer();
    void BuildServerOptions();
    void SwitchToLastOption();
    void ResizeOptionList(int count);
    void BuildRoleServerList();
    void ShowServerGroup();
    void ShowRoleServerGrid(bool shown);
    void FillServerItem(SceneObject& item, const ServerEntry& entry);
    void Choose(const Server& server);
    void MarkChosenServer();
    int GroupOf(int serverId) const;
    std::string ServerLabel(int id, std::string_view name) const;
    std::string ServerLabel(const Server& server) const { return ServerLabel(server.id, server.name.value_or("")); }
    static void SetStateSprite(Image* image, int sprite);

    LoginState m_LoginState = LoginState::INITIAL;

    // --- Numbers of texts: those named "...HintId" are of TextType::HINT, those named "...TextId" of TextType::INTERFACE ---
    int m_TitleLastServerTextId = 1011;   // title of the server that was entered last
    int m_TitleRoleServerTextId = 1012;   // title of the servers where the player has been
    int m_ServerNameTextId = 1003;        // a server's name: {0} is its number, {1} the name itself
    int m_ServerOptionTextId = 1008;      // a group's caption: its servers can have the numbers from {0} to {1}
    int m_NoticeBtnTextId = 1024;
    int m_TitleRecommendTextId = 1013;    // title of the recommended server
    int m_TitleGroupServerTextId = 1014;  // title of the servers of a group
    int m_AccountEmptyTextId = 1021;
    int m_MaintainHintId = HintId::ServerClosed;
    int m_VersionHintId = HintId::VersionName;
    int m_StateSpriteBase = 2020;         // this number plus a server's state is the number of its picture in ABFileConfigUI.json

    // --- Set by the layout. Those that are registered with Saved may be missing. ---

    Ref<Text> Text_VersionNumber;
    Ref<SceneObject> Obj_LogoImg, Obj_LogoRoot;
    std::string Obj_LogoName = "UI_P_Logo_01";
    Ref<SceneObject> Node_SwitchServer, Node_SelectServer, Node_Login;
    Ref<InputField> InputField_Account, InputField_Password;
    Ref<Toggle> Toggle_RemPassword;
    Ref<Button> Button_SelectServer, Button_GameEnter, Button_ChangeServer;
    Ref<Text> Text_SelectServerName;     // name of the chosen server
    Ref<Image> Image_SelectServerState;  // state of the chosen server

    Ref<Toggle> Toggle_ServerOption;  // copied for each group; the child Text_ServerOptionName shows the group's caption
    Ref<SceneObject> ToggleGroup_ServerOptionParent;  // the parent of the copies of Toggle_ServerOption
    Ref<RectTransform> Content_OptionScrollView;      // gets the height that the groups' toggles need
    Ref<ScrollRect> ScrollView_Option;                // scrolls the groups' toggles; disabled while all of them fit
    Ref<Toggle> Toggle_MyServerOption;                // shows the servers where the player has been
    Ref<SceneObject> Grid_ServerContainer;            // the servers of a group
    Ref<SceneObject> Grid_RoleServerContainer;        // the servers where the player has been
    Ref<Button> Button_FixServerItem;                 // the server that was entered last, or the recommended one
    Ref<Text> Text_FixServerItemName;
    Ref<Image> Image_FixServerItemState;
    Ref<Image> Image_ServerItemHighlight;  // only shown while Button_FixServerItem is the recommended server
    // Copied for each place in the two grids of servers. The children Text_ServerItemName and Image_ServerItemState
    // show the server's name and state, and the child Chosen is active in the chosen server.
    Ref<Button> Button_ServerItem;
    Ref<Text> Text_TitleRecommedServerName;  // the title of Button_FixServerItem
    Ref<Text> Text_TitleRoleServerName;      // the title of the two grids of servers

    Ref<Image> Image_LoginBG;
    std::string m_sBgPath = "UIPrefab/Loa_BackPage_01";
    Ref<Button> Button_OpenNotice;
    Ref<Image> Image_OpenNotice;
    Ref<SceneObject> Node_Sdk_Login_UI, Button_Sdk_Login, Node_OpenNotice, Node_ResetCache;
    Ref<SceneObject> Obj_BGImg, Img_BGImg0, Img_BGImg1, Obj_PrivacyText;
    Ref<TextPic> Text_PrivacyText;
    Ref<Toggle> Toggle_Privacy;

    // --- The servers ---

    int m_ServerOptionMax = 8;  // how many servers a group can have
    int m_SelectServerId = 0;
    bool m_IsOwnChosen = false;  // the server was chosen among those where the player has been
    int m_RecommendServerId = 0;
    std::vector<Server> m_ServerList;  // without the hidden ones
    std::vector<Ref<SceneObject>> m_ServerItemList, m_ServerOptionList;
    OrderedMap<int, std::vector<ServerEntry>> m_ServerGroupDic;  // by the group's number

    bool m_IsLogoLoaded = false;   // CloseUI has to release the template Obj_LogoName
    int m_SdkLoginRetryCount = 0;  // since "enter" was pressed
    bool mIsNeedPrivacy = false;   // the package asks for the player's consent to its privacy policy

    static inline bool s_SdkLoginFailed = false;
};
