-- From above, the water is clear enough to show the beach below it.
return Material {Shader = "Surface/Water", Properties = {
    {Name = "_Color", Vector = "#3fa3c8c8"}, {Name = "_ReflectionTex", Picture = "Air"}, {Name = "_EdgeWidth", Number = 0.5},
}}
