-- The camera of the meadow draws the chosen monster here, and the book shows it a little smaller: that smooths its edges.
return RenderTexture {Width = 705, Height = 699, DepthBits = 24, Samples = 4}
