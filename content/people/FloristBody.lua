return require "parts/Person".Body {Coat = "#4fa39a", Apron = "#f4e3b8", Hair = "#c9743f", Hat = "#e58a8f", Tail = "#c9743f"}
