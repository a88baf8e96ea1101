return Material {Shader = "Model/Lit", Properties = {{Name = "_Color", Vector = "#dccd98"}}}
