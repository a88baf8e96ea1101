-- The camera of the meadow draws the chosen monster here, and the book shows it a little smaller: that smooths its edges.
return RenderTexture {Width = 660, Height = 696, Depth = 24}
