-- Images of what can't be had or used yet.
return Material {Shader = "UI/Gray"}
