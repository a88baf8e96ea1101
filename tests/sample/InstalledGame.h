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

    bool HasAccounts = true;  // the phone's platform knows its player; otherwise he has to say who he is
    bool IsRemembered = false;  // from now on, the servers go on between runs, and know the player again

    // Starts the servers anew. Nobody has an account yet.
    void Serve();
    // Starts the servers anew, plays so many frames of 0.05 s with this trace of input, and returns the log. Each player has his own
    // data folder.
    std::string Play(int frames, const std::string& trace, const std::string& player, const std::string& options = "");

    // Input of a new player, who presses "enter" in this frame, says his name, and is in the meadow 49 frames later.
    static std::string EnterAsNew(int frame);
    // The same for a routine of a script, which then is in the meadow.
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
    static std::string Away(int frame, int seconds);  // and back
    static std::string Down(int frame, int x, int y, int finger = 0);
    static std::string Move(int frame, int x, int y, int finger = 0);
    static std::string Up(int frame, int finger = 0);
    // From place to place, one in each frame.
    static std::string Drag(int frame, std::initializer_list<std::pair<int, int>> way);

    // Options for pictures of these frames. They stay in this folder of the build for people to look at: FOLDER/NAME.png.
    static std::string PicturesOf(const std::string& folder, const std::map<int, std::string>& names);

    // The servers of the latest run. In the log, SERVER and GAMESERVER stand for their addresses.
    ServerProcess& Server() { return *m_Server; }

private:
    std::string m_Folder = "/tmp/omni-sample-XXXXXX";
    std::string m_Rules;
    std::unique_ptr<ServerProcess> m_Server;
};

// The log has lines that begin so, in this order, and none of an error.
void ExpectInOrder(const std::string& log, const std::vector<std::string>& lines);
void ExpectNoError(const std::string& log);
