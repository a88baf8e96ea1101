return require "parts/Person".Body {Coat = "#5b8fc7", Hair = "#f0c15e", Legs = "#f4f1ea"}
