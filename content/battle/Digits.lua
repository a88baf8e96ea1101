-- For numbers over the field: "Digit 0" to "Digit 9", all equally wide, since a row keeps its places when one of them comes late. Their
-- outline is dark, so they can have any bright colour.
local wide, high = 72, 96
return {Repeat(10, function(i)
    return Sprite("Digit " .. i - 1) {Texture = "Digits", PixelRect = {(i - 1) * wide, 0, wide, high}, PixelsPerUnit = 150}
end)}
