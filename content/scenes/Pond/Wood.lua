return Material {Shader = "Model/Lit", Properties = {{Name = "_Color", Vector = "#a9744c"}}}
