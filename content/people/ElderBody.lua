return require "parts/Person".Body {Detail = 1, Coat = "#7d6a9c", Apron = "#efe3cd", Hair = "#e6e1dc", Bun = "#e6e1dc", Skin = "#eec3a0"}
