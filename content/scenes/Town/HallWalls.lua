return require "parts/House" {Width = 10, Depth = 7, Height = 3.8, Walls = "#f3e6cf", Roof = "#6f8fc9", Door = "#b5534f"}
