-- A nest with eggs of one kind of monster, which hatch one after the other. A finger can turn the monsters that are out.
return function(kind, count, position)
    return Object(kind) {
        LocalPosition = position,
        Copy "effects/Hatching",
        Repeat(count, function(i)
            return Object("Egg " .. i) {
                LocalPosition = {i - (count + 1) / 2, 0, 0},
                PelokinRotateController,
                Object "Shell" {SpriteRenderer {Sprite = "monsters/Egg"}},
            }
        end),
    }
end
