return require "parts/House" {Width = 6.4, Depth = 5, Height = 3, Walls = "#ffe9dc", Roof = "#d9697a", Door = "#7a9e5a"}
