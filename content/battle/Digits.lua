-- The digits of numbers over fighters, "Digit 0" to "Digit 9". All are equally wide, so that the others keep their
-- places when one is loaded late. Their outline is dark, so they can have any bright colour.
local wide, high = 72, 96
return {Repeat(10, function(i)
    return Sprite("Digit " .. i - 1) {Texture = "Digits", PixelRect = {(i - 1) * wide, 0, wide, high}, PixelsPerUnit = 150}
end)}
