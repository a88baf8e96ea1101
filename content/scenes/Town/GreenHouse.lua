return require "parts/House" {Width = 5.8, Depth = 5, Height = 3.2, Walls = "#fff6e2", Roof = "#5fae8b", Door = "#d98a4a"}
