-- Frames and buttons with round corners, in any size and colour.
return Sprite {Texture = "Disc", Border = {47, 47, 47, 47}, PixelsPerUnit = 240}
