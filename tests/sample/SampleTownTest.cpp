/*
 * Walks through the sample game's town, its home and its guild hall, and checks the way by the
 * log, and in the first test also by pictures. Some tests play traces of taps and joystick moves,
 * whose frame numbers must fit the time that the game takes to load, fly and walk. The others give
 * no input and let a Lua script lead the player, which waits for the game's events and prints what
 * it finds. In both cases, Play() returns the log, and the expected texts have to come in the
 * given order.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// A tap whose finger moves a little, as on a real phone.
std::string Tap(int frame, int x, int y) { return InstalledGame::Drag(frame, {{x, y}, {x + 3, y + 2}}); }

// The thumb pulls the joystick by (x, y) pixels, and keeps it there for so many frames.
std::string Steer(int frame, int frames, int x, int y) {
    // The thumb goes down here and is pulled halfway in the next frame, then fully. Steer(480, 47,
    // 50, -70) touches (200, 200) in frame 480, is at (225, 165) in 481, at (250, 130) or one
    // pixel beside it from 482 to 528, and lets go in 529.
    constexpr int Left = 200, Lower = 200;
    std::string trace = InstalledGame::Down(frame, Left, Lower) + InstalledGame::Move(frame + 1, Left + x / 2, Lower + y / 2);
    // The thumb sways by one pixel, so that no two moves in a row are the same.
    for (int i = 0; i < frames; ++i)
        trace += InstalledGame::Move(frame + 2 + i, Left + x + i % 2, Lower + y);
    return trace + InstalledGame::Up(frame + 2 + frames);
}

}  // namespace

// Plays one long walk twice, each time as a new player under another name. The first play is
// checked for what happens, the second one for being the same.
TEST(SampleTown, LeadsThePlayerThroughItsStreetsAndDoors) {
    InstalledGame game("game/SCRIPTCALL_NTF times=1 cut=0\n");  // the link is lost when a friend is to come along
    // A script that logs the names of most people and pets in the town, one second after each arrival. It also logs whether the player
    // has walked to the right in the guild hall.
    const std::string script = game.Content() + "/who.lua";
    // The list goes through the roots in a fixed order. Whoever has a plate with a name is listed
    // by it, the others by the name of their object, such as Pet_1_doll. The wait of a second
    // gives the game time to create them after the arrival. The position in the hall is read in
    // OnLeave, when the player's object can still be found.
    Files::Write(script, R"(
        local Places = require 'Places/Places'
        EventManager.Listen('OnArrive', function(place)
            if place ~= Places.Town then return end
            StartCoroutine(function()
                WaitForSeconds(1)
                local names = {}
                for _, root in ipairs {'Own', 'Others', 'Npc_1', 'Npc_2', 'Npc_3'} do
                    local people = SceneObject.Find(root).Transform
                    for i = 0, people.ChildCount - 1 do
                        local plate = people:Child(i):GetComponent(BubbleInfo)
                        table.insert(names, plate and plate.UIRootObj and plate.TextTitle.Text or people:Child(i).Name)
                    end
                end
                print('In the town: ' .. table.concat(names, ' '))
            end)
        end)
        EventManager.Listen('OnLeave', function(place)
            if place ~= Places.Guild then return end
            local at = SceneObject.Find('OtherPlayer_1_doll').Transform.Position
            print('In the hall, the player has walked to the right: ' .. tostring(at.x > 2.5))
        end)
    )");

    const auto toTown = [](int frame) { return InstalledGame::Tap(frame, 510, 567); };
    // The same tap leads out of the home and out of the guild hall.
    const auto outside = [](int frame) { return InstalledGame::Tap(frame, 186, 681); };
    // The pieces need not follow each other by frame: the second finger comes down in 495 and
    // leaves in 507, but its events stand behind the joystick's release in 529. The last argument,
    // 1, marks that second finger, which must neither stop the steering nor take it over.
    const std::string player =
        InstalledGame::EnterAsNew(90) + toTown(200) + Tap(430, 500, 150) +
        // Round the corner to the market, while another finger comes and goes
        Steer(480, 47, 50, -70) + InstalledGame::Down(495, 900, 420, 1) + InstalledGame::Move(500, 900, 480, 1) +
        InstalledGame::Up(507, 1) +
        // To the seller there, with two fingers
        Tap(560, 1029, 388) + InstalledGame::Down(560, 1080, 388, 1) + InstalledGame::Up(562, 1) +
        // Home, where a tap puts out the fire, and into the guild hall
        Steer(620, 47, -85, -20) + Tap(700, 736, 575) + Tap(850, 933, 384) + outside(880) + Tap(985, 500, 150) + Steer(1020, 37, -60, -60) +
        Tap(1075, 205, 410) + Tap(1150, 880, 200) + outside(1200) +
        // Away for so long that the game begins anew
        InstalledGame::Away(1260, 601) + InstalledGame::Enter(1310) + toTown(1380);
    // The last picture is from frame 1605, so the play has to be longer than that.
    const std::map<int, std::string> pictures{
        {242, "flight"}, {385, "door"},     {425, "landed"}, {445, "way by tap"},  {505, "round the corner"}, {545, "market"},
        {612, "talk"},   {785, "way home"}, {845, "home"},   {1180, "guild hall"}, {1245, "town again"},      {1605, "new login"}};
    // The name is used both for the player's data and for the folder of pictures. A second play
    // with another name thus leaves the first one's pictures in place for the comparison.
    const auto play = [&](const std::string& name) {
        return game.Play(1610, player, name, " --script " + script + InstalledGame::PicturesOf(name, pictures));
    };
    const std::string log = play("walk");
    // Each person is followed by a pet where there is one. The line break at the end makes sure
    // that nobody else is listed after Ida.
    const std::string everybody = "In the town: Ada Pet_1_doll Ben Pet_2_doll Mia Pet_3_doll Kofi 小雨 Pet_5_doll Rosa Edwin Ida\n";
    // The same people must be there after the first arrival, after the visit at home and after the
    // guild hall. The last landing has to follow "Good night!", so it can only be the one after
    // the new login.
    ExpectInOrder(log, {everybody, "Ben comes along.", "Rosa talks to the player.", "The player is at home.", everybody,
                        "The player is in the guild hall.", "In the hall, the player has walked to the right: true", everybody,
                        "Good night!", "The camera has landed."});

    const auto see = [](const std::string& name) { return Sight(BuildFolder + "/walk/" + name + ".png"); };
    // A name is drawn in light letters above the player, who stands in the middle of the screen in
    // both pictures. More than 15 pixels of that color show that it is there, without a need to
    // read it.
    constexpr Area OverHisHead{620, 390, 120, 40};
    constexpr Color32 Paper{255, 250, 240, 255};
    EXPECT_GT(see("landed").CountLike(OverHisHead, Paper), 15) << "his name";
    EXPECT_GT(see("new login").CountLike(OverHisHead, Paper), 15);

    // The lines of the log begin with their frames, so this also compares when things happen. The
    // pictures must be equal to the last byte.
    EXPECT_EQ(play("walk-again"), log);
    for (const auto& [frame, name] : pictures)
        EXPECT_EQ(Files::ReadBytes(BuildFolder + "/walk/" + name + ".png"), Files::ReadBytes(BuildFolder + "/walk-again/" + name + ".png"))
            << name;
}

// The player has just left home, and the door is still open. Steering towards it leads in again.
TEST(SampleTown, TheJoystickLeadsInByTheOpenDoor) {
    InstalledGame game;
    // The first pull, from frame 440 to 452, leads past the door. The second one, from 470 to 502,
    // leads towards it.
    const std::string toTown = InstalledGame::Tap(200, 510, 567), aside = Steer(440, 10, 80, 60), ahead = Steer(470, 30, 10, 90);
    const std::string log = game.Play(560, InstalledGame::EnterAsNew(90) + toTown + aside + ahead, "one");
    ExpectInOrder(log, {"The camera has landed.", "The player is at home."});
    // Goes back from the text to the beginning of its line, where the frame stands; stoi stops
    // behind the digits. The full pull towards the door begins in frame 472, so an arrival up to
    // 475 would come from passing by.
    EXPECT_GT(std::stoi(log.substr(log.rfind('\n', log.find("The player is at home.")) + 1)), 475) << "not when he only passes by";
}

// The player opens the chat just after a tap on the home's door, and only goes in when the chat is closed. On the way
// there by joystick, the chat ends the steering, although the thumb stays down.
TEST(SampleTown, WhoOpensAPageOnTheWayHomeReadsThatFirst) {
    InstalledGame game;
    // The tap in frame 240 meets the camera during its flight and ends it, so the steering can
    // begin as early as 260.
    const std::string begin = InstalledGame::EnterAsNew(90) + InstalledGame::Tap(200, 510, 567) + Tap(240, 900, 300);
    const auto chat = [](int frame) { return InstalledGame::Tap(frame, 950, 90); };
    const auto close = [](int frame) { return InstalledGame::Tap(frame, 1255, 680); };
    // Returns the frame in which a text was logged, or 0 when it is not in the log. In the first
    // line, rfind() finds no line break, and npos + 1 becomes 0, which is the beginning.
    const auto frameOf = [](const std::string& log, const std::string& text) {
        const std::size_t line = log.find(text);
        return line == log.npos ? 0 : std::stoi(log.substr(log.rfind('\n', line) + 1));
    };
    // Two taps, only two frames apart, while the chat is open.
    const std::string wave = InstalledGame::Tap(350, 952, 355) + InstalledGame::Tap(352, 1098, 465);
    // The joystick is let go in frame 282, the tap on the door comes in 290, and the chat opens
    // four frames later. The player is then on his way, but must not arrive before the chat is
    // closed in frame 400.
    const std::string byTap = game.Play(500, begin + Steer(260, 20, 0, -90) + Tap(290, 690, 580) + chat(294) + wave + close(400), "one");
    EXPECT_LT(frameOf(byTap, "The camera has landed."), 250) << "a tap ends its flight";
    EXPECT_GT(frameOf(byTap, "The player is at home."), 400);
    ExpectNoError(byTap);
    // The message has to be in the chat that the game has saved in the folder of this play.
    EXPECT_NE(Files::ReadText(game.Content() + "/../one/chatcache/Player 1002/Meadow/Meadow.txt").find("\"from\":\"\""), std::string::npos)
        << "quick fingers say something, too";

    // A second finger opens the chat in frame 264 and closes it in 330. The thumb stays on the
    // joystick from 260 to 412 all the while.
    const std::string other = InstalledGame::Down(264, 950, 90, 1) + InstalledGame::Up(265, 1) + InstalledGame::Down(330, 1255, 680, 1) +
                              InstalledGame::Up(331, 1);
    const std::string byJoystick = game.Play(420, begin + Steer(260, 150, 10, 90) + other, "two");
    // 0 means that he never got home. After the chat is closed, the thumb still pulls towards the
    // door for about 80 frames, which must not start the steering again.
    EXPECT_EQ(frameOf(byJoystick, "The player is at home."), 0);
    ExpectNoError(byJoystick);
}

// The friend also stops beside the player when their way ends before the goal: the first three goals lie behind a hedge, in a house and in
// the lake.
TEST(SampleTown, ThePlayersFriendStandsBesideHim) {
    InstalledGame game;
    const std::string script = game.Content() + "/friend.lua";
    // The way leads from the town to the pond and back, so the friend is first looked at after a
    // return. OnLeave clears town, and the next wait thus ends only with the new scene.
    // Places.Go() is called when no change of scene is under way. Beside him means more than 1 and
    // less than 3 away: neither inside the player nor left behind. Otherwise the distance itself
    // is printed, and the log shows how far off the friend was.
    Files::Write(script, "StartCoroutine(function()" + std::string(InstalledGame::EntryScript) + R"(
        local Places, town = require 'Places/Places', nil
        EventManager.Listen('OnLeave', function() town = nil end)
        EventManager.Listen('OnTown', function(here) town = here end)
        local function go(place)
            Yield(function() return not SceneSchedulerNative.IsBusy() end)
            Places.Go(place)
        end
        local function tell(where)
            local _, own = town:GetOwnPlayerPos()
            local away = Vector3.Distance(own, select(2, town:GetOnePlayerPos(2)))
            print(('%s, his friend is %s'):format(where, away > 1 and away < 3 and 'beside him.' or away .. ' away.'))
        end

        go(Places.Town)
        Yield(function() return town end)
        go(Places.Pond)
        go(Places.Town)
        Yield(function() return town end)
        WaitForSeconds(0.5)
        tell('At first')
        for i, goal in ipairs {Vector3(-9, 0, -11), Vector3(11.5, 0, 9), Vector3(24, 0, -15), Vector3(24.2, 0, -3)} do
            town:OwnPlayerGoto(goal)
            WaitForSeconds(9)
            tell('At goal ' .. i)
        end
    end))");
    // There is no input, as the script does everything. 1250 frames are about 62 seconds, of which
    // the four goals take 36.
    const std::string log = game.Play(1250, "", "one", " --script " + script);
    ExpectInOrder(
        log, {"At first, his friend is beside him.", "At goal 1, his friend is beside him.", "At goal 2, his friend is beside him.",
              "At goal 3, his friend is beside him.", "At goal 4, his friend is beside him."});
}

// A finger on the notice board finds the board, and not the fountain before it. A finger on a market stall finds the
// stall, and not the boat before it.
TEST(SampleTown, FingersFindWhatTheyTouch) {
    InstalledGame game;
    const std::string script = game.Content() + "/fingers.lua";
    // The player is set down near each thing, and three seconds let the camera come after him. The
    // point in the town is then turned into a point on the screen and back into a ray, as with a
    // finger there. The hits are searched for the smallest distance, so their order doesn't
    // matter. The market area is left out, since it surrounds the stalls and would be hit before
    // them.
    Files::Write(script, "StartCoroutine(function()" + std::string(InstalledGame::EntryScript) + R"(
        local town
        EventManager.Listen('OnTown', function(here) town = here end)
        Player.Remember('Town', true)  -- without the camera's flight of the first visit
        Yield(function() return not SceneSchedulerNative.IsBusy() end)
        require('Places/Places').Go(5)
        Yield(function() return town end)
        for _, look in ipairs {{Vector3(0, 0, -6), Vector3(-4.8, 1.5, 5.8)}, {Vector3(18, 0, -2), Vector3(25.2, 1.2, 1.6)}} do
            town.OwnPlayerObj:GetComponent(NavMeshAgent):Warp(look[1])
            WaitForSeconds(3)
            local hits, nearest = Physics.RaycastAll(Camera.Main:ScreenPointToRay(Camera.Main:WorldToScreenPoint(look[2]))), nil
            for i = 0, hits.Count - 1 do
                if hits[i].Object.Name ~= 'Market area' and (not nearest or hits[i].Distance < nearest.Distance) then nearest = hits[i] end
            end
            print('There is ' .. nearest.Object.Name .. '.')
        end
    end))");
    ExpectInOrder(game.Play(420, "", "one", " --script " + script), {"There is PF_RankList.", "There is Stall."});
}

// Without a login, a script visits the town, the player's home and the guild hall. It logs to which places in the town no way leads.
TEST(SampleTown, HasWaysToAllItsPlacesButThroughTheClosedDoor) {
    InstalledGame game;
    const std::string script = game.Content() + "/town.lua";
    // tellWays() asks for a path to each of 29 places, and skips those that the town doesn't have.
    // It runs with the door closed, and again after the obstacle is taken away; the Yield()
    // between them lets a frame pass, so that the change can reach the paths. waitFor() turns a
    // function with a callback into a wait. It keeps a flag, and so also works when the callback
    // comes at once. The camera is placed by hand in the home and the hall, at the scene's own
    // view.
    Files::Write(script, R"(
        local Places = require 'Places/Places'

        local function tellWays(town)
            local agent, way = town.OwnPlayerObj:GetComponent(NavMeshAgent), NavMeshPath.New()
            for place = 1, 29 do
                local isThere, at = town:GetSceneObjPos(place)
                local isReached = isThere and agent:CalculatePath(at, way)
                if isThere and not isReached then print('No way leads to ' .. select(2, town:GetSceneObj(place)).Name) end
            end
            print('Those were all.')
        end

        local function waitFor(begin)
            local isDone = false
            begin(function() isDone = true end)
            Yield(function() return isDone end)
        end

        local function visitTown()
            local town = GameTownSceneControl.GetInst()
            town:CreateOwnPlayer('Traveller', 100, 1, 'Ada', select(2, town:GetSceneObjPos(1)), false, true, 0)
            town:CreatePet('PetSproutling', 100, 1, select(2, town:GetOwnPlayerPos()), true)
            for number, who in ipairs {'Baker', 'Scholar', 'Gardener'} do town:CreateNPC(who, 100, number, who, 0) end
            SceneObject.Find('Market area'):GetComponent(NodeRange):ReCreateCollider()
            waitFor(function(done) town:EnterTownWithFirstEnterTownAni(done) end)
            print('The camera has landed.')
            WaitForSeconds(0.5)
            tellWays(town)
            town:SetHomeDoorObstacleState(false)
            Yield()
            tellWays(town)
            town:OwnPlayerGoto(select(2, town:GetSceneObjPos(13)))
            WaitForSeconds(6)
            local _, at = town:GetOwnPlayerPos()
            print('The player is at the market: ' .. tostring(Vector3.Distance(at, select(2, town:GetSceneObjPos(13))) < 1.5))
            print('Its lanterns are lit: ' .. tostring(SceneObject.Find('Glow 6').Transform.LocalScale.x > 0.9))
            town:SetHomeDoorObstacleState(false)
            waitFor(function(done) town:TryPlayGoHome(2.5, done) end)
            print('The player has gone home.')
            town:Release()
        end

        local function go(place)
            waitFor(function(done) Places.Go(place, nil, done) end)
            if place ~= Places.Town then
                local eye, view = LuaHelper.GetGameManager():GetGameModule('CameraModule'), SceneObject.Find('View').Transform
                eye.Pos, eye.Rot, eye.Fov = view.Position, view.Rotation, 45
            end
            print('Here is ' .. place)
        end

        StartCoroutine(function()
            Yield(function() return SceneObject.Find('ui_login_panel') end)
            LoginManager.Instance:CloseLogin()
            Places.LeaveLogin()
            go(Places.Town)
            visitTown()
            go(Places.Home)
            GameHomeSceneControl.GetInst():CreateHomePlayer('Traveller', 100, 1, 'Ada', Vector3.Zero)
            WaitForSeconds(1)
            GameHomeSceneControl.GetInst():ReleaseObj()
            go(Places.Guild)
            GameGuildSceneControl.GetInst():CreateOtherPlayer('Smith', 100, 2, 'Ben', Vector3(0, 0, -2), false, 0, false)
            WaitForSeconds(1)
            print('That was all.')
        end)
    )");
    // These pictures are for looking at. The test itself judges only by the log.
    const std::string pictures = InstalledGame::PicturesOf(
        "town", {{160, "flight"},
                 {230, "door"},
                 {250, "landing"},
                 {290, "town"},
                 {410, "market"},
                 {440, "way home"},
                 {510, "home"},
                 {560, "guild"}});
    const std::string log = game.Play(590, "", "one", " --script " + script + pictures);
    // Other_Born0 is missing from the second list, because the open door gives a way to it.
    // Other_StatueAnchor has none in either case. The numbers 5, 6 and 7 are the town, the home
    // and the guild hall.
    ExpectInOrder(log, {"Here is 5", "The camera has landed.", "No way leads to Other_Born0", "No way leads to Other_StatueAnchor",
                        "Those were all.", "No way leads to Other_StatueAnchor", "Those were all.", "The player is at the market: true",
                        "Its lanterns are lit: true", "The player has gone home.", "Here is 6", "Here is 7", "That was all."});
    ExpectNoError(log);
}
