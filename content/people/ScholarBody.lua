return require "parts/Person".Body {Coat = "#8d74b8", Hair = "#3a3340", Tail = "#3a3340", Skin = "#c98f68"}
