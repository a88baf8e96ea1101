return Object "Pebblet" {SpriteRenderer {Sprite = "Pebblet"}}
