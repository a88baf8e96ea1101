return require "parts/House" {Width = 7, Depth = 5.2, Height = 3, Walls = "#f6ead6", Roof = "#9a7ac0", Door = "#4f8fb0"}
