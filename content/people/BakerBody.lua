return require "parts/Person".Body {Coat = "#f7efe2", Apron = "#e58a8f", Hair = "#8a5a3c", Bun = "#8a5a3c"}
