-- Worn instead of the skin by whoever becomes somebody else: "_Progress" 1 is light and nothing else.
return Material {Shader = "Model/Evolution", Properties = {{Name = "_GlowColor", Vector = "#fffae6"}}}
