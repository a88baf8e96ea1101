return Material {Shader = "Model/Transparent", Properties = {{Name = "_Color", Vector = "#ffcf5c60"}}}
