#include "engine/base/Files.h"
#include "tests/sample/InstalledGame.h"

#include <gtest/gtest.h>

// Nothing in the game leads there yet: a script does, from the login on.
TEST(SampleTown, HasWaysToAllItsPlacesButThroughTheClosedDoor) {
    InstalledGame game;
    const std::string script = game.Content() + "/town.lua";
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
    ExpectInOrder(log, {"Here is 5", "The camera has landed.", "No way leads to Other_Born0", "No way leads to Other_StatueAnchor",
                        "Those were all.", "No way leads to Other_StatueAnchor", "Those were all.", "The player is at the market: true",
                        "Its lanterns are lit: true", "The player has gone home.", "Here is 6", "Here is 7", "That was all."});
    ExpectNoError(log);
}
