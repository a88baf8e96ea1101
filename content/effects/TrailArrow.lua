-- An arrow on the ground that points along z: one of many on the player's way.
return Object "TrailArrow" {
    Object "Flat" {LocalPosition = {0, 0.1, 0}, LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "effects/Way", Color = "#e8743be0"}},
}
