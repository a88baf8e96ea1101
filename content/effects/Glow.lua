return Material {Shader = "Effect/Alpha"}
