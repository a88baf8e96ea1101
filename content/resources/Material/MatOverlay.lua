-- Names and titles that float above everything in the scene.
return Material {Shader = "UI/Overlay"}
