-- Seeds fly off in all directions.
local Demo = require "parts/Demo"

return {
    Object "Eye" {LocalPosition = {0, 1, -16}, Demo.Eye {FieldOfView = 50, Background = "#2b2440"}},
    Demo.Sun(40, -30),
    Object "Flower" {
        LocalScale = 1.6, Demo.Shown "demos/Moor", Rotate,
        Object "Spawner" {Spawner {obj = "demos/Seed", spawnRate = 5, forceMultiplier = 3.6}},
    },
}
