-- One of the places where monsters may stand in a fight, while the player says who stands where.
return Object "BattlePlace" {
    Layer = "MapObjects", BoxCollider {Center = {0, 0.3, 0}, Size = {1.9, 0.6, 1.9}},
    Object "Ring" {LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "Ring"}},
}
