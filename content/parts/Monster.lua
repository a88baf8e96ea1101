-- A monster that stands about, with the body and clips of its name.
local Model = require "parts/Model"

return function(name)
    local clips = "monsters/" .. name .. "Clips/Ani_" .. name
    return Object(name) {
        Rotation = {0, 180, 0}, Scale = 0.85,
        Animation {Clips = {clips .. "_Idle_01", clips .. "_DrawCard_Jump_01"}, PlayAutomatically = true},
        Model.Skin("monsters/" .. name .. "Body", "monsters/Skin"),
    }
end
