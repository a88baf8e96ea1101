return require "parts/Room" {Width = 11, Depth = 7.4, Height = 3.8, Walls = "#fdf0d8", Panels = "#e9c9a0", Curtains = "#e58a8f", Windows = {0.75}}
