-- Bodies bring their own colours.
return Material {Shader = "WenkGame/Character/Standard_Toon_light"}
