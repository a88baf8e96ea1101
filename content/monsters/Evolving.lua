-- The material of a monster while it evolves, in place of its skin. While "_Progress" goes from 0 to 1, the monster's colours
-- turn into "_GlowColor".
return Material {Shader = "Model/Evolution", Properties = {{Name = "_GlowColor", Vector = "#fffae6"}}}
