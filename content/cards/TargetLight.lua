-- A ring on the ground around those whom a card would hit, and around the monster that would act.
return Object "TargetLight" {Object "Ring" {LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "Ring"}}}
