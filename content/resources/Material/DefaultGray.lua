-- Shows images in gray, mostly those of what can't be used now.
return Material {Shader = "UI/Gray"}
