-- The camera of the meadow draws the chosen monster here, and the book shows it.
return RenderTexture {Width = 660, Height = 696, Depth = 24, AntiAliasing = 4}
