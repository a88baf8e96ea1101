-- A nest with eggs of one kind of monster, which hatch one after the other.
return function(kind, count, position)
    return Object(kind) {
        Position = position,
        AudioSource {Clip = "sounds/Hatch", SpatialBlend = 1, MinDistance = 5},
        Copy "effects/Hatching",
        Repeat(count, function(i)
            return Object("Egg " .. i) {
                Position = {i - (count + 1) / 2, 0, 0},
                Egg {m_WarmSeconds = i * 0.4},
                SpriteRenderer {Sprite = "monsters/Egg"},
            }
        end),
    }
end
