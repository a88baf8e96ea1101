return require "parts/CombatText".Words("TextWords", "#ffe27a")
