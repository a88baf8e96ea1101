-- What lies around round corners: an area with that and a hole in its size has a round one.
return Sprite {Texture = "Corners", Border = {47, 47, 47, 47}, PixelsPerUnit = 240}
