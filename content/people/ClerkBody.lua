return require "parts/Person".Body {Coat = "#4c6a94", Apron = "#e8c66a", Hair = "#8f8a86", Legs = "#3d4152"}
