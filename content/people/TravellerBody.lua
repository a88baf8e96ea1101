return require "parts/Person".Body {Coat = "#ee9a3f", Hair = "#a2543a", Tail = "#a2543a", Legs = "#4f7f86"}
