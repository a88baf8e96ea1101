-- Dark corners: over a rectangular hole in a dark cover, they make the hole round.
return Sprite {Texture = "Corners", Border = {47, 47, 47, 47}, PixelsPerUnit = 240}
