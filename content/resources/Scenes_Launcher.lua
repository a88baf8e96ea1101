-- The scene in which the program begins: the logo, then whatever is switched on after it.
return {
    Object "Launcher" {LogoManager {m_ResourceUpdate = "Update"}},
    Object "Update" {Active = false, Greeting {
        Game = "GameManager", Text = "Good morning!\nThe eggs in the meadow are about to hatch.", Enter = "Let's see!", Leave = "Not now",
        Question = "Leave already?\nThey would have liked to meet you.", Stay = "Stay", Quit = "Leave",
    }},
    Object "GameManager" {Active = false, VantorFramework.Main, GameScripts {Packs = {"Android/Android"}, Start = {"Main"}}},
    Object "Camera" {LocalPosition = {0, 0, -10}, Camera {IsMain = true, Background = "#9fd4e8"}, SceneCaster, AudioListener},
    Object "Sun" {LocalRotation = {50, -30, 0}, Light {Color = "#fff4d6", Intensity = 0.7}},
}
