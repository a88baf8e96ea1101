-- Too far away for light and shade.
return Material {Shader = "Model/Unlit"}
