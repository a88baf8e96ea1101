return Material {Shader = "Model/Lit", Properties = {{Name = "_Color", Vector = "#7fbf5e"}}}
