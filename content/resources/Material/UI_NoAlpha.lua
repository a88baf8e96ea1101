-- For images that show what a camera has drawn. Where it has drawn nothing, they are transparent if "_EnableMask" is 1, else
-- opaque. Without a picture, there is nothing to see.
return Material {Shader = "UI/Rendered", Properties = {{Name = "_MainTex", Picture = "resources/Shapes/Nothing"}}}
