-- Materials that many packs share.
return Material {Shader = "UI/Gray"}
