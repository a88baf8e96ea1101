return Material {Shader = "Sky/Gradient", Properties = {
    {Name = "_TopColor", Vector = "#7cc0e4"}, {Name = "_HorizonColor", Vector = "#e9f4d8"}, {Name = "_BottomColor", Vector = "#6fa851"},
}}
