return Material {Shader = "Surface/Water", Properties = {{Name = "_Color", Vector = "#2f7c9cea"}, {Name = "_EdgeWidth", Number = 0.8}}}
