-- Drawn first of all that its camera sees, so that it covers neither monsters nor effects.
return Material {Shader = "Effect/Alpha", RenderQueue = 1000, Properties = {{Name = "_TintColor", Vector = "#00000000"}}}
