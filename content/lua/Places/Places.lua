-- The places of this game, each with a scene of its name, and the way from one to another.
require 'UI_Loading_Panel'

local Scenes = SceneSchedulerNative
local Places = {
    Meadow = 1, Pond = 2, Clearing = 3, Market = 4, Town = 5, Home = 6, Guild = 7, Battlefield = 8, Isle = 9, Level = 10, World = 11, Chart = 12,
}

local blue, indoors = Color(0.62, 0.83, 0.91), Color(0.29, 0.23, 0.24)
-- The colour behind everything. Places without one have a camera and a light of their own.
local skies = {
    [Places.Meadow] = blue, [Places.Pond] = Color(0.97, 0.82, 0.69), [Places.Clearing] = Color(0.33, 0.42, 0.58), [Places.Market] = blue,
    [Places.Town] = blue, [Places.Home] = indoors, [Places.Guild] = indoors,
}
local hasCamera = {[Places.Pond] = true, [Places.Town] = true}  -- places with a camera of their own, but no light
local ShortestWay = 0.8  -- seconds that it takes at least to load a place: otherwise, the loading screen might only flicker
local eye = {}           -- the camera and the light that belong to no place
local here               -- the place that the player is in, or coming to
local known = {}         -- places that are still loaded: on the way there, the screen only gets dark for a moment

for name, place in pairs(Places) do
    Scenes.AddScene(place, name)
    Scenes.SetMainScene(place, name)
end
Scenes.AddScene(Places.Battlefield, 'BattleStage')
Scenes.SetNeedLoading(true, true)
Scenes.SetFadeDuration(0.25)

local function turnEye(place)
    local sky = skies[place]
    if eye[1] then
        local isUsed, module = sky ~= nil and not hasCamera[place], LuaHelper.GetGameManager():GetGameModule('CameraModule')
        eye[1]:SetActive(isUsed)
        eye[2]:SetActive(sky ~= nil)
        if isUsed then module.Pos, module.Rot = Vector3(0, 0, -10), Quaternion.Identity end  -- the last place may have moved the camera
    end
    if Camera.Main and sky then Camera.Main.Background = sky end
end

-- Call this when the scene of a place is loaded, and can't be seen yet. Listeners of 'OnPlace' hear where the player will be.
function Places.Prepare(place)
    here = place
    StartCoroutine(turnEye, place)  -- as a routine: if it fails, listeners still have to be told
    EventManager.OnGlobalEvent('OnPlace', place)
end

-- Call this when the way to another place begins. Listeners of 'OnLeave' hear which place the player leaves.
function Places.Leave()
    if here then EventManager.OnGlobalEvent('OnLeave', here) end
end

-- Leads the player to another place. prepare() comes when its scene is loaded, arrive() when the player is there; both
-- may be missing. Just before arrive(), listeners of 'OnArrive' hear of the new place.
function Places.Go(place, prepare, arrive)
    if Scenes.IsBusy() or place == here then return end  -- the player is there already, or on the way somewhere
    Places.Leave()
    local start = Clock.UnscaledTime
    local function isFarEnough() return Clock.UnscaledTime - start >= ShortestWay end
    Scenes.NextGotoGC()
    Scenes.Goto(place, function()
        Places.Prepare(place)
        if prepare then prepare() end
    end, function()
        EventManager.OnGlobalEvent('OnArrive', place)
        if arrive then arrive() end
    end, not known[place] and isFarEnough or nil, 0.5)
    known[place] = true
end

-- Unloads the scene of a place, which begins anew the next time.
function Places.Unload(place)
    Scenes.ClearScene(place)
    known[place] = nil
end

-- Unloads the scene of the login, but for its camera and its light. From then on, the client knows that its player is in the game.
function Places.LeaveLogin()
    for i, name in ipairs {'Camera', 'Sun'} do
        eye[i] = SceneObject.Find(name)
        eye[i]:KeepAcrossLoads()
    end
    Scenes.AddScene(0x7fff, 'Scenes_Login')
    Scenes.ClearScene(0x7fff)
end

-- Call this when the game ends. The camera and the light move into an empty scene, which goes when the next game loads its first one.
function Places.Close()
    Places.Go = function() end  -- from now on, a button that is still there leads nowhere
    Scenes.ClearScene()
    local rest = SceneObject('Rest').Transform
    for _, object in ipairs(eye) do
        object:SetActive(true)
        object.Transform.Parent = rest
    end
    if eye[1] then eye[1]:GetComponent(Camera).CullingMask = 0 end  -- characters are still there, and would hang in the sky
end

return Places
