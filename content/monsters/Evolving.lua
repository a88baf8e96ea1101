-- The material of a monster while it evolves, in place of its skin. At a "_Progress" of 1, it is all light.
return Material {Shader = "Model/Evolution", Properties = {{Name = "_GlowColor", Vector = "#fffae6"}}}
