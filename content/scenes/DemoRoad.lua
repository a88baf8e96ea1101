-- A monster on a road that never ends: two pieces of ground take turns.
local Demo = require "parts/Demo"

local function box(name, at, size, material)
    return Object(name) {LocalPosition = at, LocalScale = size, MeshFilter {Shape = "Cube"}, MeshRenderer {SharedMaterials = {material}}}
end

-- A piece of ground, 100 units long. When the runner meets the trigger at its near end, BgTrigger moves the other piece to
-- its far end.
local function ground(tag, z)
    return Object(tag) {
        LocalPosition = {0, 0, z}, Tag = tag,
        Repeat(10, function(i) return box("Field", {0, -0.5, i * 10 - 55}, {90, 1, 10}, i % 2 == 0 and "demos/Grass" or "demos/Meadow") end),
        box("Road", {0, -0.48, 0}, {3.4, 1, 100}, "demos/Sand"),
        Repeat(12, function(i)
            local side = i % 2 * 2 - 1
            return Object "Tree" {
                LocalPosition = {side * (4 + i * 5 % 7 * 1.6), 0, i * 8.3 - 54}, LocalRotation = {0, i * 77, 0}, LocalScale = 0.8 + i % 3 * 0.2,
                Demo.Shown "demos/Tree",
            }
        end),
        Repeat(4, function(i) return Object "Coin" {
            LocalPosition = {0, 2.6, i * 25 - 62}, LocalScale = 0.9, Rotate, SpriteRenderer {Sprite = "finds/Crystal"},
        } end),
        Object "Trigger" {LocalPosition = {0, 1, -47}, BoxCollider {Size = {6, 4, 2}, IsTrigger = true}, BgTrigger},
        box("Place of the trigger", {0, 1, -47}, {6, 4, 2}, "demos/Area"),
    }
end

return {
    Object "Runner" {
        LocalPosition = {0, 0, -44}, Tag = "Player", Rigidbody {Velocity = {0, 0, 9}}, SphereCollider {Center = {0, 0.5, 0}, Radius = 0.5},
        Copy "monsters/Sproutling" {LocalRotation = {0, 0, 0}},
        Object "Eye" {LocalPosition = {0, 4.2, -8}, LocalRotation = {12, 0, 0}, Demo.Eye {FieldOfView = 50, Far = 99, Background = "#bfe3ee"}},
        -- These hide the end of the ground, and are repeated at the sides for very wide screens.
        Object "Hills" {
            LocalPosition = {0, 9, 84}, LocalScale = 22, SpriteRenderer {Sprite = "scenes/Meadow/Hills"},
            Repeat(2, function(i) return Object "More" {LocalPosition = {i * 12.8 - 19.2, 0, 0}, SpriteRenderer {Sprite = "scenes/Meadow/Hills", FlipX = true}} end),
        },
    },
    Demo.Sun(50, -30),
    ground("Plane_1", 0), ground("Plane_2", 100),
    -- These boxes only show where the triggers are to those who edit the scene: they are hidden when it begins.
    Object "Rules" {DisableGo {ObjectList = {"Plane_1/Place of the trigger", "Plane_2/Place of the trigger"}}},
}
