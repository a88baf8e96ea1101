-- Turns characters in the town into holograms. The client takes it off them by this name.
return Material {Shader = "Model/Hologram", Properties = {{Name = "_Color", Vector = "#7fe3ff"}}}
