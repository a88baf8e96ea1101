-- Names, titles and bars that are drawn over everything in the scene, also over what stands before them.
return Material {Shader = "UI/Overlay"}
