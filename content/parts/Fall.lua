-- A part of a clip, for the bone on the ground, "Root": the model rolls over by so many degrees within a second, and
-- rocks until it lies still. It turns around the middle of a ball with this radius, and so stays above its shadow.
local Smooth = require "parts/Smooth"

return function(radius, degrees)
    local turns, sideways, up = {}, {}, {}
    for i, part in ipairs {0, -0.06, 0.05, 0.35, 0.8, 1.08, 1.03, 0.97, 1} do
        local angle = math.rad(part * degrees)
        turns[i], sideways[i], up[i] = part * degrees, radius * math.sin(angle), radius * (1 - math.cos(angle))
    end
    return {Node = "Root", RotationZ = Smooth(1, turns), PositionX = Smooth(1, sideways), PositionY = Smooth(1, up)}
end
