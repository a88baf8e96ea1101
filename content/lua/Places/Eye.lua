-- Fits the camera's field of view to the shape of the screen, also when that changes: nobody who matters stands outside of the picture.
local Places = require 'Places/Places'
local Eye = {}

local camera = LuaHelper.GetGameManager():GetGameModule('CameraModule')

-- What has to be in the picture: half its height and half its width at a distance of one unit. The cameras of places that
-- aren't listed here, such as the town, have fields of view of their own.
local Nests, Room, Wide, Way, Fight = {0.289, 0.38}, {0.414, 0.56}, {0.414, 0.6}, {0.27, 0.35}, {0.3443, 0.6124}
local Frames = {
    [Places.Meadow] = Nests, [Places.Pond] = Nests, [Places.Clearing] = Nests, [Places.Market] = Nests, [Places.Home] = Room, [Places.Guild] = Wide,
    [Places.Level] = Way, [Places.World] = Wide, [Places.Battlefield] = Fight,
}

function Eye.Begin()
    local frame, seen, fov = Nests, nil, nil
    EventManager.Listen('OnPlace', function(place) frame = Frames[place] end)
    while true do
        local main = Camera.Main  -- nil on the way to a place with a camera of its own
        -- Skills zoom in fights. Until the camera is back at the value that was set here, it is left alone.
        local isZoomed = frame == Fight and main == seen and camera.Fov ~= fov
        if main and frame and not isZoomed then
            camera.Fov = 2 * math.deg(math.atan(math.max(frame[1], frame[2] / main.Aspect)))
            seen, fov = main, camera.Fov
        end
        Yield()
    end
end

-- Puts the camera where the scene has the object "View": from there, a whole room is in the picture.
function Eye.LookIntoRoom()
    local view = SceneObject.Find('/View').Transform  -- from the top of the scene, since open pages have something of this name, too
    camera.Pos, camera.Rot = view.Position, view.Rotation
end

-- Returns the point of the ground that is seen at this pixel.
function Eye.GroundAt(x, y)
    local ray = Camera.Main:ScreenPointToRay(Vector3(x, y, 0))
    return ray:At(Plane.Hit(Plane.New(Vector3.Up, Vector3.Zero), ray) or 0)
end

return Eye
