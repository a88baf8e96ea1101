#pragma once

#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// The sample game as ./play runs it, with its servers.
class InstalledGame {
public:
    // The rules are omni-server's. `pack` packs a game into a folder: the sample game, or another one.
    explicit InstalledGame(std::string rules = "", const std::function<bool(const std::string&)>& pack = PackSampleGame);
    ~InstalledGame();

    std::string Content() const { return m_Folder + "/content"; }

    bool HasAccounts = true;  // the phone's platform logs the player in; if false, account and password are typed
    bool IsRemembered = false;  // if true, Play uses the servers of an earlier Serve or Play, which still know the player

    // Starts the servers anew. Nobody has an account yet.
    void Serve();
    // Plays so many frames of 0.05 s with this trace of input, and returns the log. Unless IsRemembered is set, starts the servers
    // anew first. Each player has a separate data folder.
    std::string Play(int frames, const std::string& trace, const std::string& player, const std::string& options = "");

    // Input of a new player, who presses "enter" in this frame, and confirms a name 30 frames later. Then comes the meadow.
    static std::string EnterAsNew(int frame);
    // Lua code with which a script's routine enters the game as a new player. Code behind it runs when the player is in the meadow.
    static constexpr const char* EntryScript = R"(
        WaitForSeconds(2)
        SceneObject.Find('ui_login_panel'):GetComponent(UI_Login_Panel_Update):OnServerLoginButtonClick()
        Yield(function() return SceneObject.Find('UI_NewRole_Panel') ~= nil end)
        RoleController.Instance:CreateRole('Ada', 1)
        Yield(function() return SceneObject.Find('UI_Buttons_Panel') ~= nil end))";
    static std::string Enter(int frame) { return Tap(frame, 667, 190); }
    static std::string Tap(int frame, int x, int y);
    static std::string Type(int frame, const std::string& text);
    static std::string Key(int frame, const std::string& key);
    static std::string Away(int frame, int seconds);  // the game is in the background for so long
    static std::string Down(int frame, int x, int y, int finger = 0);
    static std::string Move(int frame, int x, int y, int finger = 0);
    static std::string Up(int frame, int finger = 0);
    // Puts a finger on the first place, moves it to the next one in each frame, and lifts it.
    static std::string Drag(int frame, std::initializer_list<std::pair<int, int>> way);

    // Returns options for Play that save pictures of these frames in the build's folder, as FOLDER/NAME.png.
    static std::string PicturesOf(const std::string& folder, const std::map<int, std::string>& names);

    // The servers of the latest run. In the log, SERVER and GAMESERVER stand for their addresses.
    ServerProcess& Server() { return *m_Server; }

private:
    std::string m_Folder = "/tmp/omni-sample-XXXXXX";
    std::string m_Rules;
    std::unique_ptr<ServerProcess> m_Server;
};

// Expects info messages in the log that begin with these texts, in this order, and no error.
void ExpectInOrder(const std::string& log, const std::vector<std::string>& lines);
void ExpectNoError(const std::string& log);
