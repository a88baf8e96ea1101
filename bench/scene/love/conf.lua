function love.conf(t)
    t.window.width, t.window.height, t.window.vsync, t.window.title = 1334, 750, 0, 'peer'
    t.modules.audio, t.modules.joystick = false, false
end
