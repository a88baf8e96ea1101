return require "parts/Room" {Width = 20, Depth = 12, Height = 5, Walls = "#efe2cc", Panels = "#b98a5e", Curtains = "#4f6fb5", Windows = {-7.4, -4, 4, 7.4}}
