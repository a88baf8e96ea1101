-- On the ground, around those whom a card is about.
return Object "TargetLight" {Object "Ring" {LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "Ring"}}}
