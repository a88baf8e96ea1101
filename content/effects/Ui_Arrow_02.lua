-- Where the player is going: rings that close in on the place, and an arrow that hops over it.
return Object "Ui_Arrow_02" {
    Object "Rings" {LocalPosition = {0, 0.12, 0}, Animation {Clips = {"effects/Pointing/Rings"}, PlaysAutomatically = true},
        Object "Ring" {LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "effects/Ring", Color = "#fffbe0e0"}}},
    Object "Arrow" {LocalPosition = {0, 0.9, 0}, Animation {Clips = {"effects/Pointing/Arrow"}, PlaysAutomatically = true}, require "parts/Model".Still "effects/Arrow"},
}
