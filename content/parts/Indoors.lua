-- What every room has: light, shadows, and the object "View", where the camera stands and looks down by so many degrees.
return function(eye, pitch)
    return {
        Object "View" {LocalPosition = eye, LocalRotation = {pitch, 0, 0}},
        Object "Indoors" {EnvLightingUpdater {AmbientColor = "#776c64", ResetWhenDisable = true}},
        -- Which way shadows fall. The light itself comes from the scene Scenes_Login, and is kept: see Places.LeaveLogin.
        Object "Sun" {LocalRotation = {50, -30, 0}},
        require "parts/Shadows" "Sun",
    }
end
