-- The map on the captain's table. Fingers drag it, and a tap leads to a place.
local Eye = require 'Places/Eye'
local People = require 'Neighbors/People'
local Places = require 'Places/Places'

local Me = People[People.Player].model
local Needed = {[Me] = PoolRootType.ACTOR}
local DragSpeed = 0.017  -- units for each pixel of a drag, as in scenes/Chart/Chart.lua
local Speed = 9          -- of the piece, in units a second

local scene, piece  -- piece: the figure that stands for the player. Both are nil in other places
local cameFrom
local course
local draggedAt = 0  -- the time of the last drag

local function placeOf(name) return scene.ModelRoot:Find(name) end

-- Returns where the piece stands when it has come to this place: in front of the place's model.
local function standOf(name) return placeOf(name).Position + Vector3(0, 0.05, -2) end

local function travel(name)
    local isDrag = Clock.UnscaledTime - draggedAt < 0.3  -- the client also reports a short drag as a tap
    if course or isDrag then return end
    local from, to = piece.Transform.Position, standOf(name)
    local seconds = math.max(Vector3.Distance(from, to) / Speed, 0.01)
    scene.CameraCtrl:CameraFollowTarget(piece.Transform)
    print('The player travels to ' .. name .. '.')
    course = StartCoroutine(function()
        piece.Transform:LookAt(to)
        piece:PlayAnim(AnimType.WALK)
        Motiva.uTweenLocalPosition.Begin(piece.SceneObject, from, to, seconds, 0)
        WaitForSeconds(seconds)
        piece:StopAnim(AnimType.WALK)
        course = nil
        Places.Go(Places[name])
    end)
end

-- --- The ground stays below the finger ---

-- The client calls this for each movement of a drag, after it has moved the view in proportion to the pixels: by x and z, or
-- up to the edge of the map. In perspective, the ground would slip away below the finger. This corrects the view, so that
-- the same ground stays there.
local function follow(x, z)
    draggedAt = Clock.UnscaledTime
    local finger, view = Input.PointerPosition, scene:GetComponent(HeadLookCameraConfigObj).m_Config
    local way = Eye.GroundAt(finger.x + x / DragSpeed, finger.y + z / DragSpeed) - Eye.GroundAt(finger.x, finger.y)
    local at, low, high = piece.Transform.Position, placeOf('South-west').Position, placeOf('North-east').Position
    local look = at + view.CameraLookOffset + way - Vector3(x, 0, z)
    view.CameraLookOffset = Vector3(Math.Clamp(look.x, low.x, high.x), look.y, Math.Clamp(look.z, low.z, high.z)) - at
end

-- --- The player comes and goes ---

EventManager.Listen('OnLeave', function(place) cameFrom = place end)
EventManager.Listen('OnPlace', function(place)
    if place == Places.Chart then
        LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil)
    elseif scene then
        if course then StopCoroutine(course) end
        piece:Release()
        scene, piece, course = nil, nil, nil
        LuaHelper.GetResManager():ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Chart then return end
    scene = SceneObject.Find('Chart'):GetComponent(GenericMapSceneCtrl)
    local at = standOf('Isle')
    for name, number in pairs(Places) do
        if number == cameFrom and placeOf(name) then at = standOf(name) end
    end
    piece = VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(1, 1, at.x, at.y, at.z, 0, -1, Me)
    scene:SetRayActions(function(what)
        if what then travel(what.Name) end
    end, follow)
    scene.CameraCtrl:CameraFollowTarget(piece.Transform)
    print('The player sees the map.')
end)
