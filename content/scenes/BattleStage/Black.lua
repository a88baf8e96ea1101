-- Drawn before all else that its camera sees.
return Material {Shader = "Effect/Alpha", RenderQueue = 1000, Properties = {{Name = "_TintColor", Vector = "#00000000"}}}
