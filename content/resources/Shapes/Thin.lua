-- The same for bars of 12 units.
return Sprite {Texture = "Disc", Border = {47, 47, 47, 47}, PixelsPerUnit = 784}
