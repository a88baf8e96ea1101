-- Puts a hologram over things of the town. Scripts and scenes take it off again by this name.
return Material {Shader = "Model/Hologram", Properties = {{Name = "_Color", Vector = "#7fe3ff"}}}
