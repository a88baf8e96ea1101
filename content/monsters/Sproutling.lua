return Object "Sproutling" {SpriteRenderer {Sprite = "Sproutling"}}
