-- Monsters wander about. Lines show their Voronoi cells.
local Demo = require "parts/Demo"

local wanderers = {}
for i = 1, 24 do
    local angle, way = i * 2.4, 9 * math.sqrt(i)
    wanderers[i] = Object("Wanderer " .. i) {
        LocalPosition = {math.sin(angle) * way, math.cos(angle) * way, 0}, LocalScale = 4.4,
        SpriteRenderer {Sprite = "heads/" .. ({"Sproutling", "Pebblet", "Mole"})[i % 3 + 1]},
    }
end

return {
    Object "Eye" {LocalPosition = {0, 0, -100}, Demo.Eye {Orthographic = true, OrthographicSize = 54, Background = "#22453a"}},
    Object "Wanderers" {TestScript2 {movingObjects = wanderers}, wanderers},
}
