-- The surface of the mirror. Phones that are too slow for mirrors show the colours of the evening in it.
return Material {Shader = "Surface/Mirror", Properties = {{Name = "_Color", Vector = "#f4f6ff"}, {Name = "_ReflectionTex", Picture = "Dusk"}}}
