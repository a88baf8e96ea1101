-- Four dark corners. Drawn over a rectangular hole in a dark cover, they make its corners round.
return Sprite {Texture = "Corners", Border = {47, 47, 47, 47}, PixelsPerUnit = 240}
