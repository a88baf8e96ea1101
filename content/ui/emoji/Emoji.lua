-- The material of texts with emoji. lua/Config/ui/UIEmojiConfig.json says where each emoji is in the picture.
return Material {Shader = "UI/Emoji", Properties = {{Name = "_EmojiTex", Picture = "Emoji"}}}
