-- The shadows of characters, as they lie on the ground.
return Material {Shader = "Shadow/Projector"}
