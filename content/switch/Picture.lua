return Material {Shader = "Model/Unlit"}
