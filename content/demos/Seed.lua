-- What the fountain in the scene DemoFountain throws. lua/Places/Demos.lua destroys it after some seconds.
local Demo = require "parts/Demo"

return Object "Seed" {
    LocalScale = 0.5, Demo.Shown "Sun", Rigidbody, VantorFramework.LuaBehaviour,
    TrailRenderer {SharedMaterials = {"demos/Trail"}, Time = 1.6, Width = {0.45, 0}, Colors = {"#ffe9a8", "#f08a5d00"}},
}
