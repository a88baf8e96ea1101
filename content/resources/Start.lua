-- The scene in which the program begins.
return {
    Object "Scripts" {GameScripts {Packs = {"Android/Android"}, Start = {"Main"}}},
    Object "Camera" {Position = {0, 0, -5}, Camera {IsMain = true, BackgroundColor = "#9fd4e8"}, SceneCaster, AudioListener},
    Object "Events" {EventSystem},
    Object "Sun" {Rotation = {50, -30, 0}, Light {Color = "#fff4d6", Intensity = 0.7}},
}
