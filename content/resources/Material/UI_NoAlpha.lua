-- Images that show what a camera has drawn. "_EnableMask" says whether its empty parts are seen through. Without a picture,
-- there is nothing to see.
return Material {Shader = "UI/Rendered", Properties = {{Name = "_MainTex", Picture = "resources/Shapes/Nothing"}}}
