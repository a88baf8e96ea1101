return Material {Shader = "Effect/Alpha", Properties = {{Name = "_MainTex", Texture = "Shell"}}}
