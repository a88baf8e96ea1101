return require "parts/CombatText".Number("TextDamage", "Number", "#ffffff")
