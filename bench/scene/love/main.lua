-- For LÖVE. "love FOLDER COUNT FRAMES" shows the same scene as ../content, "love FOLDER calls" measures calls as ../calls.lua does.
-- ../compare makes FOLDER: a copy of this folder, with a font.
local W, H = 1334, 750
local seed = 12345
local function random() seed = (seed * 16807) % 2147483647; return seed / 2147483647 end
local movers, lines, bounces, frames, image, last = {}, {}, 0, 0

function love.load(arguments)
    if arguments[1] == 'calls' then
        require 'calls'
        os.exit()
    end
    last = tonumber(arguments[2] or 300)
    image = love.graphics.newImage('monster.png')
    love.graphics.setFont(love.graphics.newFont('font.ttc', 20))
    love.graphics.setBackgroundColor(0x33 / 255, 0x55 / 255, 0x77 / 255)
    for i = 1, tonumber(arguments[1] or 400) do
        movers[i] = {x = random() * W, y = random() * H, a = random() * 360,
                     vx = (random() - 0.5) * 300, vy = (random() - 0.5) * 300, va = (random() - 0.5) * 180}
    end
    for i = 1, 12 do lines[i] = 'Line ' .. i .. ': the quick brown fox jumps over the lazy dog' end
end

function love.update()
    local dt = 1 / 60
    for i = 1, #movers do
        local m = movers[i]
        m.x, m.y, m.a = m.x + m.vx * dt, m.y + m.vy * dt, m.a + m.va * dt
        if m.x < 0 and m.vx < 0 or m.x > W and m.vx > 0 then m.vx = -m.vx; bounces = bounces + 1 end
        if m.y < 0 and m.vy < 0 or m.y > H and m.vy > 0 then m.vy = -m.vy; bounces = bounces + 1 end
    end
    frames = frames + 1
    lines[1] = 'Frame ' .. frames .. ', bounces ' .. bounces
end

function love.draw()
    for i = 1, #movers do
        local m = movers[i]
        love.graphics.draw(image, m.x, H - m.y, math.rad(-m.a), 0.48, 0.48, 48, 48)
    end
    for i = 1, 12 do love.graphics.print(lines[i], 10, 10 + (i - 1) * 26) end
    if frames > last + 1 then love.event.quit() end
end

-- Without the pause of a millisecond that the default loop makes.
function love.run()
    love.load(love.arg.parseGameArguments(arg))
    return function()
        love.event.pump()
        for name, a in love.event.poll() do if name == 'quit' then return a or 0 end end
        love.update()
        love.graphics.origin()
        love.graphics.clear(love.graphics.getBackgroundColor())
        love.draw()
        love.graphics.present()
    end
end
