-- The material of all bodies. Their colours are in their meshes.
return Material {Shader = "WenkGame/Character/Standard_Toon_light"}
