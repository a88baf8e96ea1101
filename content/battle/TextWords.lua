return require "parts/CombatText".Words("TextWords", "#fff6d8")
