-- Bars in any length and colour. At a thickness of 12 units, their ends are round; thicker bars have round corners.
return Sprite {Texture = "Disc", Border = {47, 47, 47, 47}, PixelsPerUnit = 784}
