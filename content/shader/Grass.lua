-- The client loads this pack before the game begins: it is for materials that many packs share. Nothing uses this material yet.
return Material {Shader = "UI/Gray"}
