return require "parts/House" {Width = 8.4, Depth = 6, Height = 3.4, Walls = "#fff3dc", Roof = "#e8743b", Door = "#5fa9a0", Passage = 2.2}
