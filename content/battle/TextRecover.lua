return require "parts/CombatText".Number("TextRecover", "Number", "#9be36a")
