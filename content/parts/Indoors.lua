-- What every room has: how its light and shadows are, and an object "View" where the camera stands, which looks down by so many degrees.
return function(eye, pitch)
    return {
        Object "View" {LocalPosition = eye, LocalRotation = {pitch, 0, 0}},
        Object "Indoors" {EnvLightingUpdater {AmbientColor = "#776c64", ResetWhenDisable = true}},
        Object "Sun" {LocalRotation = {50, -30, 0}},  -- which way shadows fall; the light itself comes along from place to place
        require "parts/Shadows" "Sun",
    }
end
