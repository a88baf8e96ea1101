-- For what is too far away to have light and shade.
return Material {Shader = "Model/Unlit"}
