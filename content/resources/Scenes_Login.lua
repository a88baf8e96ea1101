-- Behind the update screen. When everything is there, the player is asked in.
return {
    Object "Greeting" {Greeting {
        Game = "Game", Text = 101, Enter = 102, Leave = 103, Question = 104, Stay = 105, Quit = 106,
    }},
    Object "Game" {Active = false, GameScripts {Start = {"Main"}}},
    Object "Camera" {LocalPosition = {0, 0, -10}, Camera {IsMain = true, Background = "#9fd4e8"}, SceneCaster},
    Object "Sun" {LocalRotation = {50, -30, 0}, Light {Color = "#fff4d6", Intensity = 0.7}},
}
