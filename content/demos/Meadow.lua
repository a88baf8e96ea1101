return Material {Shader = "Model/Lit", Properties = {{Name = "_Color", Vector = "#8cc96a"}}}
