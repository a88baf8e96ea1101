-- Behind the update screen. When everything is there, the player is asked in.
return {
    Object "Greeting" {Greeting {
        Game = "Game", Text = "Good morning!\nThe eggs in the meadow are about to hatch.", Enter = "Let's see!", Leave = "Not now",
        Question = "Leave already?\nThey would have liked to meet you.", Stay = "Stay", Quit = "Leave",
    }},
    Object "Game" {Active = false, GameScripts {Start = {"Main"}}},
    Object "Camera" {LocalPosition = {0, 0, -10}, Camera {IsMain = true, Background = "#9fd4e8"}, SceneCaster, AudioListener},
    Object "Sun" {LocalRotation = {50, -30, 0}, Light {Color = "#fff4d6", Intensity = 0.7}},
}
