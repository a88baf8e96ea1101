return require "parts/CombatText".Number("TextCritical", "Critical", "#ffb43c")
