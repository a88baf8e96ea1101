-- Sprites that fly, turn and bounce, each moved by this script in every frame; and 12 lines of text, one of which
-- changes. bench/scene/love/main.lua does the same in LÖVE.
local W, H = 1334, 750
local seed = 12345
local function random() seed = (seed * 16807) % 2147483647; return seed / 2147483647 end

return function(count)
    local movers, lines, bounces, frames = {}, {}, 0, 0
    local original = SceneObject.Find('Mover')
    for i = 1, count do
        movers[i] = {body = SceneObject.Copy(original).Transform, x = random() * W, y = random() * H, a = random() * 360,
                     vx = (random() - 0.5) * 300, vy = (random() - 0.5) * 300, va = (random() - 0.5) * 180}
    end
    local interface = SceneObject.Find('Interface').Transform
    local label = interface:Find('Label').SceneObject
    for i = 1, 12 do
        local line = SceneObject.Copy(label, interface).Transform
        line.AnchoredPosition = Vector2(10, -10 - (i - 1) * 26)
        lines[i] = line:GetComponent(Text)
        lines[i].Text = 'Line ' .. i .. ': the quick brown fox jumps over the lazy dog'
    end
    UpdateBeat:Add(function(dt)
        for i = 1, #movers do
            local m = movers[i]
            m.x, m.y, m.a = m.x + m.vx * dt, m.y + m.vy * dt, m.a + m.va * dt
            if m.x < 0 and m.vx < 0 or m.x > W and m.vx > 0 then m.vx = -m.vx; bounces = bounces + 1 end
            if m.y < 0 and m.vy < 0 or m.y > H and m.vy > 0 then m.vy = -m.vy; bounces = bounces + 1 end
            m.body.LocalPosition = Vector3(m.x, m.y, 0)
            m.body.LocalEulerAngles = Vector3(0, 0, m.a)
        end
        frames = frames + 1
        lines[1].Text = 'Frame ' .. frames .. ', bounces ' .. bounces
    end)
end
