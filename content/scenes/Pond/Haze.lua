-- The material of the hills, which are too far away to have light and shade.
return Material {Shader = "Model/Unlit"}
