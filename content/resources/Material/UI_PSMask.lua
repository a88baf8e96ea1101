-- Marks the area in which a panel's particles are seen.
return Material {Shader = "UI/Mask"}
