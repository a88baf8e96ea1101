return require "parts/Person".Body {Coat = "#6aa85c", Apron = "#c9a06c", Hair = "#5a4032", Hat = "#f0d48a"}
