-- Bars with round ends, 12 units high, in any length and colour.
return Sprite {Texture = "Disc", Border = {47, 47, 47, 47}, PixelsPerUnit = 784}
