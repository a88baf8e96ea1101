-- The last picture before the player goes through a door of the level, as two wings that open onto what comes next. It is 100 units wide
-- and high; the client makes it as large as the screen.
local function wing(name, x) return Object(name) {Layer = "UI", LocalPosition = {x, 0, 0}} end

return Object "Cut_Screen" {
    Layer = "UI",
    Animation {Clips = {"Opening/Cut_Screen"}}, wing("Left", -50), wing("Right", 50),
    Object "Picture" {Layer = "UI", SkinnedMeshRenderer {Mesh = "Wings", SharedMaterials = {"Picture"}, Bones = {"Left", "Right"}}},
}
