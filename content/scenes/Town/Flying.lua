-- Makes a clip in which the camera flies through places, each {x, y, z, pitch, yaw}. At both ends of the clip, the camera is at rest.
local function fly(name, seconds, ...)
    local way, last = {...}, select("#", ...)
    local function keys(value)
        local all, step = {}, seconds / (last - 1)
        for i, at in ipairs(way) do
            local slope = i > 1 and i < last and (way[i + 1][value] - way[i - 1][value]) / (2 * step) or 0
            all[i] = {(i - 1) * step, at[value], slope, slope}
        end
        return all
    end
    return AnimationClip(name) {Nodes = {
        {Node = "Eye", PositionX = keys(1), PositionY = keys(2), PositionZ = keys(3), RotationX = keys(4), RotationY = keys(5), RotationZ = {{0, 0}}},
    }}
end

return {
    fly("Over the town", 6, {-30, 17, -34, 22, 32}, {-17, 13, -25, 22, 26}, {3, 10, -18, 22, 6}, {9, 7, -3, 17, -14}, {0, 2.6, 11, 4, 0}),
    fly("From the door", 3.6, {0, 2.6, 11, 4, 0}, {0.6, 3.4, 9.5, 9, -3}, {4, 8, 2.1, 23.7, -15}),
}
