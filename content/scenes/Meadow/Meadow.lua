-- Where the monsters live. Main.lua loads it beside the first scene.
local Nest = require "parts/Nest"

return {
    Object "Hills" {Position = {0, 0, 3}, Scale = 3.3, SpriteRenderer {Sprite = "Hills"}},
    Nest("Sproutling", 3, {-2, -1, 0}),
    Nest("Pebblet", 2, {2, -1, 0}),
}
