-- The black wall before which skills like GreatBlow are played. The camera "BlackCamera" draws it first, and then monsters and effects: so
-- the wall covers only the place.
return Material {Shader = "Effect/Alpha", RenderQueue = 1000, Properties = {{Name = "_TintColor", Vector = "#00000000"}}}
