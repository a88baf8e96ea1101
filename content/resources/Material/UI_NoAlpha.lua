-- Images that show what a camera has drawn. "_EnableMask" says whether its empty parts are seen through.
return Material {Shader = "UI/Rendered"}
