-- Where the monsters live. Main.lua loads it beside the first scene.
local Nest = require "parts/Nest"

return {
    Object "Nests" {
        Nest("Sproutling", 3, {-2, 0, 0}),
        Nest("Pebblet", 2, {2, 0, 0}),
    },
}
