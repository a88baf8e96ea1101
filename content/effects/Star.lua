return Material {Shader = "Effect/Alpha", Properties = {{Name = "_MainTex", Picture = "Star"}}}
