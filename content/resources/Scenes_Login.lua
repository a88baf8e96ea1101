-- Behind the update screen. When everything is there, the scripts go on from here.
return {
    Object "Login" {LoginSceneCtrl},
    Object "Camera" {LocalPosition = {0, 0, -10}, Camera {IsMain = true, Background = "#9fd4e8"}, SceneCaster},
    Object "Sun" {LocalRotation = {50, -30, 0}, Light {Color = "#fff4d6", Intensity = 0.7}},
}
