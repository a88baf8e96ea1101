-- On the ground, around somebody at whom a card is aimed.
return Object "TargetLight" {Object "Ring" {LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "Ring"}}}
