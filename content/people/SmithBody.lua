return require "parts/Person".Body {Coat = "#c9683f", Apron = "#6b4a3a", Hair = "#2f2a2c", Skin = "#9a6a4c"}
