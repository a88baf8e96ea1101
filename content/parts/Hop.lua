-- A part of a clip, for the bone on the ground, "Root": a jump that takes so many seconds. In a looping clip, the model bounces.
return function(seconds, height)
    local slope = 4 * height / seconds
    return {Node = "Root", PositionX = {{0, 0}}, PositionY = {{0, 0, 0, slope}, {seconds / 2, height, 0, 0}, {seconds, 0, -slope, 0}}, PositionZ = {{0, 0}}}
end
